/*
 * Decides when the unused sessions of a package burn and warns of it beforehand. burnDate fixes
 * the day and canBurn tells which packages it applies to; the warning and hasBurntBy both rest on
 * these two, so they switch over on the same day. packageExpiryWarning picks one package of a
 * client, and packageExpiryWarningText words the result. Dates are compared as year-first text,
 * whose order is that of the calendar.
 */
import { formatDateRu } from '@/core/dates/dateTexts';
import { addDays, daysBetween } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import { formatSessionCount, pickPluralRu } from '@/core/text/plural';
import { contractsOfClient, isContractExhausted } from '@/model/money/contracts/contractIndex';
import type { Contract } from '@/model/records/contract';
import type { LocalDate } from '@/model/records/values';
import { isClauseEnabled } from '@/model/regulation/clauseCodes';
import type { EffectivePolicy } from '@/model/regulation/effectivePolicy';
import { EXPIRING_SOON_DAYS } from './packageLists';

// A package is valid through its expiry date and usable through the grace days; the day after, what is left burns.
// Nothing burns for a client whose rules lack the clause.

type ExpiryPolicy = Pick<EffectivePolicy, 'enabledClauses' | 'packageExpiryGraceDays'>;

interface PackageExpiryWarning {
  readonly contract: Contract;
  readonly expiryDate: LocalDate;
  /**
   * The first day on which the package can no longer be used, not the last usable one.
   */
  readonly burnsOn: LocalDate;
  /** The grace days are running. */
  readonly expired: boolean;
  /**
   * At least 1, because a package whose burn day has come is passed over.
   */
  readonly daysToBurn: number;
}

/** About the package that burns first. */
export function packageExpiryWarning(
  contracts: readonly Contract[],
  clientId: string,
  policy: ExpiryPolicy,
  today: LocalDate,
): PackageExpiryWarning | null {
  if (!isClauseEnabled(policy, 'package_expiry_grace')) return null;
  // A package may stay open past its burn day, so it is skipped here and the next one gets the
  // warning. All share one policy, so the earliest expiry date is also the earliest burn day.
  const [contract] = contractsOfClient(contracts, clientId)
    .filter(canBurn)
    .filter((it) => today < burnDate(it.expiryDate, policy))
    .sort((a, b) => compareText(a.expiryDate, b.expiryDate));
  // Once the expiry date has passed the difference is negative, so a package in its grace days
  // passes this check.
  if (!contract || daysBetween(today, contract.expiryDate) > EXPIRING_SOON_DAYS) return null;
  const { expiryDate } = contract;
  const burnsOn = burnDate(expiryDate, policy);
  return { contract, expiryDate, burnsOn, expired: expiryDate < today, daysToBurn: daysBetween(today, burnsOn) };
}

export function packageExpiryWarningText(warning: PackageExpiryWarning): { title: string; text: string } {
  const { variantName, sessionsLeft } = warning.contract;
  const left = formatSessionCount(sessionsLeft);
  const expiry = formatDateRu(warning.expiryDate, 'day');
  const burn = formatDateRu(warning.burnsOn, 'day');
  if (warning.expired) {
    // The verb follows the Russian number form: 21 takes the singular, 11 the plural.
    const verb = pickPluralRu(sessionsLeft, 'сгорит', 'сгорят', 'сгорят');
    return { title: 'Срок пакета истёк', text: `Срок вышел ${expiry} — ${left} ${verb} ${burn}.` };
  }
  // The pronoun goes by quantity instead: 1 or a fraction below it is singular, 1.5 plural.
  const fate = sessionsLeft <= 1 ? 'Оно сгорит' : 'Они сгорят';
  return {
    title: 'Срок пакета заканчивается',
    text: `Пакет «${variantName}» действует до ${expiry}, осталось ${left}. ${fate} ${burn}.`,
  };
}

type Term = Pick<Contract, 'status' | 'sessionsLeft' | 'expiryDate'>;

/** A paused package never burns. */
export function canBurn<Package extends Term>(
  contract: Package,
): contract is Package & { readonly expiryDate: LocalDate } {
  // As a type guard it also rules out a null expiry date, so callers can sort by the date and pass
  // it to burnDate without another check.
  return contract.status === 'active' && !isContractExhausted(contract) && contract.expiryDate !== null;
}

/** It may still be open: it is closed at the coach's next visit. */
export function hasBurntBy(date: LocalDate, contract: Term, policy: ExpiryPolicy): boolean {
  // canBurn has to come first, since it narrows the expiry date that burnDate needs.
  return (
    canBurn(contract) &&
    isClauseEnabled(policy, 'package_expiry_grace') &&
    burnDate(contract.expiryDate, policy) <= date
  );
}

export function burnDate(expiryDate: LocalDate, policy: ExpiryPolicy): LocalDate {
  // The extra day makes the last grace day still usable: 10 March with 3 grace days gives 14
  // March, with none or null 11 March.
  return addDays(expiryDate, (policy.packageExpiryGraceDays ?? 0) + 1);
}
