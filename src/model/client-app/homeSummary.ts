/** The figures of a client's home screen. */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { compareText } from '@/core/text/compareText';
import { type ClientFinance, computeClientFinance } from '@/model/money/balance/clientFinance';
import { currentPackage } from '@/model/money/packages/packageLists';
import type { SharedPackage } from '@/model/money/sharing/sharedPackages';
import { clientSessionsLeft, sharedPackagesView, showsOwnBalance } from '@/model/money/sharing/sharedPackages';
import type { WorkoutMessage } from '@/model/records/message';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import type { LinkedBundle } from './clientBundle';

type Books = Pick<
  LinkedBundle,
  'client' | 'contracts' | 'pairPackages' | 'payments' | 'contractEvents' | 'programPurchases'
>;

export interface PackageSummary {
  readonly left: number;
  /** 0 without a package. */
  readonly total: number;
  /** «Общий пакет · до 5 марта»; may be empty. */
  readonly note: string;
}

export function packageSummary({ client, contracts, pairPackages }: Books, today: LocalDate): PackageSummary {
  const { value: left, fromPairPackage } = clientSessionsLeft(client, contracts, pairPackages);
  const own = fromPairPackage ? null : currentPackage(client.id, contracts, today);
  const [shared] = fromPairPackage ? sharedPackagesView(pairPackages) : [];
  const endDate = own?.endDate ?? shared?.endDate;
  return {
    left,
    total: own?.contract.sessionsTotal ?? shared?.sessionsTotal ?? 0,
    note: [shared && sharedPackageLabel(shared.pkg), endDate && `до ${formatDayMonth(endDate)}`]
      .filter(Boolean)
      .join(' · '),
  };
}

export function sharedPackageLabel({ family }: Pick<SharedPackage, 'family'>): string {
  return family ? 'Общий пакет' : 'Общий пакет на двоих';
}

/** Null for a client who only trains on somebody else's package. */
export function ownFinance(books: Books): ClientFinance | null {
  const { client, contracts, pairPackages, payments, contractEvents, programPurchases } = books;
  if (!showsOwnBalance(client.id, contracts, pairPackages)) return null;
  return computeClientFinance(client.id, contracts, payments, contractEvents, programPurchases);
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
