/*
 * Counts down a rest and offers to shorten, lengthen or skip it. The start and the target come
 * from the owner, and the time shown is worked out from them at each tick. The buttons change
 * nothing here: they call back, and the clock moves once the owner passes another target.
 */
import { useCallback, useSyncExternalStore } from 'react';
import { classNames } from '@/ui/classNames';
import { Button } from '@/ui/controls/Button';
import { everySecondSince, formatRestClock, secondsSince } from './restLength';
import './RestTimerBar.css';

const STEP_SEC = 15;

export interface RestView {
  /** In milliseconds. */
  readonly startedAt: number;
  readonly targetSec: number;
  readonly onSkip: () => void;
  readonly onAdjust: (deltaSec: number) => void;
}

/** Counts by itself, so that a second redraws nothing else. */
export function RestTimerBar({ rest: { startedAt, targetSec, onSkip, onAdjust } }: { readonly rest: RestView }) {
  // Kept per start: given a new function at each redraw, React would drop the subscription and
  // open it again each time.
  const subscribe = useCallback((redraw: () => void) => everySecondSince(startedAt, redraw), [startedAt]);
  // Capped at the target, so the snapshot stops changing once the rest is over and later ticks
  // redraw nothing. With a target of 90, 60 s gone leave 30 and fill 67% of the track; 100 s gone
  // count as 90.
  const elapsed = useSyncExternalStore(subscribe, () => Math.min(targetSec, secondsSince(startedAt)));
  const over = elapsed >= targetSec;
  return (
    <div className={classNames('wt-rest', over && 'wt-rest--done')} data-testid="wt-rest" data-quick-taps>
      <div className="wt-rest__clock">
        <span className="wt-rest__label">Отдых</span>
        <span className="wt-rest__time" role="timer" data-testid="wt-rest-time">
          {over ? 'Можно начинать' : formatRestClock(targetSec - elapsed)}
        </span>
        <span className="wt-rest__track" style={{ '--filled': `${Math.round((elapsed / targetSec) * 100)}%` }} />
      </div>
      <Button
        variant="secondary"
        size="sm"
        aria-label="Отдых короче"
        data-testid="wt-rest-minus"
        onClick={() => onAdjust(-STEP_SEC)}
      >
        −{STEP_SEC}
      </Button>
      <Button
        variant="secondary"
        size="sm"
        aria-label="Отдых дольше"
        data-testid="wt-rest-plus"
        onClick={() => onAdjust(STEP_SEC)}
      >
        +{STEP_SEC}
      </Button>
      <Button variant="ghost" size="sm" className="wt-rest__skip" data-testid="wt-rest-skip" onClick={() => onSkip()}>
        {over ? 'Скрыть' : 'Пропустить'}
      </Button>
    </div>
  );
}
