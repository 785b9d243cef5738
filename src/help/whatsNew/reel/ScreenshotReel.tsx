/*
 * Plays a note's screenshots as a looping demonstration beside their captions. One piece of state,
 * the step index with its phase, decides which picture, ring and finger are shown. A timer
 * replaces that state through `after`, the new state starts the next timer, and so the reel keeps
 * itself running. With reduced motion no timer is set and the state stays as it began.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Finger, StepCount, StepDots } from '@/help/whatsNew/stepParts';
import { prefersReducedMotion } from '@/ui/styles/motion';
import { type ReelFrame, reelBoxPercent } from './reelFrames';
import './ScreenshotReel.css';

interface ScreenshotReelProps {
  readonly steps: readonly ReelFrame[];
  readonly onBroken: () => void;
  /** Drawn under the caption. */
  readonly children?: ReactNode;
}

/** The picture alone, then the ring, then a press or a longer look. */
type Phase = 'picture' | 'ring' | 'press' | 'look';

/**
 * In milliseconds. A pressed step lasts 700 + 1100 + 750 = 2550, one that is only looked at 700 +
 * 1100 + 2600 = 4400.
 */
const PHASE_MS: Readonly<Record<Phase, number>> = { picture: 700, ring: 1100, press: 750, look: 2600 };

interface Moment {
  readonly index: number;
  readonly phase: Phase;
}

/** Plays a note's steps on a small phone, without end. With reduced motion it stands on the last one. */
export function ScreenshotReel({ steps, onBroken, children }: ScreenshotReelProps) {
  // Read once, on mount: a later change of the system setting does not reach a reel that is
  // already playing.
  const [still] = useState(prefersReducedMotion);
  const count = steps.length;
  const [{ index, phase }, setMoment] = useState<Moment>(
    still ? { index: count - 1, phase: 'look' } : { index: 0, phase: 'picture' },
  );
  const frame = steps[index];
  const isTap = frame?.tap === true;

  useEffect(() => {
    if (still) return;
    // The effect depends on plain values, not on `steps`, so a parent that passes a new but equal
    // array does not restart the phase.
    const timer = setTimeout(() => setMoment(after({ index, phase }, isTap, count)), PHASE_MS[phase]);
    return () => clearTimeout(timer);
  }, [still, index, phase, isTap, count]);

  // Empty `steps` have no frame at index 0 or -1, and nothing is drawn. The return must stay below
  // the hooks, which React needs in the same order on every render.
  if (!frame) return null;
  const { left, top, width, height } = reelBoxPercent(frame.box);
  return (
    <div className="reel" data-testid="whats-new-reel" data-frame={index}>
      <div className="reel__phone">
        {steps.map(({ src }) => (
          <img
            key={src}
            src={src}
            alt=""
            loading="lazy"
            decoding="async"
            data-current={src === frame.src || undefined}
            onError={onBroken}
          />
        ))}
        {phase !== 'picture' && (
          <span
            className="reel__ring"
            data-testid="whats-new-reel-ring"
            style={{ left: `${left}%`, top: `${top}%`, width: `${width}%`, height: `${height}%` }}
          />
        )}
        {phase !== 'picture' && isTap && !still && (
          <Finger pressing={phase === 'press'} style={{ left: `${left + width / 2}%`, top: `${top + height / 2}%` }} />
        )}
      </div>
      <div className="reel__side">
        <div className="reel__caption" aria-live="polite">
          <StepCount index={index} count={count} />
          <p className="small" data-testid="whats-new-reel-say">
            {frame.say}
          </p>
        </div>
        <StepDots index={index} count={count} />
        {children}
      </div>
    </div>
  );
}

function after({ index, phase }: Moment, isTap: boolean, count: number): Moment {
  if (phase === 'picture') return { index, phase: 'ring' };
  if (phase === 'ring') return { index, phase: isTap ? 'press' : 'look' };
  // Reached from both 'press' and 'look'. Of three steps, index 2 gives 3 % 3 = 0, the first
  // again.
  return { index: (index + 1) % count, phase: 'picture' };
}
