/*
 * Decides whether a cancellation comes late enough to ask about a deduction, and words the texts
 * around that question. The changed session is compared with its stored version, the package
 * concerned is found, and the hours left go to the verdict of the client's regulation. The check
 * for a missed session reuses the same decision by posing as a cancellation. Nothing is stored
 * here: the books are only read, and null means there is nothing to ask or say.
 */
import { formatMomentRu } from '@/core/dates/dateTexts';
import { hoursUntilSessionStart } from '@/core/dates/timeOfDay';
import { countWithPlural } from '@/core/text/plural';
import { chargedPackage, returnsCharge } from '@/model/money/charges/returnedCharge';
import { type ChargeBooks, isNoShowCharged } from '@/model/money/charges/sessionDeduction';
import { payingPackage } from '@/model/money/charges/sessionPackage';
import type { AppState } from '@/model/records/appState';
import type { LateCancellationRule } from '@/model/records/regulation';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import { policyOfClient } from '@/model/regulation/effectivePolicy';
import { lateCancellationVerdict } from '@/model/regulation/lateCancellation';
import { findById } from '@/model/slices/listEdits';

export interface LateCancelPrompt {
  readonly kind: 'late';
  readonly rule: LateCancellationRule;
  readonly windowHours: number;
  /** Negative once the session has begun. */
  readonly hoursBefore: number;
}

type CancelBooks = ChargeBooks & Pick<AppState, 'bookingRequests'>;

/**
 * The question to ask before this change is stored: it cancels, too late, a session that a package has paid for or would.
 * A client who has asked for it in time is not late because the coach does it later.
 */
export function lateCancelPrompt(changed: Session, books: CancelBooks, now: Date): LateCancelPrompt | null {
  // Only the step into cancelled asks: a session not yet in the books, or one stored as cancelled
  // already, gives null.
  const stored = findById(books.sessions, changed.id);
  if (!stored || stored.status === 'cancelled' || changed.status !== 'cancelled') return null;
  // A charge already made counts only while the client stays the same; for a new client the
  // package that would pay is looked up instead.
  const charged = stored.clientId === changed.clientId ? chargedPackage(stored.id, books) : undefined;
  const contract = charged ?? payingPackage(changed, books);
  if (!contract) return null;

  // The policy is that of the package's owner, who in a pair may not be the client of this
  // session.
  const policy = policyOfClient(books.regulation, books.clientPolicyOverrides, contract.clientId);
  const hoursBefore = hoursUntilSessionStart(changed.date, changed.time, now);
  const wish = openCancelWish(stored, books);
  const askedBefore = wish && hoursUntilSessionStart(changed.date, changed.time, new Date(wish.createdAt));
  // A pending wish sets the clock: asked 30 hours ahead and cancelled 3 hours ahead, the verdict
  // is given on 30, while the prompt still carries 3.
  const rule = lateCancellationVerdict(policy, askedBefore ?? hoursBefore);
  return rule === 'no_deduct' ? null : { kind: 'late', rule, windowHours: policy.cancellationWindowHours, hoursBefore };
}

function openCancelWish(
  { id, clientId }: Session,
  { bookingRequests }: Pick<AppState, 'bookingRequests'>,
): BookingRequest | undefined {
  return bookingRequests.find(
    (it) => it.kind === 'cancel' && it.status === 'pending' && it.targetSessionId === id && it.clientId === clientId,
  );
}

/** For a session that is about to be charged as missed, although its client had asked to cancel it, and in time. */
export function missedWishText(missed: Session, books: CancelBooks, now: Date): string | null {
  const stored = findById(books.sessions, missed.id);
  // The text is for the step from planned to missed only, so saving a session already stored as
  // missed doesn't repeat it.
  const wish = missed.status === 'no_show' && stored?.status === 'planned' && openCancelWish(stored, books);
  if (!wish || !isNoShowCharged(missed, books)) return null;
  // A prompt here means that even the wish came too late, so cancelling wouldn't spare the client
  // the charge as the text promises.
  if (lateCancelPrompt({ ...missed, status: 'cancelled' }, books, now)) return null;
  return `Клиент просил отменить эту тренировку: ${formatMomentRu(wish.createdAt, now)}. Чтобы занятие не списалось, выберите статус «Отменена».`;
}

export function lateCancelLeadText({ hoursBefore, windowHours }: LateCancelPrompt): string {
  const lead =
    hoursBefore <= 0
      ? 'Тренировка уже началась'
      : `До тренировки меньше ${countWithPlural(windowHours, 'часа', 'часов', 'часов')}`;
  return `${lead} — окно бесплатной отмены закрыто.`;
}

export function lateCancelRuleText({ rule }: LateCancelPrompt): string {
  // No text is needed for `no_deduct`, since no prompt is made with that rule.
  return rule === 'deduct'
    ? 'По регламенту поздняя отмена клиентом списывает занятие.'
    : 'По регламенту списать занятие или нет — решаете вы.';
}

export function restoreSessionMessage(session: Session, books: ChargeBooks): string {
  const planned = 'Тренировка вернётся в статус «Запланирована».';
  if (!returnsCharge(session.id, books)) return planned;
  return session.status === 'cancelled'
    ? `${planned} Занятие, списанное за позднюю отмену, вернётся в пакет.`
    : `${planned} Списанное занятие будет восстановлено.`;
}
