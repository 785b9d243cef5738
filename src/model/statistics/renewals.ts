/*
 * Finds packages whose sessions ran out and tells whether the client bought again in time. A
 * cached pass over contracts, charge events and the coach's leave dates each exhausted package,
 * gives it a decision deadline and looks for a later sale. The period and today's date are applied
 * afterwards, so the rate and the first-package outcome draw on the same cached list. Cases still
 * within their deadline are kept apart as waiting and count neither for nor against renewal.
 */
import { addDays, toLocalDateFromIso } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import { contractsOfClient, isCountedContract } from '@/model/money/contracts/contractIndex';
import { usedUpOn } from '@/model/money/packages/usedUpOn';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { CoachLeavePeriod } from '@/model/records/schedule';
import type { LocalDate } from '@/model/records/values';
import { memoized } from '@/model/slices/memoized';
import { isOnLeave } from './capacity';
import { BEGINNING_OF_TIME } from './periods';
import type { StatsInput } from './statsInput';

/** How long a client may think before his package counts as not renewed. */
const DECISION_DAYS = 30;

/** A package whose sessions ran out. */
interface RenewalOutcome {
  readonly contract: Contract;
  readonly endedOn: LocalDate;
  readonly renewedBy: Contract | null;
  /** Not renewed, but there is still time. */
  readonly waiting: boolean;
}

/** The earliest first. */
export function renewalsBetween(
  input: StatsInput,
  from: LocalDate,
  to: LocalDate,
  today: LocalDate,
): readonly RenewalOutcome[] {
  // Today enters only here, outside the cached list, so a new day alone needs no recount. A
  // package that ended on 1 March has its deadline on 31 March without leave: unrenewed, it waits
  // through 30 March and counts as decided from the 31st.
  return exhaustedPackages(input.activeContracts, input.contractEvents, input.coachLeavePeriods)
    .filter(({ endedOn }) => endedOn >= from && endedOn <= to)
    .map(({ decideBy, ...outcome }) => ({ ...outcome, waiting: !outcome.renewedBy && decideBy > today }));
}

/** In whole per cent of the decided cases; null without any. */
export function renewalRate(input: StatsInput, from: LocalDate, to: LocalDate, today: LocalDate): number | null {
  const decided = renewalsBetween(input, from, to, today).filter(({ waiting }) => !waiting);
  return renewalShare(decided.filter(({ renewedBy }) => renewedBy).length, decided.length);
}

export function renewalShare(renewed: number, decided: number): number | null {
  // Two renewed out of three decided give 67. Null keeps "nobody has decided" apart from a true 0
  // %.
  return decided > 0 ? Math.round((renewed / decided) * 100) : null;
}

/** What became of the clients' first packages, as far as they have decided. */
export function firstPackageOutcome(
  input: StatsInput,
  today: LocalDate,
): { readonly ended: number; readonly lostClientIds: readonly string[] } {
  const first = firstPackagesByClient(input.activeContracts);
  // Contracts are matched by identity, which works because both sides hold the objects of the same
  // activeContracts slice.
  const decided = renewalsBetween(input, BEGINNING_OF_TIME, today, today).filter(
    ({ contract, waiting }) => !waiting && first.get(contract.clientId) === contract,
  );
  return {
    ended: decided.length,
    lostClientIds: decided.flatMap(({ contract, renewedBy }) => (renewedBy ? [] : contract.clientId)),
  };
}

function firstPackagesByClient(contracts: readonly Contract[]): ReadonlyMap<string, Contract> {
  const first = new Map<string, Contract>();
  for (const contract of salesInOrder(contracts)) {
    // Single sessions are passed over, so a trial bought before a package does not take its place
    // as the first one.
    if (contract.sessionsTotal > 1 && !first.has(contract.clientId)) first.set(contract.clientId, contract);
  }
  return first;
}

/** A package that was given for money and not called off. */
export function isSale({ priceSnapshot, status }: Contract): boolean {
  return priceSnapshot > 0 && status !== 'cancelled';
}

/**
 * The filter makes a new array, so the sort leaves the state's own slice in its order.
 */
export const salesInOrder = memoized((contracts: readonly Contract[]): readonly Contract[] =>
  contracts.filter(isSale).sort((a, b) => compareText(a.createdAt, b.createdAt)),
);

const exhaustedPackages = memoized(
  (contracts: readonly Contract[], events: readonly ContractEvent[], leaves: readonly CoachLeavePeriod[]) =>
    contracts
      .flatMap((contract) => {
        if (contract.sessionsTotal <= 1 || !isCountedContract(contract)) return [];
        const endedOn = usedUpOn(contract, events);
        if (!endedOn) return [];
        const decideBy = decisionDeadline(endedOn, leaves);
        // The strict comparison of createdAt keeps a package from renewing itself. A package
        // bought before the old one ran out counts too, since only the deadline bounds the search.
        const renewedBy = contractsOfClient(contracts, contract.clientId).find(
          (next) =>
            isSale(next) && next.createdAt > contract.createdAt && toLocalDateFromIso(next.createdAt) <= decideBy,
        );
        return { contract, endedOn, decideBy, renewedBy: renewedBy ?? null };
      })
      .sort((a, b) => compareText(a.endedOn, b.endedOn)),
);

/** Nobody can renew while the coach is away, so each day of his leave adds a day. */
function decisionDeadline(endedOn: LocalDate, leaves: readonly CoachLeavePeriod[]): LocalDate {
  let deadline = addDays(endedOn, DECISION_DAYS);
  if (!leaves.some(({ startDate, endDate }) => startDate <= deadline && endDate >= endedOn)) return deadline;
  // The deadline moves while the loop runs, so leave days inside the extension count as well. With
  // an end on 1 March and leave from 30 March to 3 April, it goes from 31 March to 5 April.
  for (let date = endedOn; date <= deadline; date = addDays(date, 1)) {
    if (isOnLeave(leaves, date)) deadline = addDays(deadline, 1);
  }
  return deadline;
}
