/*
 * Adds up how many sets a plan puts on each muscle and finds the big muscle groups that get no
 * direct work. The map built by computeMuscleLoad is what the grouping, the list of unloaded
 * muscles and the search for untrained groups read. That search also takes in the sets done during
 * the week before the session, and its names are then joined into a sentence. Which muscles an
 * exercise loads is asked through a function that the caller passes in, normally one made by
 * musclesInLibrary.
 */
import { addDays } from '@/core/dates/localDate';
import type { Exercise } from '@/model/records/exercise';
import type { Session } from '@/model/records/session';
import type { WorkoutSet } from '@/model/records/workout';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { byId, groupBy } from '@/model/slices/sliceIndex';
import { isSetNotSkipped, setsOfSession } from '@/model/workouts/session/sessionSets';
import { type ExerciseMuscles, exerciseMuscles } from './exerciseMuscles';
import { MUSCLES, type MuscleId } from './tables/muscleTable';

export type LoadLevel = 'primary' | 'secondary';

/**
 * A muscle has one level at a time, and its sets and exercises belong to that level alone.
 */
interface MuscleRecord {
  readonly muscle: MuscleId;
  readonly level: LoadLevel;
  readonly sets: number;
  readonly exerciseIds: readonly string[];
}

export type MuscleLoad = ReadonlyMap<MuscleId, MuscleRecord>;

/** Muscles that the very same exercises load. */
interface MuscleLoadGroup extends Pick<MuscleRecord, 'sets' | 'exerciseIds'> {
  readonly muscles: readonly MuscleId[];
}

type MusclesOf = (exerciseId: string) => ExerciseMuscles;

/**
 * Names are in lower case because they land inside a sentence, in this order. One trained muscle
 * is enough for its whole group.
 */
const WEEKLY_MUSCLE_GROUPS: readonly { readonly name: string; readonly muscles: readonly MuscleId[] }[] = [
  { name: 'грудь', muscles: ['chest'] },
  { name: 'спина', muscles: ['lats'] },
  { name: 'плечи', muscles: ['delts'] },
  { name: 'ноги', muscles: ['quads', 'hams', 'glutes'] },
];

/** An exercise that the library lacks is known by its id alone. */
export function musclesInLibrary(exercises: readonly Exercise[]): MusclesOf {
  return (id) => exerciseMuscles(byId(exercises).get(id) ?? { id, muscleGroup: '' });
}

/** A muscle that any exercise aims at counts only those exercises, not the ones in which it assists. */
export function computeMuscleLoad(
  entries: readonly { readonly exerciseId: string; readonly sets: number }[],
  musclesOf: MusclesOf,
): MuscleLoad {
  const load = new Map<MuscleId, MuscleRecord>();
  for (const { exerciseId, sets } of entries) {
    // Primary goes first, so a muscle that an exercise lists at both levels is counted once, as
    // primary.
    for (const level of ['primary', 'secondary'] as const) {
      for (const muscle of musclesOf(exerciseId)[level]) {
        const known = load.get(muscle);
        if (known?.level === 'primary' && level === 'secondary') continue;
        // A change from secondary to primary starts again from zero: 3 assisting sets followed by
        // 2 direct ones give 2, not 5. Together with the skip above this makes the result
        // independent of the order of the entries.
        const before = known?.level === level ? known : { sets: 0, exerciseIds: [] };
        // An exercise that occurs in two entries adds its sets twice but is named once.
        const exerciseIds = [...new Set([...before.exerciseIds, exerciseId])];
        load.set(muscle, { muscle, level, sets: before.sets + sets, exerciseIds });
      }
    }
  }
  return load;
}

/** Most sets first. */
export function groupMusclesByLoad(load: MuscleLoad, level: LoadLevel): MuscleLoadGroup[] {
  // Walking the table rather than the map keeps muscles in table order, however the plan is
  // ordered. Muscles without load drop out through the empty array.
  const records = MUSCLES.flatMap(({ id }) => load.get(id) ?? []).filter((record) => record.level === level);
  // The joined exercise ids are the key. Muscles loaded by the same exercises at the same level
  // have the same sets too, so the first record can speak for its group.
  return [...groupBy(records, ({ exerciseIds }) => exerciseIds.join()).values()]
    .map((same) => ({
      muscles: same.map(({ muscle }) => muscle),
      sets: same[0]?.sets ?? 0,
      exerciseIds: same[0]?.exerciseIds ?? [],
    }))
    .sort((a, b) => b.sets - a.sets);
}

/**
 * A muscle that merely assists counts as loaded here, whereas untrainedMuscleGroups asks for
 * primary work.
 */
export function unloadedMuscles(load: MuscleLoad): MuscleId[] {
  return MUSCLES.map(({ id }) => id).filter((id) => !load.has(id));
}

/** The big groups that neither this plan nor the week before it aims at. Without sets in that week nothing is claimed. */
export function untrainedMuscleGroups(
  load: MuscleLoad,
  session: Pick<Session, 'clientId' | 'date'>,
  sessions: readonly Session[],
  sets: readonly WorkoutSet[],
  musclesOf: MusclesOf,
): string[] {
  // The first day of the window counts and the day of the session doesn't: for 2026-03-10 it runs
  // from 2026-03-03 to 2026-03-09.
  const weekAgo = addDays(session.date, -7);
  const performed = sessionsOfClient(sessions, session.clientId)
    .filter(({ status, date }) => isHeldStatus(status) && date >= weekAgo && date < session.date)
    .flatMap(({ id }) => setsOfSession(sets, id).filter(isSetNotSkipped));
  if (performed.length === 0) return [];
  const lastWeek = new Set(performed.flatMap(({ exerciseId }) => musclesOf(exerciseId).primary));
  const isTrained = (muscle: MuscleId) => load.get(muscle)?.level === 'primary' || lastWeek.has(muscle);
  return WEEKLY_MUSCLE_GROUPS.filter(({ muscles }) => !muscles.some(isTrained)).map(({ name }) => name);
}

export function untrainedGroupsMessage(names: readonly string[]): string | null {
  if (names.length === 0) return null;
  // Three names become "Спина, плечи и ноги": commas between all but the last, which is joined by
  // "и". The first letter is raised afterwards.
  const listed = names.length === 1 ? names.join() : `${names.slice(0, -1).join(', ')} и ${names.at(-1)}`;
  return `${listed.charAt(0).toUpperCase()}${listed.slice(1)} без нагрузки. За прошлую неделю — тоже.`;
}
