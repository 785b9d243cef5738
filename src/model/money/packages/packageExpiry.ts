import { formatDateRu } from '@/core/dates/dateTexts';
import { addDays, daysBetween } from '@/core/dates/localDate';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatSessionCount, pickPluralRu } from '@/core/text/plural';
import { contractsOfClient, isContractExhausted, runningContracts } from '@/model/money/contracts/contractIndex';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { ClientPolicyOverride, Regulation } from '@/model/records/regulation';
import type { LocalDate } from '@/model/records/values';
import { isClauseEnabled } from '@/model/regulation/clauseCodes';
import { type EffectivePolicy, policyOfClient } from '@/model/regulation/effectivePolicy';
import { memoized } from '@/model/slices/memoized';
import { EXPIRING_SOON_DAYS } from './packageLists';

// A package is valid through its expiry date and usable through the grace days; the day after, what is left burns.
// Nothing burns for a client whose rules lack the clause.

type ExpiryPolicy = Pick<EffectivePolicy, 'enabledClauses' | 'packageExpiryGraceDays'>;

interface PackageExpiryWarning {
  readonly contract: Contract;
  readonly expiryDate: LocalDate;
  readonly burnsOn: LocalDate;
  /** The grace days are running. */
  readonly expired: boolean;
  readonly daysToBurn: number;
}

export function packageExpiryWarning(
  contracts: readonly Contract[],
  clientId: string,
  policy: ExpiryPolicy,
  today: LocalDate,
): PackageExpiryWarning | null {
  const contract = contractsOfClient(contracts, clientId).find(canBurn);
  if (!contract || !isClauseEnabled(policy, 'package_expiry_grace')) return null;
  const { expiryDate } = contract;
  const burnsOn = burnDate(expiryDate, policy);
  if (today >= burnsOn || daysBetween(today, expiryDate) > EXPIRING_SOON_DAYS) return null;
  return { contract, expiryDate, burnsOn, expired: expiryDate < today, daysToBurn: daysBetween(today, burnsOn) };
}

export function packageExpiryWarningText(warning: PackageExpiryWarning): { title: string; text: string } {
  const { variantName, sessionsLeft } = warning.contract;
  const left = formatSessionCount(sessionsLeft);
  const expiry = formatDateRu(warning.expiryDate, 'day');
  const burn = formatDateRu(warning.burnsOn, 'day');
  if (warning.expired) {
    const verb = pickPluralRu(sessionsLeft, 'сгорит', 'сгорят', 'сгорят');
    return { title: 'Срок пакета истёк', text: `Срок вышел ${expiry} — ${left} ${verb} ${burn}.` };
  }
  const fate = sessionsLeft <= 1 ? 'Оно сгорит' : 'Они сгорят';
  return {
    title: 'Срок пакета заканчивается',
    text: `Пакет «${variantName}» действует до ${expiry}, осталось ${left}. ${fate} ${burn}.`,
  };
}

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
  return contracts.filter(canBurn).flatMap(({ id, clientId, expiryDate, sessionsLeft }) => {
    const policy = policyOfClient(regulation, overrides, clientId);
    const burnedFrom = burnDate(expiryDate, policy);
    if (!isClauseEnabled(policy, 'package_expiry_grace') || burnedFrom > today) return [];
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
  books: Pick<AppState, 'activeContracts' | 'regulation' | 'clientPolicyOverrides'>,
): readonly Contract[] {
  const { activeContracts, regulation, clientPolicyOverrides } = books;
  const known = contractsByDay(activeContracts, regulation, clientPolicyOverrides);
  const usable = known.get(date) ?? withoutBurnt(date, activeContracts, regulation, clientPolicyOverrides);
  known.set(date, usable);
  return usable;
}

/** Home asks for each session of the day, with every mark in a workout. */
const contractsByDay = memoized(
  (_contracts: readonly Contract[], _regulation: Regulation, _overrides: readonly ClientPolicyOverride[]) =>
    new Map<LocalDate, readonly Contract[]>(),
);

function withoutBurnt(
  date: LocalDate,
  contracts: readonly Contract[],
  regulation: Regulation,
  overrides: readonly ClientPolicyOverride[],
): readonly Contract[] {
  const burning = expiredPackagesToBurn(runningContracts(contracts), regulation, overrides, date);
  const burnt = new Set(burning.map(({ contractId }) => contractId));
  return burnt.size > 0 ? contracts.filter(({ id }) => !burnt.has(id)) : contracts;
}

/** Stored in the log, which reads the date and the days of grace from it. To reword it, show another text. */
export function expiryBurnReason({ expiredOn, graceDays, sessionsLost }: PackageToBurn): string {
  const grace = graceDays > 0 ? `, отсрочка ${graceDays} дн` : '';
  return `Срок пакета истёк ${expiredOn}${grace}. Занятий сгорело: ${formatDecimalComma(sessionsLost)}.`;
}

/** A paused package never burns. */
function canBurn(contract: Contract): contract is Contract & { readonly expiryDate: LocalDate } {
  return contract.status === 'active' && !isContractExhausted(contract) && contract.expiryDate !== null;
}

function burnDate(expiryDate: LocalDate, policy: ExpiryPolicy): LocalDate {
  return addDays(expiryDate, (policy.packageExpiryGraceDays ?? 0) + 1);
}
