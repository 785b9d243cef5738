/*
 * Turns a client's records into a progress log, progress for each exercise and achievements. Both
 * entry points pass their data to a memoized worker. The one for achievements goes through the
 * other for its log, so for one bundle and day they agree on what was done. The workers are
 * constants, so neither entry point can be called until the module has finished loading.
 */
import type { Achievement } from '@/model/achievements/achievementRules';
import { bodyProgressContext } from '@/model/achievements/bodyProgressContext';
import { evaluateAchievements } from '@/model/achievements/evaluateAchievements';
import { computeExerciseProgress, type ExerciseProgress } from '@/model/progress/exerciseProgress';
import { collectExercisePerformances, type ProgressLog } from '@/model/progress/performances';
import type { LocalDate } from '@/model/records/values';
import { memoizedByKey } from '@/model/slices/memoizedByKey';
import type { LinkedBundle } from './clientBundle';

export interface TrainingLog {
  readonly log: ProgressLog;
  readonly exercises: readonly ExerciseProgress[];
}

/** Worked out once for each version of the slices that it reads, however many screens ask. */
export function clientTrainingLog(data: LinkedBundle, today: LocalDate): TrainingLog {
  const { client, sessions, exerciseExecutions, workoutSets, clientWorkouts, exercises } = data;
  return trainingLogOf(today, client, sessions, exerciseExecutions, workoutSets, clientWorkouts, exercises);
}

export function clientAchievements(data: LinkedBundle, today: LocalDate): readonly Achievement[] {
  return achievementsOf(today, data);
}

/**
 * Takes the bundle whole, since it reads three body slices beside the training. The log underneath
 * keeps its own key.
 */
const achievementsOf = memoizedByKey((today, data: LinkedBundle) => {
  const { log, exercises } = clientTrainingLog(data, today);
  const body = bodyProgressContext(data.bodyCompositionAnalyses, data.bodyMeasurements, data.bodyCompositionGoals);
  return evaluateAchievements(log, exercises, body, today);
});

/**
 * Each slice is an argument of its own, so a change to one that isn't named here, such as body
 * measurements, calls for no new log.
 */
const trainingLogOf = memoizedByKey(
  (
    today,
    client: LinkedBundle['client'],
    sessions: LinkedBundle['sessions'],
    exerciseExecutions: LinkedBundle['exerciseExecutions'],
    workoutSets: LinkedBundle['workoutSets'],
    clientWorkouts: LinkedBundle['clientWorkouts'],
    exercises: LinkedBundle['exercises'],
  ): TrainingLog => {
    const records = { sessions, exerciseExecutions, workoutSets, clientWorkouts, exercises };
    const log = collectExercisePerformances({ ...records, clientId: client.id, today });
    return { log, exercises: computeExerciseProgress(log) };
  },
);
