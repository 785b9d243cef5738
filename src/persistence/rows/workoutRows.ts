/**
 * Executions and sets. Every load reads hundreds of thousands of them, so these readers fill their record by hand,
 * touch an optional column only when it holds something, and trust the key column to be the uuid that its type says.
 */

import { defined } from '@/core/fields';
import { toDbId, toDbIdOrNull } from '@/core/ids/dbIds';
import type { Row } from '@/core/rest/selectAll';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { normalizeCardioMetrics } from '@/model/workouts/sets/cardio';
import { normalizeDropSets, normalizeExercisePlan } from '@/model/workouts/sets/normalizePlan';
import { asId, asNumber, asText, textIfAny } from './columns';

/**
 * Lifts readonly from the fields so that a reader can add optional ones after creating the record.
 * It is returned under its readonly type, so callers can't go on changing it.
 */
type Unfinished<T> = { -readonly [Field in keyof T]: T[Field] };

/**
 * The || null turns an empty id into null before the conversion. An absent recordedBy is stored as
 * 'coach', but the reader sets the field for 'client' alone, so a coach's execution comes back
 * without it.
 */
export function toExerciseExecutionRow(execution: ExerciseExecution, coachId: string) {
  return {
    id: toDbId(execution.id),
    coach_id: coachId,
    session_id: toDbId(execution.sessionId),
    exercise_id: toDbId(execution.exerciseId),
    exercise_index: execution.exerciseIndex,
    note: execution.note ?? null,
    substituted_for_exercise_id: toDbIdOrNull(execution.substitutedForExerciseId || null),
    skipped_reason: execution.skippedReason ?? null,
    program_exercise_id: toDbIdOrNull(execution.programExerciseId || null),
    recorded_by: execution.recordedBy ?? 'coach',
    plan: normalizeExercisePlan(execution.plan) ?? null,
    added_during_workout: execution.addedDuringWorkout ?? null,
    notebook_name: execution.notebookName ?? null,
    active_in_workout: execution.activeInWorkout ?? null,
  };
}

/**
 * Builds on the client's reader and adds the two fields kept from the client. A new column that
 * clients must not see belongs here, not in fromClientExecutionRow.
 */
export function fromExerciseExecutionRow(row: Row): ExerciseExecution {
  const execution = fromClientExecutionRow(row);
  const { note, skipped_reason } = row;
  // Rows with neither text return the record as it is, which spares a copy for each of them.
  if (typeof note !== 'string' && typeof skipped_reason !== 'string') return execution;
  return { ...execution, ...defined({ note: textIfAny(note), skippedReason: textIfAny(skipped_reason) }) };
}

/** As the client sees it: without the coach's note and his reason for skipping. */
export function fromClientExecutionRow(row: Row): ExerciseExecution {
  // The required fields are set at once; the optional ones follow below and stay absent, not
  // undefined, when their column is empty.
  const execution: Unfinished<ExerciseExecution> = {
    id: `ee-${row['id']}`,
    sessionId: asId('se', row['session_id']),
    exerciseId: asId('e', row['exercise_id']),
    exerciseIndex: asNumber(row['exercise_index']),
  };
  const { program_exercise_id, substituted_for_exercise_id, active_in_workout, notebook_name } = row;
  const plan = normalizeExercisePlan(row['plan']);
  if (plan) execution.plan = plan;
  // The loose comparison covers null as well as undefined, so a column that was not selected
  // counts as empty.
  if (program_exercise_id != null) execution.programExerciseId = asId('pe', program_exercise_id);
  if (substituted_for_exercise_id != null) execution.substitutedForExerciseId = asId('e', substituted_for_exercise_id);
  // Here false is a value of its own and is kept, unlike added_during_workout below, where
  // anything but true leaves the field out.
  if (typeof active_in_workout === 'boolean') execution.activeInWorkout = active_in_workout;
  if (row['recorded_by'] === 'client') execution.recordedBy = 'client';
  if (row['added_during_workout'] === true) execution.addedDuringWorkout = true;
  if (typeof notebook_name === 'string' && notebook_name !== '') execution.notebookName = notebook_name;
  return execution;
}

/**
 * The ?? null keeps zeros: a weight of 0 is stored as 0 and passes the reader's null check, so it
 * comes back as 0. Empty text in completedAt, by contrast, becomes null.
 */
export function toWorkoutSetRow(set: WorkoutSet, coachId: string) {
  return {
    id: toDbId(set.id),
    coach_id: coachId,
    session_id: toDbId(set.sessionId),
    exercise_id: toDbId(set.exerciseId),
    set_index: set.setIndex,
    reps: set.reps,
    effort: set.effort,
    technique_status: set.techniqueStatus,
    completed_at: set.completedAt || null,
    weight: set.weight ?? null,
    rest_actual: set.restActual ?? null,
    note: set.note ?? null,
    completion_status: set.completionStatus ?? null,
    recorded_by: set.recordedBy ?? 'coach',
    drops: (set.drops && normalizeDropSets(set.drops)) ?? null,
    planned_reps: set.plannedReps ?? null,
    planned_weight: set.plannedWeight ?? null,
    cardio: normalizeCardioMetrics(set.cardio) ?? null,
  };
}

/**
 * The technique and the note are handed over separately because readSet does not take them from
 * the row itself.
 */
export function fromWorkoutSetRow(row: Row): WorkoutSet {
  return readSet(row, row['technique_status'], row['note']);
}

/** As the client sees it: the coach's remarks on a set stay with the coach. */
export function fromClientWorkoutSetRow(row: Row): WorkoutSet {
  // The fixed values replace the row's own: a set marked 'issue' reads as 'good' here, and its
  // note is left out.
  return readSet(row, 'good', null);
}

/**
 * Shared by both readers of sets. Anything more that must stay with the coach has to come in as a
 * parameter too, since whatever is read from the row here also reaches the client.
 */
function readSet(row: Row, technique: unknown, note: unknown): WorkoutSet {
  const { effort, weight, rest_actual, completion_status, planned_reps, planned_weight } = row;
  // Effort is compared strictly: 1 and 3 are kept, and everything else, such as 2, null or the
  // text '3', becomes 2.
  const set: Unfinished<WorkoutSet> = {
    id: `ws-${row['id']}`,
    sessionId: asId('se', row['session_id']),
    exerciseId: asId('e', row['exercise_id']),
    setIndex: asNumber(row['set_index']),
    reps: asNumber(row['reps']),
    effort: effort === 1 || effort === 3 ? effort : 2,
    techniqueStatus: technique === 'issue' ? 'issue' : 'good',
    completedAt: asText(row['completed_at']),
  };
  if (weight != null) set.weight = asNumber(weight);
  if (rest_actual != null) set.restActual = asNumber(rest_actual);
  if (typeof note === 'string') set.note = note;
  // A status other than these two leaves the field absent.
  if (completion_status === 'completed' || completion_status === 'skipped') set.completionStatus = completion_status;
  if (row['recorded_by'] === 'client') set.recordedBy = 'client';
  if (typeof planned_reps === 'number') set.plannedReps = planned_reps;
  if (planned_weight != null) set.plannedWeight = asNumber(planned_weight);

  // An empty column skips the normalizer, which spares a call for each set without drops.
  const drops = row['drops'] == null ? undefined : normalizeDropSets(row['drops']);
  if (drops) set.drops = drops;
  // The normalizer gets the column even when it is null; the field is set when it returns
  // something.
  const cardio = normalizeCardioMetrics(row['cardio']);
  if (cardio) set.cardio = cardio;
  return set;
}
