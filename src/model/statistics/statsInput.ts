import { toLocalDateFromIso } from '@/core/dates/localDate';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { withoutCopiedHours } from '@/model/sessions/heldSessions';
import { dateRangeIndex } from '@/model/slices/dateRangeIndex';
import { memoized } from '@/model/slices/memoized';
import { type EarningBooks, type SessionEarning, sessionEarnings } from './sessionEarnings';

const STATS_SLICES = [
  'sessions',
  'contractEvents',
  'activeContracts',
  'payments',
  'paymentClaims',
  'programPurchases',
  'clients',
  'availabilityRules',
  'coachLeavePeriods',
  'services',
  'serviceVariants',
] as const;

export type StatsInput = Pick<AppState, (typeof STATS_SLICES)[number]>;

/** What a client brought along from a former coach is no work of this one, and would make every average worthless. */
const ownSessions = memoized((sessions: readonly Session[]) => {
  const own = sessions.filter(({ fromPastCoach }) => !fromPastCoach);
  return withoutCopiedHours(own.length < sessions.length ? own : sessions);
});

const inputOfSlices = memoized((..._slices: readonly object[]): { input?: StatsInput } => ({}));

/**
 * A selector: what every figure of the coach's work is computed from. It gives the same record until one of its slices
 * changes, and the figures are cached by that record: a logged set or a chat message recomputes nothing.
 */
export function statsInputOf(state: StatsInput): StatsInput {
  const known = inputOfSlices(...STATS_SLICES.map((slice) => state[slice]));
  known.input ??= {
    sessions: ownSessions(state.sessions),
    contractEvents: state.contractEvents,
    activeContracts: state.activeContracts,
    payments: state.payments,
    paymentClaims: state.paymentClaims,
    programPurchases: state.programPurchases,
    clients: state.clients,
    availabilityRules: state.availabilityRules,
    coachLeavePeriods: state.coachLeavePeriods,
    services: state.services,
    serviceVariants: state.serviceVariants,
  };
  return known.input;
}

export const sessionsBetween = dateRangeIndex((session: Session) => session.date);

export const contractsCreatedBetween = dateRangeIndex((contract: Contract) => toLocalDateFromIso(contract.createdAt));

const earningsByDate = dateRangeIndex((earning: SessionEarning) => earning.date);

export function earningsBetween(books: EarningBooks, from: LocalDate, to: LocalDate): readonly SessionEarning[] {
  return earningsByDate(sessionEarnings(books), from, to);
}
