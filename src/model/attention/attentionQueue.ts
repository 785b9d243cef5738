/** What needs the coach now: one item for each client, the most urgent first. */
import { toLocalDateString } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import { isSnoozed } from '@/model/clients/snoozes';
import { contractsOfClient, isRunningContract } from '@/model/money/contracts/contractIndex';
import type { Client } from '@/model/records/client';
import type { Instant } from '@/model/records/values';
import { memoized } from '@/model/slices/memoized';
import { groupBy, NONE } from '@/model/slices/sliceIndex';
import { clientInactive, clientNoShow, lowAttendance, sessionToday } from './attendanceSignals';
import { type AttentionKind, isAttentionKind } from './attentionKinds';
import {
  analysisDue,
  analysisUploaded,
  clientJoined,
  clientLeft,
  healthUpdated,
  measurementAdded,
} from './cardSignals';
import { clientDebt, packageExpired, packageExpiring, packageExpiryDate, sessionWithoutPackage } from './moneySignals';
import { bookingRequest, packagePurchase, paymentClaim, programPurchase, workoutQuestion } from './requestSignals';
import type { AttentionBooks, AttentionPriority, AttentionSignal, Detector } from './signal';

const ATTENTION_VISIBLE_LIMIT = 12;

const ATTENTION_PRIORITY_ORDER: Readonly<Record<AttentionPriority, number>> = {
  critical: 0,
  high: 1,
  medium: 2,
  low: 3,
};

const MONEY_SIGNAL_KINDS: ReadonlySet<AttentionKind> = new Set([
  'package_expired',
  'package_expiring',
  'package_expiry_date',
  'session_without_package',
  'client_debt',
]);

/** Of a client's signals that are otherwise equal, the earlier one here leads. */
const ATTENTION_DETECTORS: Readonly<Record<AttentionKind, Detector>> = {
  session_today: sessionToday,
  client_no_show: clientNoShow,
  client_inactive: clientInactive,
  package_expired: packageExpired,
  package_expiring: packageExpiring,
  package_expiry_date: packageExpiryDate,
  session_without_package: sessionWithoutPackage,
  client_debt: clientDebt,
  low_attendance: lowAttendance,
  booking_request: bookingRequest,
  payment_claim: paymentClaim,
  package_purchase: packagePurchase,
  program_purchase: programPurchase,
  client_health_updated: healthUpdated,
  client_workout_question: workoutQuestion,
  client_body_composition_uploaded: analysisUploaded,
  client_body_measurement_added: measurementAdded,
  body_composition_due: analysisDue,
  client_joined: clientJoined,
  client_left: clientLeft,
};

const KINDS_IN_ORDER = Object.keys(ATTENTION_DETECTORS).filter(isAttentionKind);

/** They advise how to keep a client, or what he should do next: of no use for one who trains with another coach. */
const KINDS_OF_STAYING: readonly AttentionKind[] = ['client_inactive', 'low_attendance', 'body_composition_due'];
/** These only while nobody else trains on his packages. */
const KINDS_OF_RENEWAL: readonly AttentionKind[] = ['package_expired', 'package_expiring'];

export interface AttentionItem {
  /** Also the key of its snooze. It names the primary kind, so more urgent news shows in spite of a snooze. */
  readonly id: string;
  readonly clientId: string;
  readonly priority: AttentionPriority;
  readonly primarySignal: AttentionSignal;
  readonly supportingSignals: readonly AttentionSignal[];
}

export interface AttentionQueuePage {
  readonly visibleItems: readonly AttentionItem[];
  readonly hiddenCount: number;
  readonly totalCount: number;
}

export function buildAttentionQueue(
  books: AttentionBooks,
  now: Date,
  hiddenKinds: readonly AttentionKind[] = NONE,
): readonly AttentionItem[] {
  const signals = collectAttentionSignals(books, now).filter(({ type }) => !hiddenKinds.includes(type));
  return queueOf(signals, books, now);
}

/** The queue of one client alone: his item, or nothing. */
export function clientAttentionQueue(client: Client, books: AttentionBooks, now: Date): readonly AttentionItem[] {
  return queueOf(signalsOfClient(client, books, now), books, now);
}

export function attentionQueuePage(
  queue: readonly AttentionItem[],
  limit = ATTENTION_VISIBLE_LIMIT,
): AttentionQueuePage {
  const visibleItems = queue.slice(0, limit);
  return { visibleItems, hiddenCount: queue.length - visibleItems.length, totalCount: queue.length };
}

/** The home list and the bell hide different kinds of the same signals. */
export const collectAttentionSignals = memoized((books: AttentionBooks, now: Date): readonly AttentionSignal[] =>
  books.clients.flatMap((client) => signalsOfClient(client, books, now)),
);

export function signalsOfItem({ primarySignal, supportingSignals }: AttentionItem): readonly AttentionSignal[] {
  return [primarySignal, ...supportingSignals];
}

function signalsOfClient(client: Client, books: AttentionBooks, now: Date): AttentionSignal[] {
  if (client.status === 'archived' || client.status === 'deleted') return [];
  const today = toLocalDateString(now);
  const pointless = client.hasLeft ? kindsOfNoUse(client, books) : NONE;
  return KINDS_IN_ORDER.flatMap((type) => {
    if (pointless.includes(type)) return [];
    const finding = ATTENTION_DETECTORS[type](client, books, today, now);
    return finding ? { type, clientId: client.id, detectedAt: now.toISOString(), ...finding } : [];
  });
}

function kindsOfNoUse({ id }: Client, { clients, activeContracts }: AttentionBooks): readonly AttentionKind[] {
  const running = contractsOfClient(activeContracts, id).filter(isRunningContract);
  const isShared = clients.some(
    (other) =>
      !other.hasLeft &&
      (other.status === 'active' || other.status === 'paused') &&
      (other.payerClientId === id || running.some(({ pairClientId }) => pairClientId === other.id)),
  );
  return isShared ? KINDS_OF_STAYING : [...KINDS_OF_STAYING, ...KINDS_OF_RENEWAL];
}

function queueOf(signals: readonly AttentionSignal[], books: AttentionBooks, now: Date): AttentionItem[] {
  const dueAt = ({ primarySignal }: AttentionItem) => primarySignal.deadline ?? primarySignal.detectedAt;
  return [...groupBy(signals, ({ clientId }) => clientId).values()]
    .flatMap(itemOf)
    .filter((item) => !isPutOff(item, books.attentionSnooze, now))
    .sort(
      (a, b) =>
        byUrgency(a.primarySignal, b.primarySignal) || compareText(dueAt(a), dueAt(b)) || a.id.localeCompare(b.id),
    );
}

/** Until its moment, or until the client has sent something since. What he has not sent is dated now. */
function isPutOff(item: AttentionItem, snoozes: AttentionBooks['attentionSnooze'], now: Date): boolean {
  const putOffAt = Date.parse(snoozes[item.id]?.updatedAt ?? '');
  const isNews = (time: number) => time > putOffAt && time !== now.getTime();
  return isSnoozed(snoozes, item.id, now) && !newsTimes(item).some(isNews);
}

/** When an item is put off. On a phone whose clock is slow, what it shows would else be news again at once. */
export function momentOfPuttingOff(item: AttentionItem, now: Date): Instant {
  return new Date(Math.max(now.getTime(), ...newsTimes(item))).toISOString();
}

function newsTimes(item: AttentionItem): number[] {
  return signalsOfItem(item).map(({ detectedAt, latestAt = detectedAt }) => Date.parse(latestAt));
}

function itemOf(signals: readonly AttentionSignal[]): AttentionItem | [] {
  // A package that has run out already explains why the client does not come.
  const ranOut = signals.some(({ type }) => type === 'package_expired');
  const [primarySignal, ...supportingSignals] = signals
    .filter(({ type }) => !(ranOut && type === 'client_inactive'))
    .sort((a, b) => byUrgency(a, b) || compareText(a.detectedAt, b.detectedAt));
  if (!primarySignal) return [];
  const { type, clientId, priority } = primarySignal;
  return { id: `${type}:${clientId}`, clientId, priority, primarySignal, supportingSignals };
}

function byUrgency(a: AttentionSignal, b: AttentionSignal): number {
  return (
    ATTENTION_PRIORITY_ORDER[a.priority] - ATTENTION_PRIORITY_ORDER[b.priority] ||
    Number(MONEY_SIGNAL_KINDS.has(b.type)) - Number(MONEY_SIGNAL_KINDS.has(a.type))
  );
}
