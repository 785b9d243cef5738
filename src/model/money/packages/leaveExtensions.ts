/** The coach's leaves prolong the packages that run through them. No day is given back twice. */
import { addDays, daysBetween, toLocalDateFromIso } from '@/core/dates/localDate';
import { nextDerivedId } from '@/core/ids/derivedIds';
import { compareText } from '@/core/text/compareText';
import { newContractEvent } from '@/model/money/contracts/contractEvents';
import { runningContracts } from '@/model/money/contracts/contractIndex';
import { eventsOfContract } from '@/model/money/contracts/deductedUnits';
import {
  daysOutside,
  type LeaveDates,
  leaveDaysOf,
  leaveReasonText,
  partFrom,
} from '@/model/money/contracts/leaveDays';
import type { Stamp } from '@/model/money/stamp';
import type { AppState } from '@/model/records/appState';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { LocalDate } from '@/model/records/values';
import { isClauseEnabled } from '@/model/regulation/clauseCodes';
import { policyOfClient } from '@/model/regulation/effectivePolicy';
import { byId } from '@/model/slices/sliceIndex';
import { deferralOf, type ExpiryExtension } from './expiryDeferral';

export type LeaveBooks = Pick<
  AppState,
  'coachLeavePeriods' | 'contractEvents' | 'regulation' | 'clientPolicyOverrides'
>;

interface LeaveExtension extends ExpiryExtension {
  readonly leave: LeaveDates;
}

/**
 * What the packages still have to get for the leaves. A package that can be used on the first day of a leave, or today
 * when the leave has begun, gets all its days from then on: fewer would let it end while the coach is away. One leave
 * may carry it into the next.
 */
export function leaveExpiryExtensions(
  contracts: readonly Contract[],
  books: LeaveBooks,
  today: LocalDate,
): readonly LeaveExtension[] {
  const leaves = books.coachLeavePeriods
    .filter(({ endDate }) => endDate >= today)
    .sort((a, b) => compareText(a.startDate, b.startDate));
  if (leaves.length === 0) return [];
  return runningContracts(contracts).flatMap((contract) => {
    const policy = policyOfClient(books.regulation, books.clientPolicyOverrides, contract.clientId);
    if (!contract.expiryDate || !isClauseEnabled(policy, 'coach_leave_extends_expiry')) return [];
    const deferral = deferralOf(books, contract.clientId) ?? 0;
    let { expiryDate } = contract;
    const counted = [...leavesCounted(contract, books)];
    return leaves.flatMap((leave): LeaveExtension | [] => {
      const ahead = partFrom(today, leave);
      const days = daysOutside(ahead.startDate, ahead.endDate, counted);
      if (ahead.startDate > addDays(expiryDate, deferral) || days === 0) return [];
      expiryDate = addDays(expiryDate, days);
      counted.push(ahead);
      return { contractId: contract.id, clientId: contract.clientId, days, leave };
    });
  });
}

export function leaveExtensionEvents(
  contracts: readonly Contract[],
  books: LeaveBooks,
  today: LocalDate,
  { now }: Stamp,
): readonly ContractEvent[] {
  return leaveExpiryExtensions(contracts, books, today).map(({ contractId, days, leave }) => {
    const newId = () => nextDerivedId('ce', contractId, idMask(leave), byId(books.contractEvents));
    const stamp = { now, newId };
    return newContractEvent(contractId, 'contract_expiry_extended', stamp, {
      delta: days,
      // The log's time alone would not tell from which day on: on the coach's calendar it may be another.
      reason: leaveReasonText(partFrom(today, leave)),
    });
  });
}

/** Two devices that prolong a package for one leave, neither knowing of the other, write the same event. */
function idMask({ startDate, endDate }: LeaveDates): number {
  return daysBetween('2000-01-01', startDate) * 1024 + daysBetween(startDate, endDate) + 1;
}

/** The days of a pause by which the package is prolonged when the pause ends. */
export function pauseDaysWithoutLeaves(contract: Contract, books: LeaveBooks, today: LocalDate): number | undefined {
  if (!contract.pausedAt) return undefined;
  return daysOutside(toLocalDateFromIso(contract.pausedAt), addDays(today, -1), leavesCounted(contract, books));
}

function leavesCounted(
  { id }: Contract,
  { contractEvents }: Pick<LeaveBooks, 'contractEvents'>,
): readonly LeaveDates[] {
  return eventsOfContract(contractEvents, id).flatMap((event) => leaveDaysOf(event) ?? []);
}
