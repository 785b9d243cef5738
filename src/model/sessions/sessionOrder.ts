import { compareText } from '@/core/text/compareText';
import type { Session } from '@/model/records/session';

export type Moment = Pick<Session, 'date' | 'time'>;

export function compareByDateTime(a: Moment, b: Moment): number {
  return compareText(a.date, b.date) || compareText(a.time, b.time);
}

export function isSameTime(a: Moment, b: Moment): boolean {
  return a.date === b.date && a.time === b.time;
}

/** The id settles sessions of one moment, so that of any two one is the earlier. */
export function sessionOrder(a: Pick<Session, 'date' | 'time' | 'id'>, b: typeof a): number {
  return compareByDateTime(a, b) || compareText(a.id, b.id);
}
