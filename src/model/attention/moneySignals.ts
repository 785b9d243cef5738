/** Packages that run out, and money that is owed. */

import { formatDayMonth } from '@/core/dates/dateTexts';
import { countWithPlural, formatSessionCount } from '@/core/text/plural';
import { formatBadgeRubles } from '@/model/money/amounts';
import type { MoneyBooks } from '@/model/money/balance/balanceSummary';
import { computeClientFinance } from '@/model/money/balance/clientFinance';
import { unsettledSessions } from '@/model/money/charges/uncoveredSessions';
import { isRunningContract } from '@/model/money/contracts/contractIndex';
import { packageExpiryWarning } from '@/model/money/packages/packageExpiry';
import { currentContract } from '@/model/money/packages/packageLists';
import { renewalsOf } from '@/model/money/packages/renewal';
import { contractsWithSessionsLeft } from '@/model/money/sharing/usableContracts';
import type { Money } from '@/model/records/values';
import { policyOfClient } from '@/model/regulation/effectivePolicy';
import { memoized } from '@/model/slices/memoized';
import type { Detector } from './signal';

/**
 * Inclusive: a debt of 5000 is high, 4999 is medium.
 */
const DEBT_HIGH_THRESHOLD = 5000;
const FEW_SESSIONS_LEFT = 3;

/**
 * Tells of a package whose sessions are used up; the one whose date has passed belongs to
 * `packageExpiryDate`. It needs a current contract that is still running and no contract at all
 * from which he could still train.
 */
export const packageExpired: Detector = ({ id, name, payerClientId }, { activeContracts }) => {
  const last = currentContract(id, activeContracts);
  if (!last || !isRunningContract(last)) return null;
  // The payer is passed along because the sessions may come from another client's contract. While
  // such a contract has sessions left, his own empty package is no trouble.
  if (contractsWithSessionsLeft(id, activeContracts, payerClientId).length > 0) return null;
  const size = last.sessionsTotal;
  return {
    priority: 'critical',
    title: 'Пакет закончился',
    whyNow: `Пакет «${last.variantName}» — ${size === 1 ? 'занятие использовано' : `использованы все ${formatSessionCount(size)}`}`,
    reason: `${name} использовал все занятия по пакету`,
    nextAction: 'Продлить пакет',
  };
};

/**
 * Warns about the first usable contract that is active, has at most three sessions left and has
 * not been renewed yet. A renewal already bought silences the warning for its contract.
 */
export const packageExpiring: Detector = ({ id, name, payerClientId }, books) => {
  const { activeContracts } = books;
  const usable = contractsWithSessionsLeft(id, activeContracts, payerClientId);
  // One usable contract of somebody else is enough to keep quiet, even if his own package is
  // nearly empty.
  if (usable.some(({ clientId }) => clientId !== id)) return null;
  const contract = usable.find(
    (it) =>
      it.status === 'active' &&
      it.sessionsLeft <= FEW_SESSIONS_LEFT &&
      renewalsOf(it, activeContracts, books).length === 0,
  );
  if (!contract) return null;
  const { variantName, sessionsLeft } = contract;
  // The last session makes it critical; two or three left are high.
  return {
    priority: sessionsLeft <= 1 ? 'critical' : 'high',
    title: 'Пакет заканчивается',
    whyNow: `В пакете «${variantName}» осталось ${formatSessionCount(sessionsLeft)}`,
    reason: `${name} скоро использует все занятия`,
    nextAction: 'Предложить продление',
    sessionsLeft,
  };
};

/**
 * Goes by the date of the package, under the policy that applies to this client, while the two
 * signals above count sessions. A client may therefore get this one and `packageExpiring` for the
 * same contract.
 */
export const packageExpiryDate: Detector = ({ id, name }, books, today) => {
  const policy = policyOfClient(books.regulation, books.clientPolicyOverrides, id);
  const warning = packageExpiryWarning(books.activeContracts, id, policy, today);
  // Two dates are in play: the text names the day the term ends, while `deadline` carries the day
  // the sessions burn. After the term has ended the text also counts the days left until then.
  if (!warning) return null;
  const { contract, expired } = warning;
  const day = formatDayMonth(warning.expiryDate);
  return {
    priority: expired ? 'critical' : 'high',
    title: expired ? 'Срок пакета истёк' : 'Срок пакета заканчивается',
    whyNow: expired
      ? `Срок вышел ${day}. Занятия сгорят через ${warning.daysToBurn} дн.`
      : `Срок пакета «${contract.variantName}» выходит ${day}`,
    reason: `У ${name} осталось ${formatSessionCount(contract.sessionsLeft)}, и они привязаны к сроку`,
    nextAction: 'Продлить срок',
    deadline: warning.burnsOn,
    sessionsLeft: contract.sessionsLeft,
  };
};

/** The client's card offers to settle each of them. */
export const sessionWithoutPackage: Detector = ({ id, name }, books) => {
  const sessions = unsettledSessions(id, books);
  const count = sessions.length;
  if (count === 0) return null;
  // The wording about held trainings is used only if each of the sessions is done. With two done
  // and one in another status the neutral count of three is told. The empty list has to leave
  // earlier, as `every` is true for it.
  const held = sessions.every(({ status }) => status === 'done');
  const what = held
    ? countWithPlural(count, 'проведённое занятие', 'проведённых занятия', 'проведённых занятий')
    : formatSessionCount(count);
  return {
    priority: 'high',
    title: 'Сессия без пакета',
    whyNow: `${what} без привязанного пакета`,
    reason: held ? `${name} провёл тренировки без активного контракта` : `${name}: занятия не с чего списать`,
    nextAction: 'Привязать к пакету',
  };
};

/**
 * Shares the amount and the threshold with the brief through `debtOfClient` and `debtPriority`, so
 * the queue and the brief agree on who owes and how pressing it is.
 */
export const clientDebt: Detector = ({ id, name }, books) => {
  const debt = debtOfClient(id, books);
  if (debt <= 0) return null;
  return {
    priority: debtPriority(debt),
    title: 'Долг на счёте',
    whyNow: `Долг на счёте: ${formatBadgeRubles(debt)}`,
    reason: `У клиента ${name} долг на счёте`,
    nextAction: 'Запросить оплату',
  };
};

/** By client. The brief asks again with every set that is marked, which changes no money. */
const knownDebts = memoized((..._slices: readonly object[]) => new Map<string, Money>());

/**
 * The debts are remembered per set of the four slices. A change in one of them leads to a fresh
 * map, so an old amount is not carried over. Whatever else `computeClientFinance` is given in
 * future must join the key, or the debts would go stale.
 */
export function debtOfClient(clientId: string, books: MoneyBooks): Money {
  const { activeContracts, payments, contractEvents, programPurchases } = books;
  const debts = knownDebts(activeContracts, payments, contractEvents, programPurchases);
  // `??` and not `||`: a client without debt is remembered as 0, and that 0 must count as known
  // instead of being computed again.
  const debt =
    debts.get(clientId) ??
    computeClientFinance(clientId, activeContracts, payments, contractEvents, programPurchases).debtAmount;
  debts.set(clientId, debt);
  return debt;
}

export function debtPriority(debt: Money): 'high' | 'medium' {
  return debt >= DEBT_HIGH_THRESHOLD ? 'high' : 'medium';
}
