/*
 * Lays a tour over the live page: four panels that dim all but a hole, a ring on the hole, and a
 * tip with the text. `useTourStep` reports the current step and the hole, the tip's measured
 * height goes with them into `placeTip`, and the result positions the tip. All of it is rendered
 * into the body through a portal. No element covers the hole itself, so the control in it still
 * takes clicks.
 */
import { type CSSProperties, useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { NoteTile } from '@/help/whatsNew/NoteTile';
import type { WhatsNewItem } from '@/help/whatsNew/whatsNewItem';
import { Button } from '@/ui/controls/Button';
import { useBackGesture } from '@/ui/dialogs/useBackGesture';
import { Icon } from '@/ui/icons/Icon';
import { type Hole, placeTip } from './tipPlacement';
import { spotSelector, tourSpots, tourTipText } from './tourSteps';
import { useTourStep } from './useTourStep';
import './SpotTip.css';

/**
 * Stands in for the tip's height on the first render, before there is an element to measure.
 */
const UNMEASURED_HEIGHT = 180;

interface SpotTipProps {
  readonly item: WhatsNewItem;
  readonly version: string;
  readonly tone: number;
  readonly onMore: () => void;
  readonly onClose: () => void;
}

/** Rings a note's control on the live screen and explains it. The control itself stays in reach. */
export function SpotTip({ item, version, tone, onMore, onClose }: SpotTipProps) {
  // `useTourStep` restarts its frame loop when the array changes, and `tourSpots` builds a new one
  // for a note with `show`. Without the memo each render would restart the loop and scroll to the
  // control again.
  const spots = useMemo(() => tourSpots(item), [item]);
  const { step, loading, hole, view } = useTourStep(spots);
  const tip = useRef<HTMLDivElement>(null);
  const [height, setHeight] = useState(UNMEASURED_HEIGHT);
  // Without a dependency list on purpose: the text changes with the step, and the height with it.
  // Setting an equal height ends the cycle, and a layout effect corrects the place before the
  // browser paints.
  useLayoutEffect(() => setHeight(tip.current?.offsetHeight ?? UNMEASURED_HEIGHT));
  useEffect(() => tip.current?.focus({ preventScroll: true }), []);
  // Before the last step no control is passed, so a tap on the first of two spots leads to the
  // next screen with the tour still open.
  useWaysOut(step === spots.length - 1 ? spots[step] : undefined, onClose);

  const place = hole && placeTip(hole, height, view);
  return createPortal(
    <div className="spot-tour" data-testid="whats-new-spot" data-step={step}>
      {hole && (
        <>
          {Object.entries(panelsAround(hole)).map(([side, style]) => (
            <div key={side} role="none" className="spot-tour__panel" style={style} onClick={onClose} />
          ))}
          <div className="spot-tour__ring" data-testid="whats-new-spot-ring" style={{ ...hole }} />
        </>
      )}
      <div
        ref={tip}
        className="spot-tip"
        role="dialog"
        aria-label={item.title}
        tabIndex={-1}
        data-testid="whats-new-spot-tip"
        data-side={place ? (place.below ? 'below' : 'above') : 'free'}
        style={place ? { top: place.top, left: place.left, '--arrow': `${place.arrow}px` } : undefined}
      >
        <div className="spot-tip__head">
          <NoteTile icon={item.icon} tone={tone} size={20} />
          <div className="grow">
            <p className="spot-tip__kicker">Новое в версии {version}</p>
            <b>{item.title}</b>
          </div>
        </div>
        <p aria-live="polite">{loading ? item.text : tourTipText(item, step)}</p>
        <div className="spot-tip__buttons">
          <Button variant="link" data-testid="whats-new-spot-more" onClick={onMore}>
            <Icon name="back" size={16} />
            Ещё новое
          </Button>
          <Button size="sm" data-testid="whats-new-spot-ok" onClick={onClose}>
            Понятно
          </Button>
        </div>
      </div>
    </div>,
    document.body,
  );
}

/** Escape, the back gesture, and a tap on the control of the last step, which then does its own work as well. */
function useWaysOut(finalSpot: string | undefined, onClose: () => void): void {
  useBackGesture(true, onClose);
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    // A dialog under the tour stays open.
    event.preventDefault();
    onClose();
  });
  const onClick = useEffectEvent(({ target }: MouseEvent) => {
    // `closest` also accepts a click on an icon or text inside the control. The event is left
    // untouched, so the control's own handler still runs.
    if (finalSpot && target instanceof Element && target.closest(spotSelector(finalSpot))) onClose();
  });

  useEffect(() => {
    const listening = new AbortController();
    // Capturing on the document hears the event before the control's handlers, which could stop it
    // from bubbling. The one signal removes both listeners.
    const first = { capture: true, signal: listening.signal };
    document.addEventListener('keydown', (event) => onKeyDown(event), first);
    document.addEventListener('click', (event) => onClick(event), first);
    return () => listening.abort();
  }, []);
}

/**
 * A hole at top 100, left 50, 200 wide and 40 high leaves 100 above it, a lower panel from 140, 50
 * to its left and a right panel from 250. A hole that begins off the screen has a negative top or
 * left; a negative size is invalid in CSS, hence the zero.
 */
function panelsAround({ top, left, width, height }: Hole): Readonly<Record<string, CSSProperties>> {
  return {
    above: { top: 0, left: 0, right: 0, height: Math.max(0, top) },
    below: { top: top + height, left: 0, right: 0, bottom: 0 },
    left: { top, left: 0, width: Math.max(0, left), height },
    right: { top, left: left + width, right: 0, height },
  };
}
