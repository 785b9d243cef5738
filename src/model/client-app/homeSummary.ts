/** The figures of a client's home screen. */
import { sumOf } from '@/core/arithmetic';
import { formatPastDate } from '@/core/dates/dateTexts';
import { compareText } from '@/core/text/compareText';
import { countWithPlural } from '@/core/text/plural';
import { type ClientFinance, computeClientFinance } from '@/model/money/balance/clientFinance';
import { contractOverage } from '@/model/money/balance/contractFinance';
import { findContract, isClosedContract } from '@/model/money/contracts/contractIndex';
import { hasNetDeduction } from '@/model/money/contracts/deductedUnits';
import { packageEndDate } from '@/model/money/packages/packageLists';
import { termOverText } from '@/model/money/packages/packageTexts';
import type { SharedPackage } from '@/model/money/sharing/sharedPackages';
import { clientSessionsLeft, showsOwnBalance } from '@/model/money/sharing/sharedPackages';
import type { Contract } from '@/model/records/contract';
import type { WorkoutMessage } from '@/model/records/message';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import type { LinkedBundle } from './clientBundle';

type Books = Pick<
  LinkedBundle,
  'client' | 'contracts' | 'pairPackages' | 'payments' | 'contractEvents' | 'programPurchases'
>;

interface PackageSummary {
  readonly hasPackage: boolean;
  /** Null: his packages are of several kinds, which do not add up. */
  readonly left: number | null;
  /** Of the packages that `left` was counted on; 0 without a package, or when it is null. */
  readonly total: number;
  /** «Общий пакет · до 5 марта»; may be empty. */
  readonly note: string;
}

export const REFUNDED_PACKAGE = 'Оплата возвращена';

export function packageSummary({ client, contracts, pairPackages }: Books, today: LocalDate): PackageSummary {
  const { value: left, packages } = clientSessionsLeft(client, contracts, pairPackages);
  const hasPackage = packages.length > 0;
  if (left === null) return { hasPackage, left, total: 0, note: 'Остатки — в «Балансе»' };
  const [first, another] = packages;
  const term = another
    ? countWithPlural(packages.length, 'пакет', 'пакета', 'пакетов')
    : first && packageTerm(first, today);
  return {
    hasPackage,
    left,
    total: sumOf(packages, ({ sessionsTotal }) => sessionsTotal),
    note: [first && 'contractId' in first && sharedPackageLabel(first), term].filter(Boolean).join(' · '),
  };
}

function packageTerm(contract: Contract | SharedPackage, today: LocalDate): string | null {
  if (contract.status === 'paused') return 'На паузе';
  const endDate = packageEndDate(contract);
  if (!endDate) return null;
  return endDate < today ? termOverText(endDate, contract.sessionsLeft, today) : `до ${formatPastDate(endDate, today)}`;
}

export function sharedPackageLabel({ family }: Pick<SharedPackage, 'family'>): string {
  return family ? 'Общий пакет' : 'Общий пакет на двоих';
}

/** Null for a client who only trains on somebody else's package. */
export function ownFinance(books: Books): ClientFinance | null {
  const { client, contracts, pairPackages, payments, contractEvents, programPurchases } = books;
  const finance = computeClientFinance(client.id, contracts, payments, contractEvents, programPurchases);
  return showsOwnBalance(client.id, contracts, pairPackages.length > 0, finance.balance) ? finance : null;
}

/**
 * Whether something that he has held still waits for its price: no package has paid for it, or it went beyond a free one.
 * His device knows only one half of a pair's hours. The other may have been charged, so theirs count as paid.
 */
export function hasSessionsWithoutPrice({
  contracts,
  pairPackages,
  contractEvents,
  sessions,
}: Pick<LinkedBundle, 'contracts' | 'pairPackages' | 'contractEvents' | 'sessions'>): boolean {
  const isOfPair =
    contracts.some((it) => it.pairClientId && !isClosedContract(it)) || pairPackages.some(({ family }) => !family);
  const isBeyondFree = (contract: Contract) => {
    const { units, money } = contractOverage(contract, contractEvents);
    return units > 0 && money === null;
  };
  const awaitsPackage = ({ contractId }: Session) => {
    const named = findContract(contracts, contractId);
    return named ? isClosedContract(named) && !named.pairClientId : contractId === undefined && !isOfPair;
  };
  const isUnpaid = (session: Session) =>
    (session.status === 'done' || (session.status === 'no_show' && session.absenceCharged === true)) &&
    !(session.fromNotebook || session.fromPastCoach) &&
    awaitsPackage(session) &&
    !hasNetDeduction(contractEvents, session.id);
  return sessions.some(isUnpaid) || contracts.some(isBeyondFree);
}

/** The coach's latest unread message of each session, the newest first. */
export function unreadReplies(
  messages: readonly WorkoutMessage[],
  sessions: readonly Session[],
): { readonly session: Session; readonly message: WorkoutMessage }[] {
  const newestFirst = messages
    .filter(({ author, readAt }) => author === 'coach' && !readAt)
    .sort((a, b) => compareText(b.createdAt, a.createdAt));
  return newestFirst.flatMap((message) => {
    const session = byId(sessions).get(message.sessionId);
    const isLatest = newestFirst.find(({ sessionId }) => sessionId === message.sessionId) === message;
    return session && isLatest ? [{ session, message }] : [];
  });
}
