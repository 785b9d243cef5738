/*
 * Advises how to begin an exercise, judging by how it went in earlier workouts. For each plan
 * entry, past trainings are collected and evaluated, the newest verdict picks the wording and the
 * suggested load, and a streak over several trainings can replace part of the text. Exercises
 * without a plan go the same way, through an entry made up from their previous sets. Nothing is
 * stored: the result depends only on the records passed in.
 */
import { defined } from '@/core/fields';
import { ASSISTED_EXERCISE_IDS } from '@/model/progress/assistedExercises';
import type { ProgramExercise } from '@/model/records/program';
import { collectExerciseHistory } from '@/model/workouts/history/exerciseHistory';
import { previousSetsForExercise } from '@/model/workouts/history/previousSets';
import { performedSets } from '@/model/workouts/session/sessionSets';
import { parseRepRange } from '@/model/workouts/sets/repRange';
import type { ClientSession, ExerciseNames, WorkoutRecords } from '@/model/workouts/workoutRecords';
import { evaluateHistory, type LoadDirection, type LoadStreak, pickLoadStreak } from './loadStreak';
import type { NextSetDecisionType } from './nextSet';
import { suggestNextSetByEffort } from './suggestNextSet';

export type AdviceKind = 'increase' | 'reduce' | 'adjustReps' | 'keep';

export interface ExerciseAdvice {
  readonly exerciseId: string;
  readonly exerciseName: string;
  readonly kind: AdviceKind;
  readonly title: string;
  /**
   * Can be 0, when lowering a small weight leaves none.
   */
  readonly suggestedWeight?: number;
  readonly suggestedReps: number;
  /** Only for `adjustReps`. */
  readonly repsRange?: string;
  readonly explanation: string;
  /** The verdict on the last workout. */
  readonly reasonCode: NextSetDecisionType;
  /**
   * Null when the trainings form no streak. The explanation then speaks of the last workout alone.
   */
  readonly streak: LoadStreak | null;
}

type AdvisedEntry = Pick<ProgramExercise, 'id' | 'exerciseId' | 'sets' | 'reps'>;

/**
 * These replace the explanation of the last workout when there is a streak.
 */
const STREAK_EXPLANATIONS: Readonly<Record<LoadDirection, string>> = {
  stablePerformance: 'Результат стабилен несколько тренировок подряд.',
  progressionReady: 'Несколько тренировок подряд с улучшением нагрузки.',
  persistentDifficulty: 'Несколько тренировок подряд целевые повторения не достигнуты.',
};

/** All advice takes more weight for harder. On a machine whose weight helps, it would point the wrong way. */
export function takesLoadAdvice(exerciseId: string): boolean {
  return !ASSISTED_EXERCISE_IDS.has(exerciseId);
}

/** How to begin each exercise today, by exercise id. One without a history has no advice. */
export function buildExerciseAdvice(
  records: WorkoutRecords,
  session: ClientSession,
  entries: readonly AdvisedEntry[],
  names?: ExerciseNames,
): ReadonlyMap<string, ExerciseAdvice> {
  // Keyed by exercise, so if a plan lists an exercise twice, the later entry that yields advice
  // wins.
  const advice = new Map<string, ExerciseAdvice>();
  for (const entry of entries) {
    // Without a known name, the id is shown in its place.
    const found = adviceForEntry(records, session, entry, names?.get(entry.exerciseId) ?? entry.exerciseId);
    if (found) advice.set(entry.exerciseId, found);
  }
  return advice;
}

/** The same for exercises without a plan: last time stands in for one. */
export function progressionAdviceMap(
  records: WorkoutRecords,
  session: ClientSession,
  exerciseIds: readonly string[],
  names?: ExerciseNames,
): ReadonlyMap<string, ExerciseAdvice> {
  const entries = exerciseIds.map((exerciseId) => {
    const sets = previousSetsForExercise(records, { ...session, exerciseId });
    // The prefix makes an id for an entry that exists in no program. The target is what was done
    // last time: after sets of 12, 10 and 8 reps, the entry asks for 3 sets of 8.
    return { id: `free:${exerciseId}`, exerciseId, sets: sets.length, reps: `${sets.at(-1)?.reps ?? ''}` };
  });
  return buildExerciseAdvice(records, session, entries, names);
}

function adviceForEntry(
  records: WorkoutRecords,
  session: ClientSession,
  { id, exerciseId, sets, reps }: AdvisedEntry,
  exerciseName: string,
): ExerciseAdvice | null {
  if (!takesLoadAdvice(exerciseId)) return null;
  // The lower bound is the target, so with "10-12" a set of 10 reps has met the plan.
  const plannedReps = parseRepRange(reps)?.min;
  const history = collectExerciseHistory(records, { ...session, exerciseId, programExerciseId: id });
  const evaluations = evaluateHistory(history, { plannedReps, plannedSets: sets });
  // Evaluations come newest first. The first decides the advice, and the rest matter only for the
  // streak.
  const [newest] = evaluations;
  // The last set performed is the starting point for the new load. If there is no history or no
  // performed set, there is nothing to start from and no advice.
  const lastSet = newest && performedSets(records.workoutSets, newest.sessionId, exerciseId).at(-1);
  if (!lastSet) return null;

  const suggested = suggestNextSetByEffort(lastSet, newest.decisionType, plannedReps);
  const streak = pickLoadStreak(exerciseId, exerciseName, evaluations);
  // The weight is tested after the change, not before. From 2.5 a reduction leads to 0, so the
  // advice is to do fewer repetitions rather than to take a smaller weight.
  const { kind, title, explanation } = wordingOf(newest.decisionType, (suggested.weight ?? 0) > 0);
  // A streak always sets the explanation, but only a stable one also changes the title. With other
  // streaks the title still follows the last workout, so the two texts come from different
  // sources.
  return defined({
    exerciseId,
    exerciseName,
    kind,
    title: streak?.direction === 'stablePerformance' ? 'Сохрани текущую нагрузку' : title,
    suggestedWeight: suggested.weight,
    suggestedReps: suggested.reps,
    repsRange: kind === 'adjustReps' ? reps : undefined,
    explanation: streak ? STREAK_EXPLANATIONS[streak.direction] : explanation,
    reasonCode: newest.decisionType,
    streak,
  });
}

/** Where there is no weight to change, the repetitions change. */
function wordingOf(decision: NextSetDecisionType, hasWeight: boolean) {
  const say = (kind: AdviceKind, title: string, explanation: string) => ({ kind, title, explanation });
  // Each decision has its own case and there is no default. A new decision type needs one here, or
  // the caller would destructure `undefined`.
  switch (decision) {
    case 'increaseWeight':
      return hasWeight
        ? say('increase', 'Попробуй увеличить вес', 'В прошлый раз верхняя граница повторений выполнена уверенно.')
        : say(
            'adjustReps',
            'Попробуй больше повторений',
            'В прошлый раз уверенное выполнение — попробуй больше повторений.',
          );
    case 'reduceWeight':
      return hasWeight
        ? say('reduce', 'Начни с меньшего веса', 'В прошлый раз целевой диапазон повторений не был достигнут.')
        : say('adjustReps', 'Снизь количество повторений', 'В прошлый раз целевые повторения не были достигнуты.');
    case 'finishExercise':
      return say('keep', 'Начни с прошлой нагрузки', 'Прошлая тренировка выполнена полностью.');
    case 'keepWeight':
      return say('keep', 'Начни с прошлой нагрузки', 'Прошлая тренировка выполнена стабильно.');
  }
}
