/*
 * Lists the records set in one workout as rows ready to be shown. The entry for a session looks up
 * its client, date and exercises and hands them to the general one, which computes progress from
 * the client's history, takes the records of that one workout and matches them with the listed
 * exercises. The type of a record then decides the value, label and headline of its row.
 */
import { formatNumberRu } from '@/core/text/numbers';
import { pickPluralRu } from '@/core/text/plural';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Exercise } from '@/model/records/exercise';
import type { Session } from '@/model/records/session';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { byId, NONE } from '@/model/slices/sliceIndex';
import { formatMarkedSet } from '@/model/workouts/marks/markTexts';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import { UNNAMED_EXERCISE } from '@/model/workouts/workoutRecords';
import { computeExerciseProgress, recordsSetInWorkout, type WorkoutRecord } from './exerciseProgress';
import { collectExercisePerformances, type ProgressLogInput } from './performances';
import type { RecordType } from './recordState';
import { estimateText, recordLabel, volumeText } from './recordTexts';

/** A record of the workout that has just ended, as it is celebrated. */
export interface PostWorkoutRecord {
  readonly exerciseId: string;
  readonly exerciseName: string;
  readonly reps: number;
  /**
   * Absent when the set has none; a weight of zero is kept.
   */
  readonly weight?: number;
  /** The record set, or the number of sets for a record of volume. */
  readonly value: string;
  /** The record is less help from the machine. */
  readonly assist: boolean;
  readonly type: RecordType;
  readonly label: string;
  readonly headline: string;
}

/**
 * The name given here is the one shown in the row, whatever name the history has for the exercise.
 */
interface NamedExercise {
  readonly exerciseId: string;
  readonly name: string;
}

/** One row for each of the listed exercises that has a record in the workout, in the order of the list. */
export function workoutRecordsSummary(
  input: ProgressLogInput,
  workoutId: string,
  exercises: readonly NamedExercise[],
): PostWorkoutRecord[] {
  const records = recordsSetInWorkout(computeExerciseProgress(collectExercisePerformances(input)), workoutId);
  const unlisted = new Map(records.map((record) => [record.progress.exerciseId, record]));
  return exercises.flatMap(({ exerciseId, name }) => {
    const record = unlisted.get(exerciseId);
    // Taken out once used, so that an exercise listed twice gets one row, at its first place.
    unlisted.delete(exerciseId);
    return record ? rowOf(record, name) : [];
  });
}

export function sessionRecordsSummary(
  sessionId: string,
  sessions: readonly Session[],
  exerciseExecutions: readonly ExerciseExecution[],
  workoutSets: readonly WorkoutSet[],
  exercises: readonly Exercise[] = NONE,
  clientWorkouts: readonly ClientWorkout[] = NONE,
): PostWorkoutRecord[] {
  const session = byId(sessions).get(sessionId);
  if (!session) return [];
  // Here the name stored with the execution wins over the library, the reverse of the order used
  // for performances.
  const listed = executionsOfSession(exerciseExecutions, sessionId).map(({ exerciseId, exerciseName }) => ({
    exerciseId,
    name: exerciseName || byId(exercises).get(exerciseId)?.name || UNNAMED_EXERCISE,
  }));
  // The day of the session stands for today, so own workouts of later days stay out of the
  // history. Those of the same day are in it but sort after the session, and so can't take a
  // record from it.
  const { clientId, date: today } = session;
  return workoutRecordsSummary(
    { clientId, today, sessions, exerciseExecutions, workoutSets, clientWorkouts, exercises },
    sessionId,
    listed,
  );
}

export function newRecordsWord(count: number): string {
  return pickPluralRu(count, 'новый рекорд', 'новых рекорда', 'новых рекордов');
}

/**
 * Only a record of type weight can count as less help: one of volume on an assisted machine comes
 * from more work, so its flag stays false.
 */
function rowOf(record: WorkoutRecord, exerciseName: string): PostWorkoutRecord {
  const { progress, performance, type, set } = record;
  return {
    exerciseId: progress.exerciseId,
    exerciseName,
    reps: set.reps,
    ...(set.weight !== undefined && { weight: set.weight }),
    value: type === 'volume' ? `${performance.sets.length} подх.` : formatMarkedSet(set.reps, set.weight),
    assist: type === 'weight' && progress.kind === 'assist',
    type,
    label: recordLabel(type, progress.kind),
    headline: headlineOf(record),
  };
}

/**
 * The type weight also covers records of repetitions alone. Such a set has no weight, and twelve
 * repetitions read «12 повт.» instead of kilograms.
 */
function headlineOf({ progress, performance, type, set }: WorkoutRecord): string {
  switch (type) {
    case 'strength':
      return estimateText(performance);
    case 'volume':
      return volumeText(performance, progress.kind);
    case 'weight':
      return set.weight === undefined ? `${set.reps} повт.` : `${formatNumberRu(set.weight, 3)} кг`;
  }
}
