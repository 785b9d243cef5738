/*
 * Looks up sessions by client or by day through two indexes of the slice. The functions below
 * spare callers the missing key: a client or day without sessions gets the shared empty list
 * `NONE`, not undefined.
 */
import type { Session } from '@/model/records/session';
import { NONE, sliceIndex } from '@/model/slices/sliceIndex';

export const sessionsByClient = sliceIndex((session: Session) => session.clientId);

export const sessionsByDate = sliceIndex((session: Session) => session.date);

export function sessionsOfClient(sessions: readonly Session[], clientId: string): readonly Session[] {
  return sessionsByClient(sessions).get(clientId) ?? NONE;
}

export function sessionsOnDate(sessions: readonly Session[], date: string): readonly Session[] {
  return sessionsByDate(sessions).get(date) ?? NONE;
}
