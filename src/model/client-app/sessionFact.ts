/** What was recorded in a held session, as the client reads it. */
import { formatNumberRu } from '@/core/text/numbers';
import { dumbbellExerciseIds } from '@/model/exercises/dumbbellExercises';
import type { PlannedSet } from '@/model/records/setPlan';
import { buildSessionReport, type ReportRecords, type SessionReport } from '@/model/workouts/session/sessionReport';
import { formatCardioSummary } from '@/model/workouts/sets/setTexts';

/** Null when nothing was recorded. */
export function sessionFactView(records: ReportRecords, sessionId: string): SessionReport | null {
  const report = buildSessionReport(records, sessionId, { paired: dumbbellExerciseIds(records.exercises) });
  return report && report.exercises.length > 0 ? report : null;
}

/** «10 повт. × 62,5 кг ↘ 8 повт. × 40 кг» */
export function describeSetForClient(set: PlannedSet): string {
  if (set.cardio) return formatCardioSummary(set.cardio, set.weight) || 'кардио';
  return [set, ...(set.drops ?? [])]
    .map(({ reps, weight }) => `${reps} повт.${weight ? ` × ${formatNumberRu(weight, 2)} кг` : ''}`)
    .join(' ↘ ');
}
