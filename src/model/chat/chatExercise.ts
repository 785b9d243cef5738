import { formatNumberRu } from '@/core/text/numbers';
import type { ExerciseSnapshot } from '@/model/records/message';
import type { PlannedSet } from '@/model/records/setPlan';
import { formatSetText } from '@/model/workouts/sets/setTexts';

/** «3 × 8-10 · 62,5 кг» */
export function formatExercisePlanShort({
  sets,
  reps,
  weight,
}: Pick<ExerciseSnapshot, 'sets' | 'reps' | 'weight'>): string {
  const volume = sets !== null && reps ? `${sets} × ${reps}` : reps;
  return [volume, weight !== null && `${formatNumberRu(weight, 3)} кг`].filter(Boolean).join(' · ');
}

/** Sets and repetitions say nothing about cardio, so such a plan is spelt out set by set. Null for any other. */
export function cardioPlanText(sets: readonly PlannedSet[] | undefined): string | null {
  return sets?.some((set) => set.cardio) ? sets.map((set) => formatSetText(set)).join(', ') : null;
}

/** A row of the client's plan, as a message quotes it. */
export function chatExerciseFromPlan(
  row: Omit<ExerciseSnapshot, 'restSec'> & { readonly plannedSets?: readonly PlannedSet[] },
): ExerciseSnapshot {
  const { name, sets, reps, weight } = row;
  const cardio = cardioPlanText(row.plannedSets);
  return cardio === null
    ? { name, sets, reps, weight, restSec: null }
    : { name, sets: null, reps: cardio, weight: null, restSec: null };
}
