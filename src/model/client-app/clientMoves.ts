/** Everything that moved a client's sessions or money, in the words that he reads. */
import { sumOf } from '@/core/arithmetic';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { localDateTime } from '@/core/dates/timeOfDay';
import { compareText } from '@/core/text/compareText';
import { formatSessionCount } from '@/core/text/plural';
import { formatRubleAmount } from '@/model/money/amounts';
import { chargeSign } from '@/model/money/contracts/chargeSign';
import { absenceTitle, isManualCorrection, LATE_CANCELLATION_REASON } from '@/model/money/contracts/contractEvents';
import { eventsOfContract } from '@/model/money/contracts/deductedUnits';
import { withLeaveDaysOnce } from '@/model/money/contracts/leaveDays';
import { extensionDays } from '@/model/money/packages/expiredPackages';
import { PAYMENT_METHOD_LABELS } from '@/model/money/payments/paymentMethodLabels';
import { shownPackageOf } from '@/model/money/payments/shownPackage';
import { contractEventUnits } from '@/model/money/sessionUnits';
import { firstNameOf } from '@/model/profile/personName';
import type { Contract, ContractEvent, ContractEventType } from '@/model/records/contract';
import type { Payment, ProgramPurchase } from '@/model/records/payment';
import type { ServiceSessionType } from '@/model/records/service';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import type { ClientBundle } from './clientBundle';

/**
 * The parts of the bundle that a move is built from. The helpers below take the same object, so a
 * lookup that needs another slice has to add it here first.
 */
type Books = Pick<
  ClientBundle,
  | 'contractEvents'
  | 'payments'
  | 'contracts'
  | 'sessions'
  | 'programPurchases'
  | 'pairPackages'
  | 'wards'
  | 'wardSessions'
>;

/**
 * Name and date stay undefined when the id is found neither among his contracts nor among the
 * shared packages.
 */
export interface MovePackage {
  readonly id: string;
  readonly name: string | undefined;
  /** When it began. */
  readonly date: LocalDate | undefined;
  /**
   * The type of the session behind the move, else the one noted on his own contract. A package
   * that is only shared with him gives none by itself.
   */
  readonly sessionType: ServiceSessionType | undefined;
}

export interface ClientMove {
  /**
   * The id of the event, payment or purchase. A program's refund adds `:refund` to it, since one
   * purchase can give two moves.
   */
  readonly id: string;
  /** An instant, or a plain date; compared as text. */
  readonly moment: string;
  /**
   * Derived from `moment` in `move`, so the two cannot disagree.
   */
  readonly day: LocalDate;
  readonly title: string;
  /** The change, with its sign. */
  readonly value: string | null;
  readonly tone: 'neutral' | 'good' | 'bad';
  readonly pkg: MovePackage | null;
}

/** An empty text is no condition. */
interface MoveFilter {
  /**
   * Needs no guard in the filter, as every text is at or after an empty one. An empty `to` would
   * shut out every day and is therefore tested first.
   */
  readonly from: string;
  readonly to: string;
  readonly contractId: string;
  /** `unknown` keeps the moves of packages that have no type. */
  readonly sessionType: string;
}

/**
 * Used when `eventTitle` finds nothing more exact. The record covers every event type, so a new
 * type does not compile until it has a label.
 */
const CONTRACT_EVENT_LABELS: Readonly<Record<ContractEventType, string>> = {
  contract_created: 'Пакет оформлен',
  contract_activated: 'Пакет оформлен',
  contract_paused: 'Пакет на паузе',
  contract_resumed: 'Пакет возобновлён',
  contract_completed: 'Пакет закончился',
  contract_reactivated: 'Пакет снова действует',
  contract_cancelled: 'Пакет отменён',
  contract_expiry_extended: 'Срок продлён',
  contract_pair_member_changed: 'Состав пары изменён',
  session_deducted: 'Тренировка проведена',
  session_deduction_reversed: 'Занятие возвращено',
  manual_adjustment: 'Изменение остатка',
};

/** The latest first. */
export function buildClientMoves(books: Books): ClientMove[] {
  // Each package once: with an id left in twice, all the events of that package would be listed
  // twice.
  const packageIds = [...new Set(books.contractEvents.map(({ contractId }) => contractId))];
  // Pending payments are left out. Moves of the same moment are ordered by id, so the list does
  // not depend on the order of the slices. A plain date is the beginning of that day's instants
  // and so sorts below them.
  return [
    ...packageIds
      .flatMap((id) => withLeaveDaysOnce(eventsOfContract(books.contractEvents, id)))
      .filter((event) => !isToldByActivation(event, books.contractEvents))
      .map((event) => eventMove(event, books)),
    ...books.payments.filter(({ status }) => status !== 'pending').map((payment) => paymentMove(payment, books)),
    ...books.programPurchases.flatMap(programMoves),
  ].sort((a, b) => compareText(b.moment, a.moment) || compareText(a.id, b.id));
}

/**
 * All conditions must hold. A move without a package, such as a program purchase, drops out as
 * soon as a package or a session type is chosen, `unknown` included.
 */
export function filterAccountMoves(moves: readonly ClientMove[], filter: MoveFilter): ClientMove[] {
  const { from, to, contractId, sessionType } = filter;
  return moves.filter(
    ({ day, pkg }) =>
      day >= from &&
      (!to || day <= to) &&
      (!contractId || pkg?.id === contractId) &&
      (!sessionType || (pkg !== null && (pkg.sessionType ?? 'unknown') === sessionType)),
  );
}

function eventMove(event: ContractEvent, books: Books): ClientMove {
  // Events without a session get an empty id, which also keeps them from being taken for a family
  // member's.
  const { sessionId = '' } = event;
  const own = byId(books.sessions).get(sessionId);
  const session = own ?? byId(books.wardSessions).get(sessionId);
  const contract = byId(books.contracts).get(event.contractId);
  // The session is not his own, yet it was charged to his own contract. On a pair package it may
  // be the partner's, so nobody is named there.
  const isOfFamily = sessionId !== '' && !own && contract && !contract.pairClientId;
  const title = [eventTitle(event, session), isOfFamily && wardName(session, books)].filter(Boolean).join(' · ');
  // A charge is dated by its session, however late the coach marked it.
  const start = session && chargeSign(event) !== 0 ? localDateTime(session.date, session.time || '00:00') : null;
  // `toISOString` throws on an invalid date, so a session whose date or time cannot be read falls
  // back to the time of the event.
  const moment = start && !Number.isNaN(start.getTime()) ? start.toISOString() : event.createdAt;
  const value = clientMoveValue(event, contract, books.contractEvents);
  return move(event.id, moment, title, value, 'neutral', packageOf(event.contractId, books, session));
}

/**
 * The order matters: an expiry is also a `contract_completed` and would otherwise get the plain
 * label, and a manual correction shows the coach's reason as it stands.
 */
function eventTitle(event: ContractEvent, session: Session | undefined): string {
  if (isExpiry(event)) return 'Срок пакета истёк';
  if (isManualCorrection(event)) return event.reason;
  // Without the session at hand, the reason of the event still tells a late cancellation from a
  // session that took place.
  const status = session?.status ?? (event.reason === LATE_CANCELLATION_REASON ? 'cancelled' : 'done');
  return (event.type === 'session_deducted' && absenceTitle(status)) || CONTRACT_EVENT_LABELS[event.type];
}

/** He pays for them, but is told whose session it was only where he may follow the training. */
function wardName(session: Session | undefined, { wards }: Books): string {
  return firstNameOf(byId(wards).get(session?.clientId ?? '')?.name) || 'семья';
}

/**
 * Charges, adjustments and extensions are read from the event itself and work without the
 * contract. The cases after them need its numbers and give null when it is not among his own.
 */
function clientMoveValue(
  event: ContractEvent,
  contract: Contract | undefined,
  events: readonly ContractEvent[],
): string | null {
  const { type, delta = 0 } = event;
  // Shown from the client's side, so the sign is turned: a charge sign of 1 with one unit reads as
  // minus one session, and its reversal as plus one.
  if (chargeSign(event) !== 0) return signedSessions(-chargeSign(event) * contractEventUnits(event));
  if (type === 'manual_adjustment') return delta === 0 ? null : signedSessions(delta);
  if (type === 'contract_expiry_extended') return delta > 0 ? `+${extensionDays(event)} дн.` : null;
  if (!contract) return null;
  if (type === 'contract_created' || type === 'contract_activated')
    return formatSessionCount(boughtSessions(contract, events));
  if (contract.sessionsLeft <= 0) return null;
  // What had burned comes back when the coach opens the package again.
  if (type === 'contract_reactivated') return signedSessions(contract.sessionsLeft);
  // Only an expiry burns sessions: with 3 left it shows −3, while a package that was completed
  // otherwise shows no number.
  return isExpiry(event) ? signedSessions(-contract.sessionsLeft) : null;
}

/** The package's size holds its gifts, which have rows of their own. */
function boughtSessions({ id, sessionsTotal }: Contract, events: readonly ContractEvent[]): number {
  const gifts = eventsOfContract(events, id).filter(({ type }) => type === 'manual_adjustment');
  // A total of 12 with a gift of 2 gives 10 bought. A negative adjustment is added back in the
  // same way: 8 with −2 is 10 too.
  return sessionsTotal - sumOf(gifts, ({ delta = 0 }) => delta);
}

function paymentMove(payment: Payment, books: Books): ClientMove {
  const { id, kind, status, method, amount, paidAt } = payment;
  const contractId = shownPackageOf(payment, books);
  const sum = formatRubleAmount(amount);
  const pkg = contractId ? packageOf(contractId, books) : null;
  if (kind === 'forgiven') return move(id, paidAt, 'Долг прощён', sum, 'neutral', pkg);
  // Tested before the ordinary payment, because a payment whose status has become `refunded` would
  // otherwise still read as money received.
  if (kind === 'refund' || status === 'refunded') return move(id, paidAt, 'Возврат', `−${sum}`, 'bad', pkg);
  return move(id, paidAt, `Оплата, ${PAYMENT_METHOD_LABELS[method].toLowerCase()}`, `+${sum}`, 'good', pkg);
}

/**
 * A purchase lowers what he has and its refund raises it, the reverse of the signs for a payment
 * and its return.
 */
function programMoves({ id, programName, price, createdAt, refundedAt }: ProgramPurchase): ClientMove[] {
  const sum = formatRubleAmount(price);
  const bought = move(id, createdAt, `Программа «${programName}»`, `−${sum}`, 'neutral', null);
  if (!refundedAt) return [bought];
  return [bought, move(`${id}:refund`, refundedAt, `Возврат за программу «${programName}»`, `+${sum}`, 'good', null)];
}

function packageOf(id: string, { contracts, pairPackages }: Books, session?: Session): MovePackage {
  const own = byId(contracts).get(id);
  const shared = pairPackages.find(({ contractId }) => contractId === id);
  // Activation comes before creation, as a package may begin later than it was sold.
  const since = own?.activatedAt ?? own?.createdAt ?? shared?.activatedAt;
  return {
    id,
    name: own?.variantName ?? shared?.variantName,
    date: since ? toLocalDateFromIso(since) : undefined,
    sessionType: session?.sessionType ?? own?.sessionTypeSnapshot,
  };
}

function move(
  id: string,
  moment: string,
  title: string,
  value: ClientMove['value'],
  tone: ClientMove['tone'],
  pkg: ClientMove['pkg'],
): ClientMove {
  return { id, moment, day: toLocalDateFromIso(moment), title, value, tone, pkg };
}

/** An old log may hold both the creation of a package and its activation: the client reads of it once. */
function isToldByActivation({ type, contractId }: ContractEvent, events: readonly ContractEvent[]): boolean {
  // A creation without an activation stays, or the purchase would not be told at all.
  return (
    type === 'contract_created' &&
    eventsOfContract(events, contractId).some((event) => event.type === 'contract_activated')
  );
}

function isExpiry({ type, completionReason }: ContractEvent): boolean {
  return type === 'contract_completed' && completionReason === 'expired';
}

/**
 * The sign is written separately from the absolute number, so that it is never doubled. Zero would
 * get a plus.
 */
function signedSessions(units: number): string {
  return `${units < 0 ? '−' : '+'}${formatSessionCount(Math.abs(units))}`;
}
