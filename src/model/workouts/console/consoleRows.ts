import { sumOf } from '@/core/arithmetic';
import { defined, sameValue } from '@/core/fields';
import { compareText } from '@/core/text/compareText';
import type { PlannedSet, SetPlan } from '@/model/records/setPlan';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { memoized } from '@/model/slices/memoized';
import { REMOVED_BY_CLIENT } from '@/model/workouts/marks/markTexts';
import { isSetNotSkipped, setPlaces } from '@/model/workouts/session/sessionSets';
import { stepWeight } from '@/model/workouts/sets/planEdits';
import { DEFAULT_REPS } from '@/model/workouts/sets/setPlans';
import { formatSetCount, formatSetText } from '@/model/workouts/sets/setTexts';

/** So much heavier than the set before it is a working set after a warm-up. */
const STEP_FROM_WARM_UP = 1.4;

type ConsoleTile = PlannedSet &
  ({ readonly status: 'done'; readonly set: WorkoutSet } | { readonly status: 'next'; readonly set?: undefined });

type PlacesOf = (sets: readonly WorkoutSet[], planned: number) => readonly (WorkoutSet | null)[];

/** One exercise of a running workout: what is done of it, and what is still planned. */
export interface ConsoleExerciseRow {
  readonly execution: ExerciseExecution;
  readonly sets: readonly WorkoutSet[];
  readonly tiles: readonly ConsoleTile[];
  readonly planned: number;
  readonly finished: boolean;
  /** On his phone, and nothing was done in it since. */
  readonly removedByClient: boolean;
}

/** The sets are those of the session, not the whole slice. For one that is held, `finalPlaces` lays out the tiles. */
export function buildConsoleRows(
  executions: readonly ExerciseExecution[],
  sessionSets: readonly WorkoutSet[],
  placesOf: PlacesOf = setPlaces,
  removedByClient: ReadonlySet<string> = new Set(),
): ConsoleExerciseRow[] {
  return executions.map((execution) => {
    const { sessionId, exerciseId } = execution;
    const own = sessionSets.filter((set) => set.sessionId === sessionId && set.exerciseId === exerciseId);
    const row = rowOf(placesOf, execution, ...inSetOrder(own));
    return own.length === 0 && removedByClient.has(exerciseId) ? removedRow(row) : row;
  });
}

/** A row keeps its identity while nothing of it changes, so that a mark redraws one card only. */
const rowOf = memoized(
  (placesOf: PlacesOf, execution: ExerciseExecution, ...sets: WorkoutSet[]): ConsoleExerciseRow => {
    const { plan } = execution;
    const planned = plan?.sets.length ?? 0;
    const carry = execution.addedDuringWorkout === true;
    const tiles = placesOf(sets, planned).map((set, position): ConsoleTile => {
      if (set) return { ...loadOf(set), status: 'done', set };
      const ahead = carry ? nextSetInitialValues(plan, sets, position, carry) : plan?.sets[position];
      return { reps: DEFAULT_REPS, ...ahead, status: 'next' };
    });
    const finished = execution.completedManually === true || (planned > 0 && sets.length >= planned);
    return { execution, sets, tiles, planned, finished, removedByClient: false };
  },
);

const removedRow = memoized(
  (row: ConsoleExerciseRow): ConsoleExerciseRow => ({ ...row, finished: true, removedByClient: true }),
);

export function inSetOrder(sets: readonly WorkoutSet[]): WorkoutSet[] {
  return sets.toSorted((a, b) => a.setIndex - b.setIndex || compareText(a.completedAt, b.completedAt));
}

/** The numbers of a set, without anything else that the record holds. */
export function loadOf({ reps, weight, drops, cardio }: PlannedSet): PlannedSet {
  return defined({ reps, weight, drops: drops?.length ? drops : undefined, cardio });
}

/** The place of the set to do next: the first that is open, else one more. */
export function nextPosition({ tiles }: ConsoleExerciseRow): number {
  const open = tiles.findIndex(({ status }) => status === 'next');
  return open < 0 ? tiles.length : open;
}

/**
 * The plan with the numbers that are offered by now, and with what was done in the places of the done sets. A number
 * that is written into it is offered as it stands: nothing is left to move it by.
 */
export function planAsOffered(
  { plan, addedDuringWorkout }: ExerciseExecution,
  sets: readonly WorkoutSet[],
  position = 0,
): SetPlan {
  // A set that was done beyond the plan is a place before the written one, too.
  const length = Math.max(plan?.sets.length ?? 0, position);
  return {
    sets: Array.from({ length }, (_, place) => nextSetInitialValues(plan, sets, place, addedDuringWorkout)),
  };
}

/**
 * The numbers that the panel offers. A set done 5 kg heavier than planned makes the next ones 5 kg heavier too;
 * with `carry` the last set is repeated where the plan says the same again, or where its first sets were left out.
 */
export function nextSetInitialValues(
  plan: SetPlan | undefined,
  sets: readonly WorkoutSet[],
  position: number,
  carry = false,
): PlannedSet {
  const planned = plan?.sets ?? [];
  const before = setPlaces(inSetOrder(sets), planned.length).slice(0, position + 1);
  const place = before.findLastIndex((set) => set !== null && isSetNotSkipped(set));
  if (carry && place >= 0 && place < position - 1) {
    // The sets in between will be done as they are offered.
    const between = nextSetInitialValues(plan, sets, position - 1, carry);
    return valuesAfter(between, planned, position - 1, position, carry);
  }
  return valuesAfter(before[place] ?? undefined, planned, place, position, carry);
}

/**
 * What is planned at `position`, moved as `last`, done at `place`, was moved from its own plan: in weight, or from
 * repetitions to time and back.
 */
export function valuesAfter(
  last: PlannedSet | undefined,
  plan: readonly PlannedSet[],
  place: number,
  position: number,
  carry = false,
): PlannedSet {
  const { [place]: own, [position]: planned } = plan;
  if (!last) return planned ? loadOf(planned) : { reps: DEFAULT_REPS };
  const lifted = last.weight ?? 0;
  const isSwitched = Boolean(last.cardio) !== Boolean(own?.cardio);
  const plannedThen = position > place && isNextOneLifted(lifted, plan, place, carry) ? plan[place + 1] : own;
  const isRepeated = !planned || (carry && sameValue(planned, plannedThen));
  if (isRepeated || (isSwitched && Boolean(last.cardio) !== Boolean(planned.cardio))) {
    return last.cardio ? defined({ reps: 0, weight: last.weight, cardio: last.cardio }) : loadOf(last);
  }
  // Between a set that is planned with a weight and one without there is no step: 121 kg in place of 120 are no 1 kg.
  const isStep = (plannedThen?.weight === undefined) === (planned.weight === undefined);
  const shift = plannedThen && isStep ? lifted - (plannedThen.weight ?? 0) : 0;
  return shift === 0 ? loadOf(planned) : defined({ ...loadOf(planned), weight: stepWeight(planned.weight, shift) });
}

/** Whoever is warm leaves the first sets out: what he has lifted is nearer to the next one, and no step from them. */
function isNextOneLifted(lifted: number, plan: readonly PlannedSet[], place: number, carry: boolean): boolean {
  const [own, next, later = 0] = [place, place + 1, place + 2].map((at) => plan[at]?.weight);
  if (!own || !next || Math.abs(lifted - next) >= Math.abs(lifted - own)) return false;
  // A pyramid rises further: whoever begins it heavier goes on from there.
  return carry || (next >= own * STEP_FROM_WARM_UP && later <= next);
}

export function setSubtitle(position: number, planned: number, previous?: PlannedSet): string {
  const place = position < planned ? `Подход ${position + 1} из ${planned}` : `Подход ${position + 1}`;
  return previous ? `${place} · прошлый раз ${formatSetText(previous)}` : place;
}

export function exerciseCountText({ finished, planned, sets, removedByClient }: ConsoleExerciseRow): string {
  if (removedByClient) return REMOVED_BY_CLIENT;
  if (finished) return 'готово';
  return planned > 0 ? '' : formatSetCount(sets.length);
}

/** From 0 to 1. Without a plan the end is unknown, and a begun exercise counts as half done. */
export function exerciseProgress({ finished, planned, sets, removedByClient }: ConsoleExerciseRow): number {
  if (removedByClient) return 0;
  if (finished) return 1;
  if (planned === 0) return sets.length > 0 ? 0.5 : 0;
  return Math.min(1, sets.length / planned);
}

/** Done as planned, so that its card has nothing more to say and may fold. */
export function isExerciseComplete({ planned, sets }: ConsoleExerciseRow): boolean {
  return planned > 0 && sets.length >= planned && sets.every(isSetNotSkipped);
}

export function remainingPlannedSets(rows: readonly ConsoleExerciseRow[]): number {
  return sumOf(rows, ({ finished, planned, sets }) => (finished ? 0 : Math.max(0, planned - sets.length)));
}

/** The set to compare with: last time's at the same position, else its last. */
export function previousSetAt<T>(previousSets: readonly T[], position: number): T | undefined {
  return previousSets[position] ?? previousSets.at(-1);
}
