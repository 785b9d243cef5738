/** The clock for a screen that stays open for hours, or sleeps in a pocket overnight. */
import { useSyncExternalStore } from 'react';
import { watchPage } from '@/core/polling/pageEvents';
import { todayLocalDate } from './localDate';
import { MINUTE_MS } from './timeOfDay';

/** Redraws the screen at midnight. */
export function useToday(): string {
  return useSyncExternalStore(watchMinutes, todayLocalDate);
}

/** The start of the present minute; redraws the screen with every new one. */
export function useMinute(): Date {
  return useSyncExternalStore(watchMinutes, presentMinute);
}

let minute = new Date(0);

/** One object for all screens, so that a rule remembered by it runs once a minute. */
function presentMinute(): Date {
  const start = Math.floor(Date.now() / MINUTE_MS) * MINUTE_MS;
  if (start !== minute.getTime()) minute = new Date(start);
  return minute;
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
