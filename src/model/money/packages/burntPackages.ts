/** Which packages burn, and what can still pay for a session of some day. */
import { formatDecimalComma } from '@/core/text/numbers';
import { findContract, runningContracts } from '@/model/money/contracts/contractIndex';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { ClientPolicyOverride, Regulation } from '@/model/records/regulation';
import type { Service, ServiceVariant } from '@/model/records/service';
import type { LocalDate } from '@/model/records/values';
import { policyOfClient } from '@/model/regulation/effectivePolicy';
import { memoized } from '@/model/slices/memoized';
import { memoizedByKey } from '@/model/slices/memoizedByKey';
import { burnDate, canBurn, hasBurntBy } from './packageExpiry';
import { type Catalogue, renewalsOf } from './renewal';

type Rules = Pick<AppState, 'activeContracts' | 'regulation' | 'clientPolicyOverrides'>;

interface PackageToBurn {
  readonly contractId: string;
  readonly clientId: string;
  readonly expiredOn: LocalDate;
  readonly graceDays: number;
  readonly burnedFrom: LocalDate;
  readonly sessionsLost: number;
}

export function expiredPackagesToBurn(
  contracts: readonly Contract[],
  regulation: Regulation,
  overrides: readonly ClientPolicyOverride[],
  today: LocalDate,
): readonly PackageToBurn[] {
  return contracts.filter(canBurn).flatMap((contract) => {
    const { id, clientId, expiryDate, sessionsLeft } = contract;
    const policy = policyOfClient(regulation, overrides, clientId);
    if (!hasBurntBy(today, contract, policy)) return [];
    const burnedFrom = burnDate(expiryDate, policy);
    const graceDays = policy.packageExpiryGraceDays ?? 0;
    return { contractId: id, clientId, expiredOn: expiryDate, graceDays, burnedFrom, sessionsLost: sessionsLeft };
  });
}

/**
 * The packages that can pay for a session of that day. A package is closed later than it burns: it waits for sessions of
 * its term that the coach has yet to close, and for his next visit.
 */
export function contractsOnDay(
  date: LocalDate,
  { activeContracts, regulation, clientPolicyOverrides }: Rules,
): readonly Contract[] {
  return withoutBurnt(date, activeContracts, regulation, clientPolicyOverrides);
}

/**
 * The packages that a session of that day may belong to. One that has burnt by then gives way to the next of its kind with
 * sessions left. Without one it stays, and pays for nothing: no other package pays in its place unasked.
 */
export function contractsToChooseOnDay(date: LocalDate, books: Rules & Catalogue): readonly Contract[] {
  return withoutRenewed(books.activeContracts, contractsOnDay(date, books), books.services, books.serviceVariants);
}

const withoutRenewed = memoized(
  (
    all: readonly Contract[],
    paying: readonly Contract[],
    services: readonly Service[],
    serviceVariants: readonly ServiceVariant[],
  ): readonly Contract[] =>
    paying === all
      ? all
      : all.filter(
          (it) => findContract(paying, it.id) || renewalsOf(it, paying, { services, serviceVariants }).length === 0,
        ),
);

/** Home asks for each session of the day, with every mark in a workout. */
const withoutBurnt = memoizedByKey(
  (
    date: LocalDate,
    contracts: readonly Contract[],
    regulation: Regulation,
    overrides: readonly ClientPolicyOverride[],
  ): readonly Contract[] => {
    const burning = expiredPackagesToBurn(runningContracts(contracts), regulation, overrides, date);
    const burnt = new Set(burning.map(({ contractId }) => contractId));
    return burnt.size > 0 ? contracts.filter(({ id }) => !burnt.has(id)) : contracts;
  },
);

/** Stored in the log, which reads the date and the days of grace from it. To reword it, show another text. */
export function expiryBurnReason({ expiredOn, graceDays, sessionsLost }: PackageToBurn): string {
  const grace = graceDays > 0 ? `, отсрочка ${graceDays} дн` : '';
  return `Срок пакета истёк ${expiredOn}${grace}. Занятий сгорело: ${formatDecimalComma(sessionsLost)}.`;
}
