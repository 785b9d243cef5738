/*
 * Words the short Russian texts that go with a client's marks: labels of sets, notices, failure
 * messages and effort levels. Nothing here keeps state. The labels about a difference from the
 * plan first ask who recorded the row, and null from them means that there is nothing to show.
 */
import { isOneOf, isRecord } from '@/core/narrow';
import { formatNumberRu } from '@/core/text/numbers';
import type { SessionStatus } from '@/model/records/session';
import type { Effort, ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';

export const REMOVED_BY_CLIENT = 'убрал клиент';

export function formatMarkedSet(reps: number, weight?: number | null): string {
  // The type test, not truthiness, decides: a weight of 0 is still printed in kilograms, while
  // null and undefined leave only the repetitions.
  return typeof weight === 'number' ? `${formatNumberRu(weight, 3)} кг × ${reps}` : `${reps} повт.`;
}

/** What was planned, beside a mark of the client that differs from it. */
export function planDifferenceLabel(set: WorkoutSet): string | null {
  const { reps, weight, plannedReps, plannedWeight } = set;
  if (!isRecordedByClient(set) || plannedReps === undefined) return null;
  // With 8 × 40 kg done of 10 × 40 kg planned, the label is `план 40 кг × 10`.
  return reps === plannedReps && weight === plannedWeight
    ? null
    : `план ${formatMarkedSet(plannedReps, plannedWeight)}`;
}

export function markingNoticeText(status: SessionStatus): string {
  return status === 'solo'
    ? 'Отметки видит тренер. Тренировка самостоятельная — с пакета она не списывается.'
    : 'Отметки видит тренер; занятие с пакета они не списывают — это делает тренер.';
}

export function isAccessRefused(error: unknown): boolean {
  // An error without a status, such as one from a lost connection, is no refusal, so
  // `markFailureText` then asks for another try.
  return isRecord(error) && isOneOf([401, 403], error['status']);
}

export function markFailureText(error: unknown): string {
  return isAccessRefused(error)
    ? 'Отметка не принята: нет доступа. Выйдите и войдите снова; если не поможет — напишите тренеру.'
    : 'Отметка не сохранилась — проверьте связь и нажмите ещё раз.';
}

/** What the client did to the plan with this row; null for the coach's rows and for plain marks. */
export function clientChangeLabel(execution: ExerciseExecution, isPlanned: boolean): string | null {
  if (!isRecordedByClient(execution)) return null;
  // Removal is tested before substitution, so a row with both is labelled as removed.
  if (execution.skippedReason === 'client') return REMOVED_BY_CLIENT;
  if (execution.substitutedForExerciseId) return 'заменил клиент';
  if (!execution.plan?.sets.length) return null;
  return isPlanned ? 'добавил подходы клиент' : 'добавил клиент';
}

export function effortShortLabel(effort: Effort): string {
  return { 1: 'лёгк.', 2: 'норм.', 3: 'тяж.' }[effort];
}

export function effortTone(effort: Effort) {
  return ({ 1: 'success', 2: 'warning', 3: 'danger' } as const)[effort];
}
