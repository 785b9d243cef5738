/*
 * Shifts a planned list of sets by the difference between the progression advice and the client's
 * last set, and words that same difference as a hint. Both the plan and the hint go through
 * advisedChange, so a hint appears for the same advice and last set that would move a plan.
 * Without advice, without a last set or without a difference, the plan comes back untouched and
 * the hint is null. The history variants look up advice and last set themselves and then hand over
 * to the pure functions.
 */
import { formatDecimalComma } from '@/core/text/numbers';
import type { PlannedSet, SetPlan } from '@/model/records/setPlan';
import type { Effort, WorkoutSet } from '@/model/records/workout';
import { type ExerciseAdvice, progressionAdviceMap } from '@/model/workouts/advice/exerciseAdvice';
import { previousSetsForExercise } from '@/model/workouts/history/previousSets';
import { planOfSets } from '@/model/workouts/sets/normalizePlan';
import { roundWeight, stepReps } from '@/model/workouts/sets/planEdits';
import type { ClientSession, ExerciseInSession, WorkoutRecords } from '@/model/workouts/workoutRecords';

type Advice = Pick<ExerciseAdvice, 'kind' | 'suggestedWeight' | 'suggestedReps' | 'explanation'>;
type LastSet = Pick<WorkoutSet, 'reps' | 'weight' | 'effort'>;

/** A working effort explains no change. */
const EFFORT_WORDS: Readonly<Partial<Record<Effort, string>>> = { 1: 'легко', 3: 'на пределе' };

/** Every set moves by as much as the advice differs from last time, so a pyramid stays a pyramid. */
export function adjustPlanByAdvice(plan: SetPlan, advice: Advice | undefined, last: LastSet | undefined): SetPlan {
  // The && chain yields undefined when either side is missing, which the next check treats like a
  // null change.
  const change = advice && last && advisedChange(advice, last);
  if (!change) return plan;
  const move = (set: PlannedSet): PlannedSet => {
    // The step is relative: advice of 10 after 12 repetitions is −2, so planned sets of 10 and 5
    // become 8 and 3, while a set of 2 stops at 1.
    if (change.of === 'reps') return { ...set, reps: stepReps(set.reps, change.by) };
    // A set without a weight stays without one, since there is nothing to add the difference to.
    // With +2.5, sets of 80 and 2 become 82.5 and 4.5.
    return set.weight === undefined ? set : { ...set, weight: roundWeight(set.weight + change.by) };
  };
  return planOfSets(plan.sets.map(move));
}

export function adjustPlanByHistory(records: WorkoutRecords, exercise: ExerciseInSession, plan: SetPlan): SetPlan {
  const advice = progressionAdviceMap(records, exercise, [exercise.exerciseId]).get(exercise.exerciseId);
  // The advice is measured against the final set of last time. With no earlier sets at(-1) is
  // undefined, and the plan passes through unchanged.
  return adjustPlanByAdvice(plan, advice, previousSetsForExercise(records, exercise).at(-1));
}

/** «↑ +2,5 кг: в прошлый раз 80 × 10 — легко» */
export function planHintText(advice: Advice | undefined, last: LastSet | undefined): string | null {
  const change = advice && last && advisedChange(advice, last);
  if (!change) return null;
  const amount = `${formatDecimalComma(Math.abs(change.by))} ${change.of === 'weight' ? 'кг' : 'повт.'}`;
  const done = last.weight === undefined ? `${last.reps} повт.` : `${formatDecimalComma(last.weight)} × ${last.reps}`;
  // Effort 2 has no word here, so the hint falls back to the advice's own explanation after a full
  // stop.
  const effort = EFFORT_WORDS[last.effort];
  const reason = effort ? `${done} — ${effort}` : `${done}. ${advice.explanation}`;
  return `${change.by > 0 ? '↑ +' : '↓ −'}${amount}: в прошлый раз ${reason}`;
}

export function countPlanHints(
  records: WorkoutRecords,
  session: ClientSession,
  exerciseIds: readonly string[],
): number {
  const advice = progressionAdviceMap(records, session, exerciseIds);
  // The hint text serves as the test: null is dropped and a non-empty text is counted. Each
  // exercise id replaces the one in the session object for the lookup of its previous sets.
  return exerciseIds.filter((exerciseId) =>
    planHintText(advice.get(exerciseId), previousSetsForExercise(records, { ...session, exerciseId }).at(-1)),
  ).length;
}

/** None when today is to be like last time. */
function advisedChange(advice: Advice, last: LastSet): { of: 'weight' | 'reps'; by: number } | null {
  switch (advice.kind) {
    case 'keep':
      return null;
    case 'adjustReps':
      return advice.suggestedReps === last.reps ? null : { of: 'reps', by: advice.suggestedReps - last.reps };
    case 'increase':
    case 'reduce': {
      if (advice.suggestedWeight === undefined || last.weight === undefined) return null;
      // Rounding comes before the comparison with zero, so a remainder of floating point
      // arithmetic does not count as a change. 13.6 after 16.1 gives −2.5.
      const by = roundWeight(advice.suggestedWeight - last.weight);
      return by === 0 ? null : { of: 'weight', by };
    }
  }
}
