import type { ProgramExercise } from '@/model/records/program';
import type { WorkoutSet } from '@/model/records/workout';
import { heldSessionsNewestFirst } from '@/model/sessions/heldSessions';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { removeById } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';
import { performedSets } from '@/model/workouts/session/sessionSets';
import { repsToPlan } from '@/model/workouts/sets/repRange';
import type { WorkoutRecords } from '@/model/workouts/workoutRecords';

type PlannedWeight =
  { readonly weight: number; readonly source: 'history' | 'plan' } | { readonly weight: null; readonly source: null };

/** What was done in the session itself is no plan for it: one done alone counts as held from its first mark. */
export function recordsBesides<Records extends WorkoutRecords>(records: Records, sessionId: string): Records {
  const session = byId(records.sessions).get(sessionId);
  if (!session || !isHeldStatus(session.status)) return records;
  return { ...records, sessions: removeById(records.sessions, sessionId) };
}

/**
 * The opening set of the last time that the client did the entry's exercise, in any held session. What stood in for
 * the entry does not count: the weight of a leg press is no weight for a squat.
 */
function latestHistorySet(
  records: WorkoutRecords,
  entry: ProgramExercise,
  clientId: string,
  accepts: (set: WorkoutSet) => boolean = () => true,
): WorkoutSet | undefined {
  for (const { id } of heldSessionsNewestFirst(records.sessions, clientId)) {
    const found = performedSets(records.workoutSets, id, entry.exerciseId).find(accepts);
    if (found) return found;
  }
  return undefined;
}

export function hasHistorySet(records: WorkoutRecords, entry: ProgramExercise, clientId: string): boolean {
  return latestHistorySet(records, entry, clientId) !== undefined;
}

/** A timed set of last time has no repetitions to plan by. It gives 0 where the program has no count either: «20 мин». */
export function plannedRepsFor(records: WorkoutRecords, entry: ProgramExercise, clientId: string): number {
  const last = latestHistorySet(records, entry, clientId)?.reps;
  return last || (repsToPlan(entry.reps) ?? last ?? 1);
}

export function plannedWeightFor(records: WorkoutRecords, entry: ProgramExercise, clientId: string): PlannedWeight {
  const lifted = historyWeight(records, entry, clientId);
  if (lifted !== undefined) return { weight: lifted, source: 'history' };
  return entry.weight === undefined ? { weight: null, source: null } : { weight: entry.weight, source: 'plan' };
}

/**
 * The weight of the set whose repetitions are planned. Where that has none, an older one stands in for it if the
 * exercise is usually done with weight, which was then just not written down: in most workouts, else in the first.
 */
function historyWeight(records: WorkoutRecords, entry: ProgramExercise, clientId: string): number | undefined {
  const latest = latestHistorySet(records, entry, clientId);
  if (!latest || hasWeight(latest)) return latest?.weight;
  const workouts = heldSessionsNewestFirst(records.sessions, clientId)
    .map(({ id }) => performedSets(records.workoutSets, id, entry.exerciseId))
    .filter((sets) => sets.length > 0)
    .map((sets) => sets.some(hasWeight));
  const withWeight = workouts.filter(Boolean).length;
  const isUsual = withWeight * 2 === workouts.length ? workouts.at(-1) : withWeight * 2 > workouts.length;
  return isUsual ? latestHistorySet(records, entry, clientId, hasWeight)?.weight : undefined;
}

function hasWeight({ weight }: WorkoutSet): boolean {
  return weight !== undefined;
}

export function plannedWeightValue(records: WorkoutRecords, entry: ProgramExercise, clientId: string): number | null {
  return plannedWeightFor(records, entry, clientId).weight;
}
