/*
 * Turns held sessions and the client's own workouts into one flat list of set rows for a period.
 * Both kinds are first brought to one shape with a text key, then sorted together, numbered and
 * flattened, so a workout's number depends on its place among all the workouts chosen. Figures for
 * a single set come from figuresOf, whichever kind of workout it belongs to.
 */
import { compareText } from '@/core/text/compareText';
import type { PlannedSet } from '@/model/records/setPlan';
import type { LocalDate } from '@/model/records/values';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { setTonnage } from '@/model/workouts/session/volume';
import { type ExportBundle, type ExportPeriod, inPeriod } from './exportSource';
import { namedSets } from './namedSets';

export interface ExportSetRow {
  readonly date: LocalDate;
  readonly kind: 'С тренером' | 'Прежний тренер' | 'Своя';
  readonly exercise: string;
  /** Counted from 1, as `workoutNo` is. */
  readonly set: number;
  readonly weight: number | null;
  readonly reps: number | null;
  readonly tonnage: number | null;
  readonly minutes: number | null;
  readonly km: number | null;
  readonly workoutNo: number;
}

/** One row for each performed set, workout by workout; own workouts come last on their day. */
export function exportSets(bundle: ExportBundle, period: ExportPeriod): ExportSetRow[] {
  const withCoach = bundle.sessions
    .filter(
      ({ clientId, status, date }) => clientId === bundle.clientId && isHeldStatus(status) && inPeriod(date, period),
    )
    .map(({ id, date, time, fromPastCoach }) => ({
      key: `${date} ${time} ${id}`,
      date,
      kind: fromPastCoach ? ('Прежний тренер' as const) : ('С тренером' as const),
      sets: namedSets(bundle, id).map(({ set, exerciseName = 'Упражнение', place }) =>
        figuresOf(exerciseName, place, set),
      ),
    }));
  // The hour 24:00 is later than any clock time, so the key 2025-03-04 24:00 sorts after
  // 2025-03-04 18:30. A set's position is taken before the undone ones are left out: if the second
  // of three was not done, the rows are numbered 1 and 3.
  const own = bundle.clientWorkouts
    .filter(({ date }) => inPeriod(date, period))
    .map(({ id, date, exercises }) => ({
      key: `${date} 24:00 ${id}`,
      date,
      kind: 'Своя' as const,
      sets: exercises.flatMap(({ name, sets }) =>
        sets.flatMap((set, at) => (set.done ? figuresOf(name, at, set) : [])),
      ),
    }));
  // Workouts without sets must go before the numbering, or workoutNo would have gaps. Number 1 is
  // the earliest workout of the period, not of the client's history.
  return [...withCoach, ...own]
    .filter(({ sets }) => sets.length > 0)
    .sort((a, b) => compareText(a.key, b.key))
    .flatMap(({ date, kind, sets }, at) => sets.map((set) => ({ ...set, date, kind, workoutNo: at + 1 })));
}

/**
 * Cardio fills only minutes and km, strength only weight, reps and tonnage; the rest is null. A
 * weight of 0 stays 0 but has no tonnage. Minutes keep one decimal: 100 seconds / 6 is 16.67,
 * rounded to 17, which gives 1.7.
 */
function figuresOf(exercise: string, place: number, set: PlannedSet) {
  const { cardio } = set;
  return {
    exercise,
    set: place + 1,
    weight: cardio ? null : (set.weight ?? null),
    reps: cardio ? null : set.reps,
    tonnage: cardio || !set.weight ? null : setTonnage(set),
    minutes: cardio?.durationSec === undefined ? null : Math.round(cardio.durationSec / 6) / 10,
    km: cardio?.distanceKm ?? null,
  };
}
