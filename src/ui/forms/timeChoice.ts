import { pad2 } from '@/core/text/numbers';

interface TimeParts {
  readonly hour: string;
  readonly minute: string;
}

export const NO_TIME: TimeParts = { hour: '', minute: '' };

export const HOUR_CHOICES = Array.from({ length: 24 }, (_, hour) => pad2(hour));
const MINUTE_GRID = Array.from({ length: 12 }, (_, step) => pad2(step * 5));

/** The hour and minute that a text begins with, or null when it isn't a time of day. */
export function timePartsOf(value: string): TimeParts | null {
  const [, hour, minute] = /^([01]\d|2[0-3]):([0-5]\d)/.exec(value) ?? [];
  return hour && minute ? { hour, minute } : null;
}

/** Every fifth minute, and the current one too: opening a form must not move a stored time. */
export function minuteChoices(current: string): readonly string[] {
  return current === '' || MINUTE_GRID.includes(current) ? MINUTE_GRID : [...MINUTE_GRID, current].sort();
}
