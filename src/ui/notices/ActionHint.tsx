import { useEffect, useId, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { hintsEnabled } from './hintsSwitch';
import './ActionHint.css';

interface ActionHintProps {
  readonly text: string;
  readonly label?: string | undefined;
  readonly testId?: string | undefined;
}

/** A small «i» beside an action that tells what the action will do. Put it next to a button, never inside one. */
export function ActionHint({ text, label = 'Что делает это действие', testId }: ActionHintProps) {
  const [enabled] = useState(hintsEnabled);
  const [trigger, setTrigger] = useState<HTMLElement | null>(null);
  const id = useId();
  if (!enabled) return null;
  return (
    <>
      <IconButton
        className="hint__trigger"
        data-testid={testId}
        aria-label={label}
        aria-expanded={trigger !== null}
        aria-describedby={trigger ? id : undefined}
        onClick={(event) => setTrigger(trigger ? null : event.currentTarget)}
      >
        <Icon name="info" size={20} />
      </IconButton>
      {trigger && <HintPanel id={id} text={text} trigger={trigger} onClose={() => setTrigger(null)} />}
    </>
  );
}

interface HintPanelProps {
  readonly id: string;
  readonly text: string;
  readonly trigger: HTMLElement;
  readonly onClose: () => void;
}

/** Floats above the page, so that no card cuts it off and no row moves to make room for it. */
function HintPanel({ id, text, trigger, onClose }: HintPanelProps) {
  const panel = useRef<HTMLParagraphElement>(null);

  useLayoutEffect(() => {
    const place = () => panel.current && placeBeside(panel.current, trigger);
    place();
    const listening = new AbortController();
    window.addEventListener('scroll', place, { capture: true, signal: listening.signal });
    window.addEventListener('resize', place, listening);
    return () => listening.abort();
  }, [trigger]);

  useEffect(() => {
    function onKeyDown(event: KeyboardEvent) {
      if (event.key !== 'Escape') return;
      // The dialog around the hint stays open.
      event.preventDefault();
      onClose();
    }
    function onPointer({ type, target }: Event) {
      const isOn = (element: Element | null) => target instanceof Node && element?.contains(target);
      // A press on the panel closes it when it has ended. At once, it would go on to what lies under the panel.
      const isBegun = type === 'pointerdown' && isOn(panel.current);
      if (!isBegun && !isOn(trigger)) onClose();
    }
    const listening = new AbortController();
    document.addEventListener('keydown', onKeyDown, listening);
    for (const type of ['pointerdown', 'pointercancel', 'click']) {
      document.addEventListener(type, onPointer, { capture: true, signal: listening.signal });
    }
    return () => listening.abort();
  }, [trigger, onClose]);

  return createPortal(
    <p ref={panel} id={id} className="hint__panel" role="note">
      {text}
    </p>,
    document.body,
  );
}

const SCREEN_MARGIN_PX = 12;

function placeBeside(panel: HTMLElement, trigger: HTMLElement): void {
  const { top, bottom, right } = trigger.getBoundingClientRect();
  const fitsBelow = bottom + panel.offsetHeight + SCREEN_MARGIN_PX <= window.innerHeight;
  panel.style.top = `${fitsBelow ? bottom : top - panel.offsetHeight}px`;
  panel.style.left = `${Math.max(SCREEN_MARGIN_PX, right - panel.offsetWidth)}px`;
}
