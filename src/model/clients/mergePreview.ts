/*
 * Prepares everything shown around a merge of two client cards: the cards to choose from, what
 * will pass over, who loses a payer, and why the merge is refused or has failed. The functions
 * read the state and return texts or lists; the merge itself happens elsewhere. Refusals come from
 * two sides, a check beforehand and the server's error afterwards, and both use the same texts, so
 * the coach reads the same reason either way.
 */
import { sumOf } from '@/core/arithmetic';
import { compareNames } from '@/core/text/compareText';
import { countWithPlural, formatSessionCount } from '@/core/text/plural';
import { formatRubleAmount, roundMoney } from '@/model/money/amounts';
import { isRunningContract } from '@/model/money/contracts/contractIndex';
import { familyWards } from '@/model/money/sharing/familyLinks';
import { firstNameOf } from '@/model/profile/personName';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { without } from '@/model/slices/listEdits';
import { clientMergeBlock } from './clientMerge';
import { leftWithout } from './removalWarnings';

// What the coach is shown and told before two cards become one.

export const MERGE_BOTH_ACCOUNTS_TEXT =
  'Объединить нельзя: в приложение входят по обеим карточкам. Попросите клиента зайти в лишний аккаунт и нажать в настройках «Удалить аккаунт», потом повторите. Карточка и её история останутся у вас.';
export const MERGE_PAIR_PACKAGE_TEXT =
  'Объединить нельзя: у этих карточек общий пакет «на двоих». Сначала замените участника пакета.';
export const MERGE_FAILED_TEXT =
  'Не удалось объединить — проверьте связь и попробуйте ещё раз. Карточки остались как были.';

/** The ids of the cards by which somebody signs in; null while that is not known. */
type AccountIds = ReadonlySet<string> | null;

interface MergeCandidate {
  readonly client: Client;
  /** Has the first name of the kept card. */
  readonly alike: boolean;
}

/**
 * Lower-cased so that two cards whose first names differ in case alone still count as alike.
 */
function firstNameKey(client: Pick<Client, 'name'>): string {
  return firstNameOf(client.name).toLowerCase();
}

/** Alike cards first, then by name; archived ones are offered too. */
export function mergeCandidates(clients: readonly Client[], kept: Client, search: string): MergeCandidate[] {
  // An empty search matches every name, so the whole list is offered until something is typed.
  const query = search.trim().toLowerCase();
  // `filter` and `map` build new arrays, so the in-place sort leaves the caller's `clients` in
  // their order.
  return clients
    .filter(({ id, status, name }) => id !== kept.id && status !== 'deleted' && name.toLowerCase().includes(query))
    .map((client) => ({ client, alike: firstNameKey(client) === firstNameKey(kept) }))
    .sort((a, b) => Number(b.alike) - Number(a.alike) || compareNames(a.client.name, b.client.name));
}

/** What passes to the kept card, a line for each kind. */
export function mergeSummaryLines(
  state: Pick<AppState, 'sessions' | 'activeContracts' | 'payments'>,
  keepId: string,
  merged: Client,
  accountIds: AccountIds,
): string[] {
  const sessions = sessionsOfClient(state.sessions, merged.id);
  const done = sessions.filter(({ status }) => status === 'done').length;
  const planned = sessions.filter(({ status }) => status === 'planned').length;
  // Completed contracts stay in the number of packages, though the sessions left below are summed
  // over running ones.
  const contracts = state.activeContracts.filter(
    ({ clientId, status }) => clientId === merged.id && status !== 'cancelled',
  );
  // Clamped per contract, so an overdrawn package does not eat into another: 5 and -2 left give 5,
  // not 3.
  const left = sumOf(contracts.filter(isRunningContract), ({ sessionsLeft }) => Math.max(0, sessionsLeft));
  const payments = state.payments.filter(({ clientId }) => clientId === merged.id);
  const paid = roundMoney(sumOf(payments, ({ amount }) => amount));
  // The sign-in line is dropped while the account ids are unknown, rather than claiming that
  // nobody signs in.
  return [
    `тренировки: ${countWithPlural(done, 'проведённая', 'проведённые', 'проведённых')}, ${countWithPlural(planned, 'запланированная', 'запланированные', 'запланированных')}`,
    `пакеты: ${contracts.length}${left > 0 ? `, осталось ${formatSessionCount(left)}` : ''}`,
    `платежи: ${payments.length}${payments.length > 0 ? ` на ${formatRubleAmount(paid)}` : ''}`,
    'заметки, замеры, анализы, цели',
    ...(accountIds ? [`вход в приложение: ${signInText(accountIds, keepId, merged)}`] : []),
  ];
}

/** Whoever is paid for pays for nobody: of the links that the two cards have, one kind goes. */
export function mergeLossText(clients: readonly Client[], kept: Client, merged: Client): string | null {
  // A link between the two cards themselves does not count, since it disappears once they are one.
  // `wardsOf` leaves out the other card for the same reason.
  const isPaidFor = (card: Client, other: Client) => card.payerClientId && card.payerClientId !== other.id;
  const wardsOf = (card: Client, other: Client) => without(familyWards(clients, card.id), ({ id }) => id === other.id);
  // If somebody else pays for the kept card, the merged card's wards lose their payer. Say A pays
  // for the kept card and the merged one pays for B: B is named.
  const ofMerged = isPaidFor(kept, merged) ? wardsOf(merged, kept) : [];
  // The other way round, a kept card with wards of its own goes on paying for them and cannot take
  // over the merged card's payer, so the kept client is the one named.
  const losers = isPaidFor(merged, kept) && wardsOf(kept, merged).length > 0 ? [kept] : ofMerged;
  if (losers.length === 0) return null;
  return `${leftWithout('плательщика', losers)} Платить за других может только тот, кто платит за себя сам.`;
}

function signInText(accountIds: ReadonlySet<string>, keepId: string, merged: Client): string {
  // The merged card is looked at first: without an account on it there is nothing to pass over,
  // whatever the kept card has.
  if (!accountIds.has(merged.id)) return 'по второй карточке не входят';
  return accountIds.has(keepId) ? 'по обеим карточкам' : `по «${merged.name}» — перейдёт`;
}

export function mergeRefusalText(
  state: Pick<AppState, 'clients' | 'activeContracts'>,
  keepId: string,
  mergeId: string,
  accountIds: AccountIds,
): string | null {
  // The other two blocks, `same` and `missing`, get no text here, so null does not by itself mean
  // that the merge can go ahead.
  if (clientMergeBlock(state, keepId, mergeId) === 'pair-contract') return MERGE_PAIR_PACKAGE_TEXT;
  // With unknown accounts this gives null too; the server's refusal is then worded by
  // `mergeFailureText`.
  return accountIds?.has(keepId) && accountIds.has(mergeId) ? MERGE_BOTH_ACCOUNTS_TEXT : null;
}

/** The server names its two refusals in the message of the error. */
export function mergeFailureText(error: unknown): string {
  // Anything thrown that is not an `Error` ends up with the general failure text.
  const message = error instanceof Error ? error.message : '';
  if (message.includes('both_accounts')) return MERGE_BOTH_ACCOUNTS_TEXT;
  return message.includes('pair_contract') ? MERGE_PAIR_PACKAGE_TEXT : MERGE_FAILED_TEXT;
}
