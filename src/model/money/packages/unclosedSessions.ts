/*
 * Decides whether a planned session may still be charged to a package whose sessions are about to
 * burn. Sessions are first narrowed by status and date, then put through the same contract choice
 * that charging uses, with the books as `onItsDay` gives them.
 */
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { AMBIGUOUS, resolveSessionContract } from '@/model/money/charges/contractChoice';
import { onItsDay } from '@/model/money/charges/sessionPackage';
import { findContract } from '@/model/money/contracts/contractIndex';
import { familyPayerIdOf } from '@/model/money/sharing/familyLinks';
import { mayUseContract } from '@/model/money/sharing/usableContracts';
import type { AppState } from '@/model/records/appState';
import type { LocalDate } from '@/model/records/values';

type Books = Pick<
  AppState,
  'sessions' | 'activeContracts' | 'clients' | 'services' | 'serviceVariants' | 'regulation' | 'clientPolicyOverrides'
>;

interface UsableUntil {
  readonly contractId: string;
  /**
   * The first day on which the package can no longer be used.
   */
  readonly burnedFrom: LocalDate;
}

/**
 * Whether the coach has yet to say how a session went that stood in the package's days: what was trained in time is
 * charged to it, however late he closes the session.
 */
export function awaitsUnclosedSession({ contractId, burnedFrom }: UsableUntil, books: Books): boolean {
  const { sessions, clients } = books;
  const contract = findContract(books.activeContracts, contractId);
  // A package that is unknown or was never activated has no usable days, so nothing can be
  // awaited.
  if (!contract?.activatedAt) return false;
  const usableFrom = toLocalDateFromIso(contract.activatedAt);
  return sessions.some((planned) => {
    // The range takes in the activation day and leaves out `burnedFrom`.
    if (planned.status !== 'planned' || planned.date < usableFrom || planned.date >= burnedFrom) return false;
    // The choice below must use these contracts and not those in `books`, or it would ignore the
    // session's day.
    const [session, { activeContracts }] = onItsDay(planned, books);
    const payerId = familyPayerIdOf(clients, session.clientId);
    const charged = resolveSessionContract(session, activeContracts, payerId, books);
    // An ambiguous choice names no package, so it is enough that this one is among those the
    // client may use.
    return charged === contractId || (charged === AMBIGUOUS && mayUseContract(contract, session.clientId, payerId));
  });
}
