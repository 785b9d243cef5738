import { sumOf } from '@/core/arithmetic';
import { daysBetween, toLocalDateFromIso } from '@/core/dates/localDate';
import { runningContracts } from '@/model/money/contracts/contractIndex';
import { contractIncludesClient } from '@/model/money/sharing/usableContracts';
import type { Client } from '@/model/records/client';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { memoized } from '@/model/slices/memoized';
import type { StatsInput } from './statsInput';

const LAPSED_AFTER_DAYS = 21;

interface LapsedClient {
  readonly client: Client;
  readonly lastVisit: LocalDate;
  readonly days: number;
  readonly sessionsLeft: number;
}

/** By client, the date of his earliest held session. */
export const firstHeldDates = memoized((sessions: readonly Session[]): ReadonlyMap<string, LocalDate> => {
  const first = new Map<string, LocalDate>();
  for (const { clientId, date, status } of sessions) {
    if (status !== 'done') continue;
    const known = first.get(clientId);
    if (!known || date < known) first.set(clientId, date);
  }
  return first;
});

/**
 * The day of the coach's first held session, payment or package; null while he has none. Workouts copied from a
 * notebook reach further back, but only here and there, so no month can be measured by them.
 */
export const firstActivityDate = memoized((input: StatsInput): LocalDate | null => {
  const [firstPackage] = input.activeContracts.map(({ createdAt }) => createdAt).sort();
  const dates = [
    ...firstHeldDates(input.sessions.filter(({ fromNotebook }) => !fromNotebook)).values(),
    ...input.payments.map(({ paidAt }) => paidAt.slice(0, 10)),
  ];
  if (firstPackage) dates.push(toLocalDateFromIso(firstPackage));
  return dates.sort()[0] ?? null;
});

/**
 * What is counted in a week or per working hour is counted from here on: before it the coach wasn't there. A notebook
 * may tell of earlier work.
 */
export const firstWorkDate = memoized((input: StatsInput): LocalDate | null => {
  const dates = [...firstHeldDates(input.sessions).values()].concat(firstActivityDate(input) ?? []);
  return dates.sort()[0] ?? null;
});

/** Active clients who have stopped coming and are not booked; the longest absence first. */
export function lapsedClients(input: StatsInput, today: LocalDate): readonly LapsedClient[] {
  return input.clients
    .flatMap((client) => {
      const own = client.status === 'active' ? sessionsOfClient(input.sessions, client.id) : [];
      const lastVisit = heldDates(own).at(-1);
      if (!lastVisit || own.some(({ status, date }) => status === 'planned' && date > today)) return [];
      const days = daysBetween(lastVisit, today);
      if (days < LAPSED_AFTER_DAYS) return [];
      const packages = runningContracts(input.activeContracts).filter(
        (contract) => contract.status === 'active' && contractIncludesClient(contract, client.id),
      );
      return { client, lastVisit, days, sessionsLeft: sumOf(packages, (contract) => contract.sessionsLeft) };
    })
    .sort((a, b) => b.days - a.days);
}

/** Of one client's sessions, the earliest first. */
export const heldDates = memoized((ofClient: readonly Session[]): readonly LocalDate[] =>
  ofClient.flatMap(({ status, date }) => (status === 'done' ? date : [])).sort(),
);
