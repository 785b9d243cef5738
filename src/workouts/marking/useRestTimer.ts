import { useEffect, useState } from 'react';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import {
  isRestAlertEnabled,
  openSoundWithNextTap,
  playRestAlert,
  readRestAlertVolume,
  restAlertGain,
  restTimerReachedTarget,
} from '@/ui/notices/restAlert';
import type { RestView } from './RestTimerBar';
import { adjustRestSec, everySecondSince, readFreeRestSec, secondsSince, storeFreeRestSec } from './restLength';

export interface RunningRest {
  /** In milliseconds. */
  readonly startedAt: number;
  /** The set that the rest follows. */
  readonly forSetId?: string | undefined;
  /** A length for this rest alone; without it, the free rest length. */
  readonly targetSec?: number | undefined;
}

interface RestTimerOptions {
  /** Off: the rest runs, but is neither shown nor signalled. */
  readonly shown?: boolean;
  /** Told how long a rest took, when it is skipped or ended. */
  readonly onEnd?: (rest: RunningRest, seconds: number) => void;
}

/** Runs the rests of a workout screen. The screen is not redrawn by the seconds: `view` goes to the panel's `rest`. */
export function useRestTimer({ shown = true, onEnd }: RestTimerOptions = {}) {
  const [running, start] = useState<RunningRest | null>(null);
  const [freeSec, setFreeSec] = useState(() => readFreeRestSec(createBrowserStorage()));
  const targetSec = running?.targetSec ?? freeSec;
  const startedAt = shown ? running?.startedAt : undefined;

  useEffect(() => (shown && isRestAlertEnabled() ? openSoundWithNextTap() : undefined), [shown]);

  useEffect(() => {
    if (startedAt === undefined) return;
    let previous = secondsSince(startedAt);
    return everySecondSince(startedAt, (elapsed) => {
      if (restTimerReachedTarget(previous, elapsed, targetSec) && isRestAlertEnabled()) {
        playRestAlert(restAlertGain(readRestAlertVolume(createBrowserStorage())));
      }
      previous = elapsed;
    });
  }, [startedAt, targetSec]);

  function end() {
    if (running) onEnd?.(running, secondsSince(running.startedAt));
    start(null);
  }

  function onAdjust(delta: number) {
    const seconds = adjustRestSec(targetSec, delta);
    if (running?.targetSec === undefined) {
      setFreeSec(seconds);
      storeFreeRestSec(createBrowserStorage(), seconds);
    } else start({ ...running, targetSec: seconds });
  }

  const view: RestView | null = startedAt === undefined ? null : { startedAt, targetSec, onSkip: end, onAdjust };
  /** Ends the rest without telling `onEnd`. */
  const drop = () => start(null);
  return { running, view, start: (rest: RunningRest) => start(rest), end, drop };
}
