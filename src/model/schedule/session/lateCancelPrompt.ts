import { hoursUntilSessionStart } from '@/core/dates/timeOfDay';
import { countWithPlural } from '@/core/text/plural';
import { returnsCharge } from '@/model/money/charges/returnedCharge';
import type { ChargeBooks } from '@/model/money/charges/sessionDeduction';
import { payingPackage } from '@/model/money/charges/sessionPackage';
import type { LateCancellationRule } from '@/model/records/regulation';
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

/** The question to ask before this change is stored: it cancels, too late, a session that a package would pay for. */
export function lateCancelPrompt(changed: Session, books: ChargeBooks, now: Date): LateCancelPrompt | null {
  const stored = findById(books.sessions, changed.id);
  if (!stored || stored.status === 'cancelled' || changed.status !== 'cancelled') return null;
  const contract = payingPackage(changed, books);
  if (!contract) return null;

  const policy = policyOfClient(books.regulation, books.clientPolicyOverrides, contract.clientId);
  const hoursBefore = hoursUntilSessionStart(changed.date, changed.time, now);
  const rule = lateCancellationVerdict(policy, hoursBefore);
  return rule === 'no_deduct' ? null : { kind: 'late', rule, windowHours: policy.cancellationWindowHours, hoursBefore };
}

export function lateCancelLeadText({ hoursBefore, windowHours }: LateCancelPrompt): string {
  const lead =
    hoursBefore <= 0
      ? 'Тренировка уже началась'
      : `До тренировки меньше ${countWithPlural(windowHours, 'часа', 'часов', 'часов')}`;
  return `${lead} — окно бесплатной отмены закрыто.`;
}

export function lateCancelRuleText({ rule }: LateCancelPrompt): string {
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
