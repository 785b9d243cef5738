import { mergeBodyGoalsFromServer, normalizeBodyGoal, withBodyGoal, withoutBodyGoal } from '@/model/goals/bodyGoals';
import {
  mergeExerciseGoalsFromServer,
  normalizeExerciseGoal,
  withExerciseGoal,
  withoutExerciseGoal,
} from '@/model/goals/exerciseGoals';
import type { BodyCompositionGoal, ExerciseGoal } from '@/model/records/goal';
import type { Instant, Money, Month } from '@/model/records/values';
import { appended, without } from '@/model/slices/listEdits';
import { type Effects, UNCHANGED } from './effect';

export const goalEffects = {
  SET_COACH_MONTH_GOAL: (
    { coachMonthGoals },
    { month, amount, updatedAt }: { month: Month; amount: Money | null; updatedAt: Instant },
  ) => ({
    coachMonthGoals: appended(
      without(coachMonthGoals, (goal) => goal.month === month),
      amount === null ? [] : [{ month, amount, updatedAt }],
    ),
  }),

  SET_BODY_COMPOSITION_GOAL: ({ bodyCompositionGoals }, typed: BodyCompositionGoal) => {
    const goal = normalizeBodyGoal(typed);
    return goal ? { bodyCompositionGoals: withBodyGoal(bodyCompositionGoals, goal) } : UNCHANGED;
  },

  REMOVE_BODY_COMPOSITION_GOAL: (
    { bodyCompositionGoals },
    { clientId, metric }: Pick<BodyCompositionGoal, 'clientId' | 'metric'>,
  ) => ({
    bodyCompositionGoals: withoutBodyGoal(bodyCompositionGoals, clientId, metric),
  }),

  REPLACE_BODY_COMPOSITION_GOALS: ({ bodyCompositionGoals }, incoming: readonly BodyCompositionGoal[]) => ({
    bodyCompositionGoals: mergeBodyGoalsFromServer(bodyCompositionGoals, incoming),
  }),

  SET_EXERCISE_GOAL: ({ exerciseGoals }, typed: ExerciseGoal) => {
    const goal = normalizeExerciseGoal(typed);
    return goal ? { exerciseGoals: withExerciseGoal(exerciseGoals, goal) } : UNCHANGED;
  },

  REMOVE_EXERCISE_GOAL: (
    { exerciseGoals },
    { clientId, exerciseId }: Pick<ExerciseGoal, 'clientId' | 'exerciseId'>,
  ) => ({
    exerciseGoals: withoutExerciseGoal(exerciseGoals, clientId, exerciseId),
  }),

  REPLACE_EXERCISE_GOALS: ({ exerciseGoals }, incoming: readonly ExerciseGoal[]) => ({
    exerciseGoals: mergeExerciseGoalsFromServer(exerciseGoals, incoming),
  }),
} satisfies Effects;
