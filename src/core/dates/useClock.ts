/** The clock for a screen that stays open for hours, or sleeps in a pocket overnight. */
import { useMemo, useSyncExternalStore } from 'react';
import { watchPage } from '@/core/polling/pageEvents';
import { todayLocalDate } from './localDate';
import { MINUTE_MS } from './timeOfDay';

/** Redraws the screen at midnight. */
export function useToday(): string {
  return useSyncExternalStore(watchMinutes, todayLocalDate);
}

/** The start of the present minute; redraws the screen with every new one. */
export function useMinute(): Date {
  const minute = useSyncExternalStore(watchMinutes, () => Math.floor(Date.now() / MINUTE_MS));
  return useMemo(() => new Date(minute * MINUTE_MS), [minute]);
}

function watchMinutes(onTick: () => void): () => void {
  const untilNextMinute = () => MINUTE_MS - (Date.now() % MINUTE_MS);
  let timer = setTimeout(function tick() {
    onTick();
    timer = setTimeout(tick, untilNextMinute());
  }, untilNextMinute());
  // Timers stand still while the phone sleeps.
  const stopWatching = watchPage((event) => event === 'visible' && onTick());
  return () => {
    clearTimeout(timer);
    stopWatching();
  };
}
