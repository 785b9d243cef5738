/** Payments, purchases and visits of an export. They name each other by the number of the package. */
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import { contractStartDate } from '@/model/money/contracts/contractIndex';
import { eventsOfSession, sessionDeductedUnits } from '@/model/money/contracts/deductedUnits';
import { packageEndDate } from '@/model/money/packages/packageLists';
import { PAYMENT_METHOD_LABELS } from '@/model/money/payments/paymentMethodLabels';
import { shownPackageOf } from '@/model/money/payments/shownPackage';
import { clientSessionsLeft } from '@/model/money/sharing/sharedPackages';
import type { Contract, ContractStatus } from '@/model/records/contract';
import type { Payment, ProgramPurchase } from '@/model/records/payment';
import type { Session } from '@/model/records/session';
import type { LocalDate, Money } from '@/model/records/values';
import { withoutCopiedHours } from '@/model/sessions/heldSessions';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { isClientWorkoutBegun } from '@/model/workouts/client/clientWorkoutStatus';
import { type ExportBundle, type ExportPeriod, inPeriod } from './exportSource';

export interface ExportPayment {
  readonly date: LocalDate;
  /** Negative for a refund. */
  readonly amount: Money;
  readonly kind: 'payment' | 'refund' | 'forgiven';
  readonly method: string;
  /**
   * Null when no package belongs to the payment, or when it isn't among the bundle's contracts.
   */
  readonly packageNo: number | null;
}

export interface ExportPack {
  /**
   * Counted from 1 over all contracts by creation, so a period's list can start at 3 or have gaps.
   */
  readonly no: number;
  readonly name: string;
  readonly total: number;
  readonly left: number;
  readonly price: Money;
  readonly boughtOn: LocalDate;
  /**
   * Null while the package is paused, or when it has no expiry date.
   */
  readonly validTo: LocalDate | null;
  readonly status: string;
  /**
   * True for a paused package as well.
   */
  readonly active: boolean;
}

/** What the client's home screen says today, whatever the period. */
export interface ExportSessionsLeft {
  /** Null: his packages are of several kinds. */
  readonly value: number | null;
  /** The packages that it was counted on; null is somebody else's. */
  readonly packageNos: readonly (number | null)[];
  /** Of a single package. */
  readonly validTo: LocalDate | null;
}

export interface ExportProgram {
  readonly name: string;
  readonly price: Money;
  readonly boughtOn: LocalDate;
  readonly refundedOn: LocalDate | null;
}

export interface ExportVisit {
  readonly date: LocalDate;
  /** Empty for an own workout, and for one from a paper notebook. */
  readonly time: string;
  /** `cancelled` is in time, and `called_off` one of which it isn't known whether it was charged. */
  readonly status: 'done' | 'own' | 'cancelled' | 'called_off' | 'late' | 'no_show';
  readonly title: string;
  /**
   * The package that was charged, not merely the one the session was booked on.
   */
  readonly packageNo: number | null;
}

const PACKAGE_STATUS_LABELS: Readonly<Record<ContractStatus, string>> = {
  pending: 'Ждёт начала',
  active: 'Действует',
  paused: 'На паузе',
  completed: 'Закончился',
  cancelled: 'Отменён',
};

type NumberOf = (contractId: string | null | undefined) => number | null;

/**
 * The contracts are sorted first because numberOf and packRow both take a package's number from
 * its place in that list. Payments and visits leave here in ascending order, and buildExportData
 * relies on it when it takes their first rows as the earliest.
 */
export function exportBooks(bundle: ExportBundle, period: ExportPeriod) {
  // All packages are numbered, so that a number means the same in every period.
  const contracts = bundle.contracts.toSorted((a, b) => compareText(a.createdAt, b.createdAt));
  // An unknown id gives -1 + 1 = 0, which turns into null; the first contract gives 1.
  const numberOf: NumberOf = (contractId) => contracts.findIndex(({ id }) => id === contractId) + 1 || null;
  return {
    payments: bundle.payments
      .filter(({ status, paidAt }) => status !== 'pending' && inPeriod(toLocalDateFromIso(paidAt), period))
      .map((payment) => paymentRow(payment, numberOf(shownPackageOf(payment, bundle))))
      .sort((a, b) => compareText(a.date, b.date)),
    sessionsLeft: sessionsLeftOf(bundle, numberOf),
    packs: contracts.flatMap((contract, at) => packRow(contract, at + 1, period)),
    programs: bundle.programPurchases
      .map(programRow)
      .filter(({ boughtOn }) => inPeriod(boughtOn, period))
      .sort((a, b) => compareText(a.boughtOn, b.boughtOn)),
    visits: visitRows(bundle, period, numberOf),
  };
}

function paymentRow(
  { paidAt, amount, status, kind: stored, method }: Payment,
  packageNo: number | null,
): ExportPayment {
  // A refund shows either in the status or in the stored kind, and a forgiven payment stays
  // forgiven whatever its status. A payment of 5000 with the status refunded comes out as -5000 of
  // the kind refund.
  const isRefund = stored !== 'forgiven' && (status === 'refunded' || stored === 'refund');
  return {
    date: toLocalDateFromIso(paidAt),
    amount: isRefund ? -amount : amount,
    kind: isRefund ? 'refund' : (stored ?? 'payment'),
    method: PAYMENT_METHOD_LABELS[method],
    packageNo,
  };
}

/**
 * No period is passed in, since the figure is the present one. Packages that come without an id
 * have no number, which gives the null in packageNos.
 */
function sessionsLeftOf({ client, contracts, pairPackages }: ExportBundle, numberOf: NumberOf): ExportSessionsLeft {
  const { value, packages } = clientSessionsLeft(client, contracts, pairPackages);
  // The second name exists to tell whether there is more than one package; with two, no single end
  // date would be true.
  const [only, another] = packages;
  return {
    value,
    packageNos: packages.map((it) => ('id' in it ? numberOf(it.id) : null)),
    validTo: only && !another && only.status !== 'paused' ? packageEndDate(only) : null,
  };
}

function packRow(contract: Contract, no: number, { from, to }: ExportPeriod): ExportPack | [] {
  const boughtOn = contractStartDate(contract);
  // A package neither completed nor cancelled is taken to last until the end of the period, so the
  // test below can't drop it as finished.
  const end = toLocalDateFromIso(contract.completedAt ?? contract.cancelledAt ?? to);
  // Keeps packages whose life overlaps the period. One bought on 2026-01-10 and completed on
  // 2026-02-05 is left out of an export from 2026-03-01, but stays when the period has no
  // beginning.
  if (boughtOn > to || (from !== null && end < from)) return [];
  // Sessions left and status are those stored on the contract now, not those at the end of the
  // period.
  return {
    no,
    name: contract.variantName,
    total: contract.sessionsTotal,
    left: contract.sessionsLeft,
    price: contract.priceSnapshot,
    boughtOn,
    validTo: contract.status === 'paused' ? null : contract.expiryDate,
    status: PACKAGE_STATUS_LABELS[contract.status],
    active: contract.status === 'active' || contract.status === 'paused',
  };
}

function programRow({ programName, price, createdAt, refundedAt }: ProgramPurchase): ExportProgram {
  // The refund date isn't held against the period: a program is listed by its purchase date and
  // may show a refund made later.
  const refundedOn = refundedAt === null ? null : toLocalDateFromIso(refundedAt);
  return { name: programName, price, boughtOn: toLocalDateFromIso(createdAt), refundedOn };
}

function visitRows(bundle: ExportBundle, period: ExportPeriod, numberOf: NumberOf): ExportVisit[] {
  const events = bundle.contractEvents;
  // Nobody is shown the charges of a package that another pays for.
  const mayBeChargedElsewhere = (contractId: string | null | undefined) =>
    bundle.pairPackages.length > 0 || (Boolean(contractId) && numberOf(contractId) === null);
  // The order of the checks matters. Held and missed sessions keep their own status even when
  // charged, and the rest are told apart by the charge: with one it is late, without one it is
  // cancelled or called off.
  function visitOf({ id, date, time, status, planName, contractId, fromNotebook }: Session): ExportVisit | [] {
    if (status === 'planned') return [];
    // A session can have several deductions in its history, and the last one names the package.
    const charge = eventsOfSession(events, id).findLast(({ type }) => type === 'session_deducted');
    // A deduction event alone isn't enough: the units counted for the session must be above zero,
    // or no package is named.
    const packageNo = sessionDeductedUnits(events, id) > 0 ? numberOf(charge?.contractId) : null;
    const visit = { date, time: fromNotebook ? '' : time, title: planName?.trim() ?? '', packageNo };
    if (isHeldStatus(status)) return { ...visit, status: 'done' };
    if (status === 'no_show') return { ...visit, status };
    if (packageNo !== null) return { ...visit, status: 'late' };
    // Without a visible charge, "cancelled" is claimed just when none could be hidden. A session
    // on a contract that isn't in the bundle, or a client with pair packages, gives "called_off".
    return { ...visit, status: mayBeChargedElsewhere(contractId) ? 'called_off' : 'cancelled' };
  }
  // The bundle's sessions are narrowed to this client, and those from a past coach are left out.
  const ofPeriod = bundle.sessions.filter(
    ({ clientId, fromPastCoach, date }) => clientId === bundle.clientId && !fromPastCoach && inPeriod(date, period),
  );
  const withCoach = withoutCopiedHours(ofPeriod).flatMap(visitOf);
  const own = bundle.clientWorkouts
    .filter((workout) => isClientWorkoutBegun(workout) && inPeriod(workout.date, period))
    .map(({ date }): ExportVisit => ({ date, time: '', status: 'own', title: 'Своя тренировка', packageNo: null }));
  // "24:00" sorts after any real time, so visits without a time come last on their day: after
  // 23:30, but before the next date.
  const moment = ({ date, time }: ExportVisit) => date + (time || '24:00');
  return [...withCoach, ...own].sort((a, b) => compareText(moment(a), moment(b)));
}
