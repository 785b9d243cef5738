/*
 * Opens a short loop of drawn steps, one at a time, each with its text and a mock control. Frames
 * is mounted only while the loop is open, so the timer runs only then and each opening begins at
 * the first step.
 */
import { useEffect, useState } from 'react';
import { Button } from '@/ui/controls/Button';
import { TextInput } from '@/ui/forms/TextInput';
import { Icon } from '@/ui/icons/Icon';
import { prefersReducedMotion } from '@/ui/styles/motion';
import { Finger, StepCount, StepDots } from './stepParts';
import type { HowFrame } from './whatsNewItem';
import './HowItWorks.css';

const FRAME_MS = 2400;

interface HowItWorksProps {
  readonly steps: readonly HowFrame[];
}

export function HowItWorks({ steps }: HowItWorksProps) {
  const [open, setOpen] = useState(false);
  return (
    <div className="how-it-works">
      <Button variant="link" data-testid="whats-new-how" aria-expanded={open} onClick={() => setOpen(!open)}>
        <Icon name="play" size={14} />
        Как это работает
      </Button>
      {open && <Frames steps={steps} />}
    </div>
  );
}

function Frames({ steps }: HowItWorksProps) {
  const [index, setIndex] = useState(0);
  const count = steps.length;
  useEffect(() => {
    // Three steps go 0, 1, 2, 0. The updater gets the current index, so the interval needn't be
    // restarted at each step.
    const timer = setInterval(() => setIndex((shown) => (shown + 1) % count), FRAME_MS);
    return () => clearInterval(timer);
  }, [count]);

  const frame = steps[index];
  // An empty list has no first frame, and nothing is drawn.
  if (!frame) return null;
  return (
    <div className="how-it-works__card" data-testid="whats-new-how-frame" aria-live="polite">
      <StepCount index={index} count={count} />
      <p className="small">{frame.text}</p>
      <div key={index} className="how-it-works__shape" inert>
        <Shape frame={frame} />
      </div>
      <StepDots index={index} count={count} />
    </div>
  );
}

/**
 * The first match wins: field, even an empty one, gives an input, then tap gives a button, and a
 * frame with neither shows its label. The inert parent keeps these controls from focus and clicks.
 */
function Shape({ frame: { field, tap, primary, label } }: { readonly frame: HowFrame }) {
  if (field !== undefined) return <TextInput readOnly value={field} />;
  if (tap === undefined) return <span className="small muted">{label}</span>;
  return (
    <Button variant={primary ? 'primary' : 'ghost'}>
      {tap}
      {!prefersReducedMotion() && <Finger pressing style={{ left: '85%' }} />}
    </Button>
  );
}
