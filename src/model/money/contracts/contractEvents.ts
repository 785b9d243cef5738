import { defined, type Patch } from '@/core/fields';
import { contractEventUnits, eventDeltaPatch, type Units } from '@/model/money/sessionUnits';
import type { Stamp } from '@/model/money/stamp';
import type { ContractEvent, ContractEventType } from '@/model/records/contract';
import type { SessionStatus } from '@/model/records/session';

const ABSENCE_TITLES = { cancelled: 'Поздняя отмена', no_show: 'Неявка' } as const;

/** What a session is called that was charged though nobody trained. */
export function absenceTitle(status: SessionStatus | undefined): string | undefined {
  return status === 'cancelled' || status === 'no_show' ? ABSENCE_TITLES[status] : undefined;
}

export const LATE_CANCELLATION_REASON = 'late_cancellation';

/** Stored in the log, which knows a correction by it, here and in `app.charges`. To reword it, show another text. */
export const MANUAL_CORRECTION_PREFIX = 'Поправка остатка: ';

export const MANUAL_ADJUSTMENT_REASONS = ['Ошибка списания', 'Подарок', 'Перенос из таблицы', 'Другое'] as const;

type EventDetails = Patch<Pick<ContractEvent, 'sessionId' | 'delta' | 'reason' | 'completionReason' | 'pairClientId'>>;

export function newContractEvent(
  contractId: string,
  type: ContractEventType,
  stamp: Stamp,
  details: EventDetails = {},
): ContractEvent {
  return { id: stamp.newId('ce'), contractId, type, createdAt: stamp.now, ...defined(details) };
}

export function deductionEvent(
  contractId: string,
  sessionId: string,
  units: Units,
  stamp: Stamp,
  reason?: string,
): ContractEvent {
  return newContractEvent(contractId, 'session_deducted', stamp, { sessionId, ...eventDeltaPatch(units), reason });
}

/** What is charged is a sum over the log, and so any number; an odd one counts as one unit, as in the log itself. */
export function reversalEvent(contractId: string, sessionId: string, charged: number, stamp: Stamp): ContractEvent {
  const delta = eventDeltaPatch(contractEventUnits({ delta: charged }));
  return newContractEvent(contractId, 'session_deduction_reversed', stamp, { sessionId, ...delta });
}

/** Takes back what the event has charged or given back. */
export function counterEvent(event: ContractEvent, { now, newId }: Stamp): ContractEvent {
  const type = event.type === 'session_deducted' ? 'session_deduction_reversed' : 'session_deducted';
  return { ...event, id: newId('ce'), type, createdAt: now };
}

/** One event for each whole session that the coach takes away (a negative change) or gives back. */
export function manualCorrectionEvents(
  contractId: string,
  change: number,
  reason: string,
  stamp: Stamp,
): readonly ContractEvent[] {
  const type = change < 0 ? 'session_deducted' : 'session_deduction_reversed';
  return Array.from({ length: Math.trunc(Math.abs(change)) }, () =>
    newContractEvent(contractId, type, stamp, { reason: MANUAL_CORRECTION_PREFIX + reason }),
  );
}

export function isManualCorrection(event: ContractEvent): event is ContractEvent & { readonly reason: string } {
  return !event.sessionId && event.reason?.startsWith(MANUAL_CORRECTION_PREFIX) === true;
}
