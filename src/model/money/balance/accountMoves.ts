/*
 * Builds a client's account as signed lines: programs and their refunds, credited payments,
 * packages, manual corrections and session charges. A package carries its whole cost on its own
 * line, so a session charge has money only for the units beyond the package; counting both would
 * charge the client twice. Within a package the charges are walked in the order of the sessions
 * with a running count of units, and only afterwards is everything sorted with the newest first.
 * `filterLedgerMoves` narrows the finished lines, whose money then no longer need add up to the
 * balance.
 */
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { defined } from '@/core/fields';
import { compareText } from '@/core/text/compareText';
import { roundMoney } from '@/model/money/amounts';
import { chargeSign } from '@/model/money/contracts/chargeSign';
import { absenceTitle, isManualCorrection } from '@/model/money/contracts/contractEvents';
import { contractStartDate, contractsOfClient } from '@/model/money/contracts/contractIndex';
import { eventsOfContract, roomForSessions, sessionChargesOfContract } from '@/model/money/contracts/deductedUnits';
import { contractIncludesClient } from '@/model/money/sharing/usableContracts';
import { firstNameOf } from '@/model/profile/personName';
import type { AppState } from '@/model/records/appState';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Payment, PaymentKind, ProgramPurchase } from '@/model/records/payment';
import type { ServiceSessionType } from '@/model/records/service';
import type { LocalDate, Money } from '@/model/records/values';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { byId } from '@/model/slices/sliceIndex';
import type { MoneyBooks } from './balanceSummary';
import { chargedContractsOfClient, packageCost } from './contractCost';
import { roundedSessionPrice } from './contractFinance';
import { creditedPayments } from './creditedPayments';

export interface PackageMarker {
  /** The package's place among the client's: 0, 1, 2… */
  readonly tone: number;
  readonly name: string;
  /** On a charge inside the package: the units used up to and including it, of `total`, its size after corrections. */
  readonly used?: number;
  readonly total?: number;
}

/** One line of a client's account. The money of all lines adds up to his balance. */
export interface AccountMove {
  /**
   * Prefixed by the kind of record, such as `p:` for a payment and `c:` for a package, so that
   * records with equal ids stay apart. It also settles the order within a day.
   */
  readonly id: string;
  /** Empty when nothing tells the day of a charge. */
  readonly date: LocalDate;
  readonly kind: 'package' | 'session' | 'program' | PaymentKind;
  readonly title: string;
  /** Incoming is positive. */
  readonly money?: Money;
  /**
   * Units with a sign: a package adds its sessions, a charge takes them away.
   */
  readonly sessions?: number;
  /**
   * Set on packages and their charges; a correction has only `contractId`.
   */
  readonly pkg?: PackageMarker;
  readonly contractId?: string;
  readonly sessionId?: string;
  /** Charged though nobody trained. */
  readonly absence?: true;
  readonly paymentId?: string;
  readonly sessionType?: ServiceSessionType;
}

interface LedgerFilter {
  /**
   * Both bounds are inclusive, and an empty field does not filter.
   */
  readonly from?: LocalDate | undefined;
  readonly to?: LocalDate | undefined;
  readonly contractId?: string | undefined;
  readonly sessionType?: ServiceSessionType | undefined;
}

type AccountBooks = MoneyBooks & Pick<AppState, 'clients' | 'sessions'>;

const PAYMENT_TITLES: Readonly<Record<PaymentKind, string>> = {
  payment: 'Оплата',
  refund: 'Возврат',
  forgiven: 'Долг прощён',
};

/** The newest first. */
export function clientAccountMoves(clientId: string, books: AccountBooks): readonly AccountMove[] {
  // Serves only to find the session type of a payment's package; the packages that get lines come
  // from `chargedContractsOfClient`.
  const own = byId(contractsOfClient(books.activeContracts, clientId));
  // Within a day the ids ascend, so a correction (`a:`) stands before its package (`c:`) and the
  // payment (`p:`). Charges without a date come last.
  return [
    ...books.programPurchases.filter((purchase) => purchase.clientId === clientId).flatMap(programMoves),
    ...creditedPayments(clientId, books).map((payment) => paymentMove(payment, own)),
    ...chargedContractsOfClient(clientId, books).flatMap((contract, tone) => {
      // The tone is the index among the charged packages, so a change in their order or number
      // moves the tones of the others.
      const pkg = { tone, name: shortVariantName(contract.variantName) };
      const corrections = eventsOfContract(books.contractEvents, contract.id).filter(isManualCorrection);
      return [
        packageMove(contract, pkg, packageCost(contract, books)),
        ...corrections.map((event) => correctionMove(contract, event)),
        ...chargeMoves(contract, pkg, books),
      ];
    }),
  ].sort((a, b) => compareText(b.date, a.date) || compareText(a.id, b.id));
}

export function filterLedgerMoves(moves: readonly AccountMove[], filter: LedgerFilter): readonly AccountMove[] {
  const { from, to, contractId, sessionType } = filter;
  // An empty date fails any `from` by plain comparison, but would pass any `to`, hence the
  // explicit check there. A charge without a date is therefore shown only when no date bound is
  // set.
  return moves.filter(
    (move) =>
      (!from || move.date >= from) &&
      (!to || (move.date !== '' && move.date <= to)) &&
      (!contractId || move.contractId === contractId) &&
      (!sessionType || move.sessionType === sessionType),
  );
}

/** «Персональные» of «Персональные — 10 занятий»; a hyphen inside a word does not cut. */
export function shortVariantName(name: string): string {
  // A name that opens with a bracket, as «[акция] 5», leaves nothing before the cut and is kept
  // whole.
  return name.split(/\s[—–-] |[([]/, 1)[0]?.trim() || name;
}

function programMoves({ id, programName, price, createdAt, refundedAt }: ProgramPurchase): AccountMove[] {
  const title = `Программа «${programName}»`;
  // The purchase stays in the account after a refund: -3000 on its day and +3000 on the day of the
  // refund cancel out.
  const bought: AccountMove = {
    id: `pr:${id}`,
    date: toLocalDateFromIso(createdAt),
    kind: 'program',
    title,
    money: -price,
  };
  if (!refundedAt) return [bought];
  const date = toLocalDateFromIso(refundedAt);
  return [bought, { id: `prr:${id}`, date, kind: 'program', title: `Возврат: ${title}`, money: price }];
}

function paymentMove(payment: Payment, contracts: ReadonlyMap<string, Contract>): AccountMove {
  const { id, kind, amount, contractId } = payment;
  // Forgiven debt is positive like a payment, because it lessens what is owed; only a refund is
  // negative. The day is cut straight from `paidAt`, without the conversion to a local date that
  // `createdAt` goes through elsewhere. A payment without a package has no session type, so a
  // filter by type leaves it out.
  return defined({
    id: `p:${id}`,
    date: payment.paidAt.slice(0, 10),
    kind,
    title: PAYMENT_TITLES[kind],
    money: kind === 'refund' ? -amount : amount,
    paymentId: id,
    contractId: contractId ?? undefined,
    sessionType: contractId ? contracts.get(contractId)?.sessionTypeSnapshot : undefined,
  });
}

function packageMove(contract: Contract, pkg: PackageMarker, cost: Money): AccountMove {
  // A free package has no `money` field at all, rather than a zero: spreading `false` adds
  // nothing.
  return {
    id: `c:${contract.id}`,
    date: contractStartDate(contract),
    kind: 'package',
    title: contract.variantName,
    sessions: contract.sessionsTotal,
    pkg,
    contractId: contract.id,
    sessionType: contract.sessionTypeSnapshot,
    ...(cost > 0 && { money: -cost }),
  };
}

function correctionMove(contract: Contract, event: ContractEvent): AccountMove {
  // Changes units, never money. The sign is turned round, so that a correction which takes a
  // session away shows -1, just as a session does.
  return {
    id: `a:${event.id}`,
    date: toLocalDateFromIso(event.createdAt),
    kind: 'session',
    title: event.reason ?? '',
    sessions: -chargeSign(event),
    contractId: contract.id,
    sessionType: contract.sessionTypeSnapshot,
  };
}

/** In the order in which the sessions took place, so that the last of them are the ones beyond the package. */
function chargeMoves(contract: Contract, pkg: PackageMarker, books: AccountBooks): AccountMove[] {
  const price = roundedSessionPrice(contract);
  // The units the package has room for; what is used after that is charged by the session.
  const total = roomForSessions(contract, books.contractEvents);
  // Half a unit may cost half a kopeck: the running sum is rounded, so that the lines add up to the balance.
  const owedAfter = (units: number) => roundMoney(Math.max(0, units - total) * price);
  // Shared by the steps of the `map` below, which therefore depends on the order from
  // `datedCharges`.
  let used = 0;
  return datedCharges(contract, books).map(({ sessionId, session, date, units }) => {
    // The part of this charge that lies beyond the package, between 0 and all of its units. With
    // room for 3 and 2 used, a session of 2 units gives min(2, 1) = 1; with 4.5 used, a session of
    // 1.5 is beyond it entirely.
    const over = Math.max(0, Math.min(units, used + units - total));
    // Must follow `over`, which needs the count before this charge; everything below reads the
    // count after it.
    used += units;
    const absence = absenceTitle(session?.status);
    // Somebody who trains on the package without being named in it is shown by first name; a
    // partner in the contract is not.
    const ward = session && !contractIncludesClient(contract, session.clientId) ? session.clientId : '';
    const facts = [
      absence ?? 'Тренировка',
      firstNameOf(byId(books.clients).get(ward)?.name),
      over > 0 && 'сверх пакета',
    ];
    // A charge that goes beyond the package even in part loses `used` and `total`. Its money is
    // the difference of two rounded running sums: at 333.33 a session with room for 3, the sum is
    // 500 after 4.5 units and 999.99 after 6, so the second charge of 1.5 is 499.99, not another
    // 500.
    return {
      id: `s:${contract.id}:${sessionId}`,
      date,
      kind: 'session',
      title: facts.filter(Boolean).join(' · '),
      sessions: -units,
      pkg: over > 0 ? pkg : { ...pkg, used, total },
      contractId: contract.id,
      sessionId,
      ...(absence && { absence: true }),
      sessionType: session?.sessionType ?? contract.sessionTypeSnapshot,
      ...(over > 0 && price > 0 && { money: -roundMoney(owedAfter(used) - owedAfter(used - units)) }),
    };
  });
}

function datedCharges(contract: Contract, { sessions, contractEvents }: AccountBooks) {
  // Works from the charges and not from the sessions, so a charge whose session is gone still gets
  // its line. A deduction that was reversed leaves none.
  return Array.from(sessionChargesOfContract(contractEvents, contract.id), ([sessionId, units]) => {
    const session = byId(sessions).get(sessionId);
    // Without a session the day of its last deduction stands in, or an empty string if there is
    // none.
    const date = session?.date ?? lastDeductionDate(eventsOfContract(contractEvents, contract.id), sessionId);
    return { sessionId, session, units, date, time: session?.time ?? '' };
  }).sort(compareByDateTime);
}

function lastDeductionDate(events: readonly ContractEvent[], sessionId: string): LocalDate {
  // The last in the order of the list; the dates are not compared.
  const last = events.findLast((event) => event.sessionId === sessionId && event.type === 'session_deducted');
  return last ? toLocalDateFromIso(last.createdAt) : '';
}
