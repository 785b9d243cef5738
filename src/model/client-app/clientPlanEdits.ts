/**
 * The client never writes the coach's rows. He changes a plan with executions of his own, at most one for each
 * exercise: one that removes it, one that stands in for another, or one with sets of its own.
 */
import { defined } from '@/core/fields';
import type { Exercise } from '@/model/records/exercise';
import type { PlannedSet, SetPlan } from '@/model/records/setPlan';
import type { ExerciseExecution } from '@/model/records/workout';
import { exerciseTraits } from '@/model/workouts/console/exerciseTraits';
import type { MarkChange } from '@/model/workouts/marks/markChanges';
import { sessionExecutions } from '@/model/workouts/session/executions';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { defaultExercisePlan, hasPlannedSets, planFromWorkoutSets } from '@/model/workouts/sets/setPlans';
import { type ClientPlanExercise, plannedSetAt, planRowFromExecution } from './sessionPlan';

interface EditedPlan {
  readonly exercises: readonly ClientPlanExercise[];
  readonly removed: readonly ClientPlanExercise[];
}

export function applyClientPlanEdits(
  planned: readonly ClientPlanExercise[],
  sessionId: string,
  executions: readonly ExerciseExecution[],
  nameOf: (execution: ExerciseExecution) => string,
): EditedPlan {
  const own = sessionExecutions(executions, sessionId).filter(isRecordedByClient);
  const kept = own.filter((row) => !row.skippedReason);
  const setPlans = kept.filter((row) => !row.substitutedForExerciseId).filter(hasPlannedSets);
  const exercises: ClientPlanExercise[] = [];
  const removed: ClientPlanExercise[] = [];
  const seen = new Set<string>();

  for (const row of planned) {
    const removal = own.find(({ exerciseId, skippedReason }) => skippedReason && exerciseId === row.exerciseId);
    const substitute = kept.find(({ substitutedForExerciseId }) => substitutedForExerciseId === row.exerciseId);
    const clientRow = substitute ?? setPlans.find(({ exerciseId }) => exerciseId === row.exerciseId);
    seen.add(row.exerciseId).add(clientRow?.exerciseId ?? row.exerciseId);
    if (removal) removed.push({ ...row, clientRow: removal });
    else if (!clientRow) exercises.push(row);
    else {
      exercises.push({
        ...row,
        ...(hasPlannedSets(clientRow) && setsOfBoth(row, clientRow.plan, clientRow === substitute)),
        ...(substitute && { exerciseId: substitute.exerciseId, name: nameOf(substitute), replacedFrom: row.name }),
        clientRow,
      });
    }
  }
  for (const clientRow of setPlans.filter(({ exerciseId }) => !seen.has(exerciseId))) {
    exercises.push({ ...planRowFromExecution(clientRow, nameOf(clientRow)), clientRow, addedByClient: true });
  }
  return { exercises, removed };
}

/**
 * The coach may change his sets after she has added hers, so hers count only beyond them, and repeat his last one.
 * A substitute is all hers.
 */
function setsOfBoth(planned: ClientPlanExercise, { sets }: SetPlan, isSubstitute: boolean) {
  const ofCoach = isSubstitute ? [] : plannedSetsOfRow(planned);
  const last = ofCoach.at(-1);
  const plannedSets = [...ofCoach, ...sets.slice(ofCoach.length).map((set) => (last ? setAfter(last) : set))];
  return { sets: plannedSets.length, plannedSets };
}

/** An added set repeats the one before it, but not its drops. */
function setAfter({ reps, weight, cardio }: PlannedSet): PlannedSet {
  return defined({ reps, weight, cardio });
}

/** What the coach planned in the row's place. */
export function plannedExerciseId({ clientRow, exerciseId }: ClientPlanExercise): string {
  return clientRow?.substitutedForExerciseId ?? exerciseId;
}

export interface EditedSession {
  readonly sessionId: string;
  /** Of this session, of both sides. */
  readonly executions: readonly ExerciseExecution[];
  /** Ids for a new row of this exercise, the better one first. */
  readonly idsFor: (exerciseId: string) => readonly [string, string];
  readonly library: readonly Exercise[];
  /** What the client did the last time that he did this exercise. */
  readonly lastSetsOf: (exerciseId: string) => readonly PlannedSet[];
}

type RowFields = Omit<ExerciseExecution, 'id' | 'sessionId' | 'recordedBy'>;

export function replaceExerciseEdit(row: ClientPlanExercise, index: number, exerciseId: string, at: EditedSession) {
  if (exerciseId === row.clientRow?.substitutedForExerciseId) return restoreExerciseEdit(row, at);
  const inPlaceOf = { substitutedForExerciseId: plannedExerciseId(row), programExerciseId: row.entryId };
  const fields = { exerciseId, exerciseIndex: index, plan: { sets: setsOfSubstitute(row, exerciseId, at) } };
  return edit(at, row.clientRow, { ...fields, ...(!row.addedByClient && inPlaceOf) });
}

/** As he did it last time, else as planned without the other exercise's weight. Minutes are the same on every machine. */
function setsOfSubstitute(row: ClientPlanExercise, exerciseId: string, at: EditedSession): readonly PlannedSet[] {
  const planned = plannedSetsOfRow(row);
  const old = exerciseTraits(at.library, row.exerciseId);
  const chosen = exerciseTraits(at.library, exerciseId);
  const last = at.lastSetsOf(exerciseId);
  const usual = planFromWorkoutSets(last, chosen.cardio).sets;
  // Minutes must not become deadlifts, nor repetitions a plank.
  if (old.cardio !== chosen.cardio || isTimed(planned) !== isTimed(usual)) return usual;
  if (last.length === 0 || chosen.cardio) return planned.map(({ reps, cardio }) => defined({ reps, cardio }));
  return [...usual, ...planned.slice(usual.length).map((set) => setAfter(usual.at(-1) ?? set))];
}

function isTimed(sets: readonly PlannedSet[]): boolean {
  return sets.some((set) => set.cardio);
}

export function removeExerciseEdit(row: ClientPlanExercise, index: number, at: EditedSession) {
  const removal = { exerciseId: plannedExerciseId(row), exerciseIndex: index, programExerciseId: row.entryId };
  return edit(at, row.clientRow, row.addedByClient ? undefined : { ...removal, skippedReason: 'client' });
}

export function restoreExerciseEdit(removed: ClientPlanExercise, at: EditedSession) {
  return edit(at, removed.clientRow, undefined);
}

export function addExerciseEdit(exerciseId: string, rowCount: number, at: EditedSession) {
  return edit(at, undefined, { exerciseId, exerciseIndex: rowCount, plan: defaultExercisePlan(false) });
}

/** One set more than the row shows, which is more than was planned when the coach has logged further ones. */
export function addSetEdit(row: ClientPlanExercise, index: number, shownSets: number, at: EditedSession) {
  const planned = plannedSetsOfRow(row);
  const added = setAfter(planned.at(-1) ?? plannedSetAt(row, 0));
  const length = Math.max(planned.length, shownSets) + 1;
  const plan = { sets: Array.from({ length }, (_, place) => planned[place] ?? added) };
  const fields = row.clientRow ?? { exerciseId: row.exerciseId, exerciseIndex: index, programExerciseId: row.entryId };
  return edit(at, row.clientRow, { ...fields, plan });
}

function plannedSetsOfRow(row: ClientPlanExercise): readonly PlannedSet[] {
  return Array.from({ length: row.sets }, (_, index) => plannedSetAt(row, index));
}

/**
 * The server ignores a new row whose id is taken. So a row that the client's marks have left is rewritten, and the
 * id of one that the coach has taken over is avoided.
 */
function edit(at: EditedSession, previous: ExerciseExecution | undefined, fields: RowFields | undefined): MarkChange {
  const remove = previous ? [previous] : [];
  if (!fields) return { kind: 'exercises', remove, add: [] };
  const { sessionId, executions } = at;
  const rewritten = executions.find((row) => isRecordedByClient(row) && row.exerciseId === fields.exerciseId);
  const [usualId, spareId] = at.idsFor(fields.exerciseId);
  const id = rewritten?.id ?? (executions.some((row) => row.id === usualId) ? spareId : usualId);
  if (rewritten && rewritten.id !== previous?.id) remove.push(rewritten);
  return { kind: 'exercises', remove, add: [{ ...fields, id, sessionId, recordedBy: 'client' }] };
}
