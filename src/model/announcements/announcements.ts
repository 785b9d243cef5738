/*
 * Keeps the announcements of the last seven days and puts the newest first, by an order the polls
 * share.
 */
import { DAY_MS } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import type { Announcement } from '@/model/records/poll';

export const BROADCAST_TEXT_LIMIT = 2000;

const SHOWN_MS = 7 * DAY_MS;

/** What the client's home screen shows. */
export function recentAnnouncements(announcements: readonly Announcement[], now: Date): Announcement[] {
  // Filtering makes a new array, so the sort leaves the caller's list as it was.
  return announcements.filter(({ createdAt }) => now.getTime() - Date.parse(createdAt) <= SHOWN_MS).sort(newestFirst);
}

export function newestFirst(a: Pick<Announcement, 'createdAt'>, b: typeof a): number {
  return compareText(b.createdAt, a.createdAt);
}
