import { defined } from '@/core/fields';
import { formatNumberRu } from '@/core/text/numbers';
import type { ProgramExercise } from '@/model/records/program';
import type { SetPlan } from '@/model/records/setPlan';
import { planSummary } from '@/model/workouts/sets/setPlans';
import { formatSetText } from '@/model/workouts/sets/setTexts';

/** The line under an entry's name: «3 × 10 · 60 кг · отдых 90с». */
export function programEntryLine(entry: ProgramExercise): string {
  const { sets, reps, weight, restSec, note } = entry;
  const summary = `${sets} × ${reps}${weight ? ` · ${formatNumberRu(weight, 2)} кг` : ''}`;
  const rest = `отдых\u00a0${formatNumberRu(restSec, 2)}с`;
  return [planSetsSummary(entry) ?? summary, rest, note].filter(Boolean).join(' · ');
}

/** Every set in words; null when the sets are all alike, and their number says it shorter. */
export function planSetsSummary({ plan }: ProgramExercise): string | null {
  const sets = plan?.sets ?? [];
  const texts = sets.map(formatSetText);
  return sets.some(({ cardio }) => cardio) || new Set(texts).size > 1 ? texts.join(' · ') : null;
}

interface EntryEdit {
  /** Null when the sets were left alone. */
  readonly changedPlan: SetPlan | null;
  readonly restSec: number;
  readonly note: string;
}

/** An older entry without a plan keeps its words, such as «8-12», until one of its sets is changed. */
export function editedProgramEntry(entry: ProgramExercise, { changedPlan, restSec, note }: EntryEdit): ProgramExercise {
  const { id, exerciseId } = entry;
  const plan = changedPlan ?? (entry.plan?.sets.length ? entry.plan : undefined);
  const { sets, reps, weight } = plan ? planSummary(plan) : entry;
  return defined({ id, exerciseId, sets, reps, weight, plan, restSec, note: note.trim() });
}
