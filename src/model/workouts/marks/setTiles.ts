import type { LocalDate } from '@/model/records/values';
import type { WorkoutSet } from '@/model/records/workout';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { exerciseSetsInSession, isSetNotSkipped, setPlaces } from '@/model/workouts/session/sessionSets';

/** `setIndex` is the tile's place, and of an open tile also the index that its mark takes. */
export type SetTileState = { readonly setIndex: number } & (
  | { readonly state: 'client' | 'coach' | 'coach-skipped'; readonly setId: string }
  | { readonly state: 'none'; readonly setId: null }
);

type TilesByExercise = readonly (readonly SetTileState[])[];

/** Whose mark each tile shows. Where both have one, it is the coach's. */
export function setTileStates(
  sets: readonly WorkoutSet[],
  sessionId: string,
  exerciseId: string,
  plannedCount: number,
): SetTileState[] {
  const shown = exerciseSetsInSession(sets, sessionId, exerciseId);
  return setPlaces(shown, plannedCount).map((set, setIndex) => {
    if (!set) return { setIndex, state: 'none', setId: null };
    if (isRecordedByClient(set)) return { setIndex, state: 'client', setId: set.id };
    return { setIndex, state: isSetNotSkipped(set) ? 'coach' : 'coach-skipped', setId: set.id };
  });
}

/**
 * A group is the positions of one superset; it is gone through in rounds: A1, B1, A2, B2. First comes the one that is
 * under way, which `latest` belongs to, wherever it stands.
 */
export function nextUnmarkedSet(
  tiles: TilesByExercise,
  groups: readonly (readonly number[])[] = tiles.map((_, position) => [position]),
  latest = -1,
): { exercise: number; set: number } | null {
  const underWay = groups.filter((group) => group.includes(latest));
  for (const group of [...underWay, ...groups]) {
    const rounds = Math.max(0, ...group.map((exercise) => tiles[exercise]?.length ?? 0));
    for (let set = 0; set < rounds; set++) {
      const exercise = group.find((position) => tiles[position]?.[set]?.state === 'none');
      if (exercise !== undefined) return { exercise, set };
    }
  }
  return null;
}

export function countMarkedTiles(tiles: TilesByExercise): { marked: number; total: number } {
  const all = tiles.flat();
  return { marked: all.filter(({ state }) => state === 'client' || state === 'coach').length, total: all.length };
}

export function canMarkSessionOn(sessionDate: LocalDate, today: LocalDate): boolean {
  return sessionDate <= today;
}
