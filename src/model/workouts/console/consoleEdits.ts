import { defined, sameValue } from '@/core/fields';
import type { PlannedSet, SetPlan } from '@/model/records/setPlan';
import type { Instant } from '@/model/records/values';
import type { Effort, WorkoutSet } from '@/model/records/workout';
import { planOfSets } from '@/model/workouts/sets/normalizePlan';
import { appendPlanSet, removePlanSet } from '@/model/workouts/sets/planEdits';
import { cardioOf } from '@/model/workouts/sets/setTexts';
import { loadOf, valuesAfter } from './consoleRows';

/** What the buttons of the set panel hand back. */
export interface SetPanelValues extends PlannedSet {
  readonly effort: Effort;
  readonly techniqueIssue: boolean;
}

/** A set that is not done yet starts at a working effort. */
export function unloggedSetValues(set: PlannedSet): SetPanelValues {
  return { ...loadOf(set), effort: 2, techniqueIssue: false };
}

export function loggedSetValues(set: WorkoutSet): SetPanelValues {
  return { ...loadOf(set), effort: set.effort, techniqueIssue: set.techniqueStatus === 'issue' };
}

/** The values as fields of a logged set. */
export function setFieldsOf(values: SetPanelValues) {
  return {
    ...loadOf(values),
    effort: values.effort,
    techniqueStatus: values.techniqueIssue ? 'issue' : 'good',
  } as const;
}

/**
 * A set that is entered after the workout was finished doesn't make it longer. It comes right after the last one, so
 * that the console goes on with its exercise.
 */
export function momentOfForgottenSet(sets: readonly WorkoutSet[], now: Instant): Instant {
  const last = Math.max(...sets.map((set) => Date.parse(set.completedAt)));
  return Number.isFinite(last) ? new Date(last + 1).toISOString() : now;
}

/** Null when nothing differs. A mark of the client that the coach corrects becomes the coach's. */
export function editedSetPatch(set: WorkoutSet, values: SetPanelValues): WorkoutSet | null {
  const fields = setFieldsOf(values);
  if (sameValue(fields, setFieldsOf(loggedSetValues(set)))) return null;
  const { weight, drops, cardio, recordedBy, ...kept } = set;
  return { ...kept, ...fields };
}

/** One is counted in repetitions, the other in seconds. */
export function isMeasuredOtherwise(planned: PlannedSet | undefined, values: PlannedSet): boolean {
  return planned !== undefined && Boolean(cardioOf(planned)) !== Boolean(cardioOf(values));
}

/**
 * Also beyond the end of the plan. The gap is filled with valid sets, or saving would drop them again.
 * A switch between repetitions and time holds for the sets that follow, too.
 */
export function saveIntoPlan(plan: SetPlan | undefined, position: number, values: PlannedSet): SetPlan {
  const filler = defined({ reps: values.reps, weight: values.weight, cardio: values.cardio });
  const length = Math.max(plan?.sets.length ?? 0, position + 1);
  const switched = isMeasuredOtherwise(plan?.sets[position], values);
  const sets = Array.from({ length }, (_, index) => {
    const planned = plan?.sets[index] ?? filler;
    const follows = switched && index > position && isMeasuredOtherwise(planned, values);
    return index === position || follows ? loadOf(values) : planned;
  });
  return { sets };
}

/** What is written for a set moves the later ones as if it were done, but for those that were written with it. */
export function moveLaterSets(written: SetPlan, position: number, offered: SetPlan): SetPlan {
  const sets = [...written.sets];
  for (let place = position + 1; place < sets.length; place++) {
    if (sets[place] === offered.sets[place])
      sets[place] = valuesAfter(sets[place - 1], offered.sets, place - 1, place, true);
  }
  return { sets };
}

/** Null for a position that is logged already or lies outside the plan. */
export function removePlannedSet(plan: SetPlan | undefined, logged: number, position: number): SetPlan | null {
  return plan && position >= logged && position < plan.sets.length ? removePlanSet(plan, position) : null;
}

export function isOnlyPlannedSet(plan: SetPlan | undefined, logged: number): boolean {
  return logged === 0 && plan?.sets.length === 1;
}

/** One set more than is planned or done, whichever is more. */
export function planWithOneMoreSet(plan: SetPlan | undefined, logged: readonly PlannedSet[]): SetPlan {
  const planned = plan?.sets ?? [];
  const beyond = logged.slice(planned.length).map((set) => ({ ...loadOf(set), reps: Math.max(1, set.reps) }));
  return appendPlanSet(planOfSets([...planned, ...beyond]));
}
