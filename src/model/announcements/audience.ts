/*
 * Works out who gets a broadcast. The table of audiences also yields the type of their ids, and
 * the choice of recipients keeps one test for each id, so an audience added to the table does not
 * compile without a test. Clients who are not current are dropped before the test runs, even when
 * they were picked by hand.
 */
import { pickPluralRu } from '@/core/text/plural';
import { isCurrentClient } from '@/model/clients/clientChoice';
import type { Client } from '@/model/records/client';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { isHeldStatus } from '@/model/sessions/sessionStatus';

export const BROADCAST_AUDIENCES = [
  { id: 'personal', label: 'Лично' },
  { id: 'active', label: 'Активным' },
  { id: 'today', label: 'Сегодня занимаются' },
  { id: 'notYet', label: 'Ещё не позанимались сегодня' },
] as const;

export type BroadcastAudience = (typeof BROADCAST_AUDIENCES)[number]['id'];

/** In the order of the clients list. */
export function broadcastRecipients(
  audience: BroadcastAudience,
  clients: readonly Client[],
  sessions: readonly Session[],
  today: LocalDate,
  pickedIds: ReadonlySet<string>,
): Client[] {
  const todays = sessionsOnDate(sessions, today);
  const isExpected = ({ id }: Client) => todays.some((s) => s.clientId === id && s.status === 'planned');
  const hasTrained = ({ id }: Client) => todays.some((s) => s.clientId === id && isHeldStatus(s.status));
  const belongs: Record<BroadcastAudience, (client: Client) => boolean> = {
    personal: (client) => pickedIds.has(client.id),
    active: (client) => client.status === 'active',
    today: (client) => isExpected(client) || hasTrained(client),
    // With one session held in the morning and another still planned, a client is in "today" but
    // not here.
    notYet: (client) => isExpected(client) && !hasTrained(client),
  };
  return clients.filter(isCurrentClient).filter(belongs[audience]);
}

export function clientsDativeWord(count: number): string {
  // The dative is the same after few and after many, so the last two forms agree.
  return pickPluralRu(count, 'клиенту', 'клиентам', 'клиентам');
}
