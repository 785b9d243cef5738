/** Which signals the coach wants at home and in the bell, and for how long he puts one off. */
import { sumOf } from '@/core/arithmetic';
import { addDays, toLocalDateString } from '@/core/dates/localDate';
import { HOUR_MS, localDateTime } from '@/core/dates/timeOfDay';
import { isRecord } from '@/core/narrow';
import type { BookingRequest } from '@/model/records/schedule';
import type { Instant } from '@/model/records/values';
import { awaitingRequestsOfClient } from '@/model/schedule/booking/requestLists';
import { type AttentionKind, isAttentionKind } from './attentionKinds';
import { type AttentionItem, signalsOfItem } from './attentionQueue';

export interface AttentionPrefs {
  readonly hiddenOnHome: readonly AttentionKind[];
  readonly inBell: readonly AttentionKind[];
}

export const DEFAULT_ATTENTION_PREFS: AttentionPrefs = {
  hiddenOnHome: [],
  inBell: ['booking_request', 'package_purchase', 'program_purchase'],
};

export function parseAttentionPrefs(stored: unknown): AttentionPrefs {
  const { hiddenOnHome, inBell } = isRecord(stored) ? stored : {};
  if (!Array.isArray(hiddenOnHome) || !Array.isArray(inBell)) return DEFAULT_ATTENTION_PREFS;
  return { hiddenOnHome: hiddenOnHome.filter(isAttentionKind), inBell: inBell.filter(isAttentionKind) };
}

/** The requests of those who are in the list count one by one; any other kind once for each client. */
export function attentionBellCount(
  bellItems: readonly AttentionItem[],
  { inBell }: AttentionPrefs,
  requests: readonly BookingRequest[],
): number {
  const signals = bellItems.flatMap(signalsOfItem).filter(({ type }) => inBell.includes(type));
  return sumOf(signals, ({ type, clientId }) =>
    type === 'booking_request' ? awaitingRequestsOfClient(requests, clientId).length : 1,
  );
}

export type SnoozePreset = '2h' | 'tomorrow' | '3d';

export function attentionSnoozeUntil(preset: SnoozePreset, now: Date): Instant {
  switch (preset) {
    case '2h':
      return new Date(now.getTime() + 2 * HOUR_MS).toISOString();
    case 'tomorrow':
      return localDateTime(addDays(toLocalDateString(now), 1), '09:00').toISOString();
    case '3d': {
      // By the calendar, so that a clock change in between does not shift the hour.
      const later = new Date(now);
      later.setDate(later.getDate() + 3);
      return later.toISOString();
    }
  }
}
