/*
 * Words the warnings the coach reads before a client is deleted or archived. Deletion names what
 * is lost for good: the debt, and what wards and pair partners have through this client. Archiving
 * names what drops out of sight: a debt, a running contract, planned sessions and unanswered
 * requests. Both build a list of optional sentences, drop the empty ones and return null when
 * nothing remains, so a caller can take null as nothing to warn about.
 */
import { sumOf } from '@/core/arithmetic';
import { listOfNames } from '@/core/text/listOfNames';
import { formatSessionCount } from '@/core/text/plural';
import { formatRubleAmount, formatRublesAbs } from '@/model/money/amounts';
import { clientBalanceSummary, debtOfClient, type MoneyBooks } from '@/model/money/balance/balanceSummary';
import type { UncoveredBooks } from '@/model/money/charges/uncoveredSessions';
import { contractsAsPartner, isContractExhausted, isRunningContract } from '@/model/money/contracts/contractIndex';
import { openContractsOfClient } from '@/model/money/packages/packageLists';
import { openPurchasesOfClient } from '@/model/money/shop/packagePurchases';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { BookingKind } from '@/model/records/schedule';
import type { LocalDate } from '@/model/records/values';
import { awaitingRequestsOfClient } from '@/model/schedule/booking/requestLists';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { presentClients } from './presentClients';

type Books = MoneyBooks & UncoveredBooks & Pick<AppState, 'clients'>;

/** What goes with a client who is about to be deleted: his debt, and what others have through him. */
export function clientDeletionWarning({ id, payerClientId }: Client, books: Books, today: LocalDate): string | null {
  // A debt shows here as negative `money`; held sessions that no package covers are counted apart,
  // so both can stand in one sentence.
  const { money, unpaidSessions } = clientBalanceSummary(id, today, books, payerClientId);
  const owed = [
    money < 0 && formatRublesAbs(money),
    unpaidSessions > 0 && `${formatSessionCount(unpaidSessions)} без оплаты`,
  ].filter(Boolean);

  const own = openContractsOfClient(id, books.activeContracts);
  const ofOthers = contractsAsPartner(books.activeContracts, id).filter(isRunningContract);
  // The set also holds the client's own id, and undefined for contracts without a partner. Neither
  // does harm, because it is matched against `others`, which excludes him.
  const inPair = new Set([...own, ...ofOthers].flatMap((contract) => [contract.clientId, contract.pairClientId]));
  // Archived and deleted people are left out, so nobody inactive is named as losing a payer or
  // partner.
  const others = presentClients(books.clients).filter((client) => client.id !== id);
  const wards = others.filter((client) => client.payerClientId === id);
  // One ward is enough to make each of his unexhausted packages shared, even without a partner on
  // it. Packages that others own are not counted: their sessions stay with the owner.
  const shared = own.filter((it) => !isContractExhausted(it) && (it.pairClientId || wards.length > 0));
  const left = sumOf(shared, ({ sessionsLeft }) => sessionsLeft);

  const sentences = [
    owed.length > 0 && `Пропадёт долг: ${owed.join(' и ')}.`,
    leftWithout('плательщика', wards),
    leftWithout(
      'пары',
      others.filter((client) => inPair.has(client.id)),
    ),
    left > 0 && `На ${shared.length === 1 ? 'общем пакете' : 'общих пакетах'} осталось ${formatSessionCount(left)}.`,
  ];
  return sentences.filter(Boolean).join(' ') || null;
}

/**
 * Returns an empty string for nobody, which the callers' `filter(Boolean)` drops. The verb follows
 * the number of names: one takes "останется", more take "останутся".
 */
export function leftWithout(what: string, clients: readonly Client[]): string {
  if (clients.length === 0) return '';
  return `Без ${what} ${clients.length === 1 ? 'останется' : 'останутся'} ${listOfNames(clients.map(({ name }) => name))}.`;
}

const ASKED_FOR: Readonly<Record<BookingKind, string>> = {
  book: 'запись на тренировку',
  reschedule: 'перенос тренировки',
  cancel: 'отмена тренировки',
};

type Requests = Pick<AppState, 'bookingRequests' | 'paymentClaims' | 'packagePurchases'>;

/** What is still running for a client who is about to be archived, and what he waits for: the archive won't remind. */
export function clientArchiveWarning(
  clientId: string,
  state: MoneyBooks & Pick<AppState, 'sessions'> & Requests,
  today: LocalDate,
): string | null {
  // Unlike `money` in the deletion warning, a debt is positive here, hence the opposite comparison
  // below.
  const debt = debtOfClient(clientId, state);
  const sentences = [
    debt > 0 && `Долг ${formatRubleAmount(debt)} останется только в карточке: на главной и в «Финансах» его не будет.`,
    runningText(clientId, state, today),
    openRequestsText(clientId, state),
  ];
  return sentences.filter(Boolean).join(' ') || null;
}

function runningText(
  clientId: string,
  state: Pick<AppState, 'activeContracts' | 'sessions'>,
  today: LocalDate,
): string {
  // A paused contract does not count, nor does one where the client is just the partner.
  const hasContract = state.activeContracts.some(
    (contract) => contract.clientId === clientId && contract.status === 'active',
  );
  // A session planned for today still counts; one left as planned on an earlier day does not.
  const hasPlans = sessionsOfClient(state.sessions, clientId).some(
    ({ status, date }) => status === 'planned' && date >= today,
  );
  if (hasContract && hasPlans) return 'Внимание: у клиента есть активный договор и запланированные тренировки.';
  if (hasContract) return 'Внимание: у клиента есть активный договор.';
  return hasPlans ? 'Внимание: есть запланированные тренировки.' : '';
}

function openRequestsText(clientId: string, state: Requests & Pick<AppState, 'activeContracts'>): string {
  const { bookingRequests, paymentClaims } = state;
  // A set, so two open requests of one kind are named once. Its insertion order fixes the order of
  // the text: bookings, then the payment claim, then the package purchase.
  const asked = new Set([
    ...awaitingRequestsOfClient(bookingRequests, clientId).map(({ kind }) => ASKED_FOR[kind]),
    ...(paymentClaims.some((claim) => claim.clientId === clientId && claim.status === 'pending')
      ? ['подтверждение оплаты']
      : []),
    ...(openPurchasesOfClient(state, clientId).length > 0 ? ['покупка пакета'] : []),
  ]);
  if (asked.size === 0) return '';
  return `Клиент ждёт вашего ответа: ${[...asked].join(', ')}. Из архива его заявки о себе не напомнят.`;
}
