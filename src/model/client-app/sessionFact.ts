/** What was recorded in a held session, as the client reads it. */
import { formatNumberRu } from '@/core/text/numbers';
import { dumbbellExerciseIds } from '@/model/exercises/dumbbellExercises';
import { findMatchingSetIndex } from '@/model/progress/compactSets';
import type { WorkoutRecord } from '@/model/progress/exerciseProgress';
import type { PlannedSet } from '@/model/records/setPlan';
import { withClientEdits } from '@/model/workouts/session/exerciseOutcome';
import {
  buildSessionReport,
  type ReportExercise,
  type ReportRecords,
  type SessionReport,
} from '@/model/workouts/session/sessionReport';
import { cardioOf, formatSetText } from '@/model/workouts/sets/setTexts';

/** Null when nothing was recorded. */
export function sessionFactView(records: ReportRecords, sessionId: string): SessionReport | null {
  const report = buildSessionReport(records, sessionId, { paired: dumbbellExerciseIds(records.exercises) });
  if (!report || report.exercises.length === 0) return null;
  return { ...report, exercises: withClientEdits(report.exercises).map(({ exercise }) => exercise) };
}

/** «10 повт. × 62,5 кг ↘ 8 повт. × 40 кг» */
export function describeSetForClient(set: PlannedSet): string {
  if (cardioOf(set)) return formatSetText(set);
  return [set, ...(set.drops ?? [])]
    .map(({ reps, weight }) => `${reps} повт.${weight ? ` × ${formatNumberRu(weight, 2)} кг` : ''}`)
    .join(' ↘ ');
}

/** For each exercise that has a record, in their order: where the record set stands among its sets, or -1. */
export function recordSetPlaces(fact: SessionReport, records: readonly WorkoutRecord[]): Map<ReportExercise, number> {
  const unplaced = new Map(records.map(({ progress, set }) => [progress.exerciseId, set]));
  const places = new Map<ReportExercise, number>();
  for (const exercise of fact.exercises) {
    const record = unplaced.get(exercise.exerciseId);
    if (!record) continue;
    unplaced.delete(exercise.exerciseId);
    places.set(exercise, findMatchingSetIndex(exercise.sets, record));
  }
  return places;
}
