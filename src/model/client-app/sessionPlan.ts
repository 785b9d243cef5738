/** What the coach has planned for a session, as the client sees it. */
import { defined } from '@/core/fields';
import type { ProgramDay, ProgramExercise } from '@/model/records/program';
import type { Session } from '@/model/records/session';
import type { PlannedSet, SetPlan } from '@/model/records/setPlan';
import type { ExerciseExecution } from '@/model/records/workout';
import { previousHeldSessions } from '@/model/sessions/heldSessions';
import { findById } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';
import { executionName } from '@/model/workouts/console/coachExecutions';
import { planAsOffered } from '@/model/workouts/console/consoleRows';
import { previousSetsForExercise } from '@/model/workouts/history/previousSets';
import { hasHistorySet, plannedRepsFor, plannedWeightFor } from '@/model/workouts/prefill/plannedValues';
import { orderedSessionExecutions } from '@/model/workouts/session/executions';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { programDayOfSession } from '@/model/workouts/session/sessionReport';
import { exerciseSetsInSession } from '@/model/workouts/session/sessionSets';
import { normalizeCardioMetrics } from '@/model/workouts/sets/cardio';
import { DEFAULT_REPS, hasPlannedSets, planFromProgramEntry, planOfEqualSets } from '@/model/workouts/sets/setPlans';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import { UNNAMED_EXERCISE } from '@/model/workouts/workoutRecords';
import type { ClientBundle } from './clientBundle';

type PlanRecords = Pick<ClientBundle, 'programs' | 'exercises' | 'sessions' | 'exerciseExecutions' | 'workoutSets'>;

export interface ClientPlanExercise {
  readonly entryId: string;
  readonly exerciseId: string;
  readonly name: string;
  readonly sets: number;
  /** In words: «8», «8-12», «10/8/6». */
  readonly reps: string;
  readonly note: string;
  readonly weight: number | null;
  readonly weightSource: 'history' | 'plan' | null;
  readonly targetReps: number;
  /** Where the plan names each set. */
  readonly plannedSets?: readonly PlannedSet[];
  /** The name of the planned exercise that the client does this one in place of. */
  readonly replacedFrom?: string;
  /** The client's own edit that stands behind the row. */
  readonly clientRow?: ExerciseExecution;
  readonly addedByClient?: true;
}

type SetsInRow = Pick<ClientPlanExercise, 'sets' | 'reps' | 'weight' | 'plannedSets'>;

export type MissingPlan =
  | { readonly kind: 'not-planned' | 'program-unavailable' | 'plan-changed' }
  | { readonly kind: 'empty-day'; readonly programName: string; readonly dayName: string };

type ClientSessionPlan =
  | MissingPlan
  | {
      readonly kind: 'plan';
      readonly programName: string | null;
      readonly dayName: string | null;
      readonly exercises: readonly ClientPlanExercise[];
    };

/** What the coach has planned for this very session wins over its program day. */
export function clientSessionPlan(session: Session, records: PlanRecords): ClientSessionPlan {
  const namesDay = Boolean(session.programId && session.dayId);
  const { program, day } = programDayOfSession(namesDay ? records.programs : [], session);
  const planned = coachPlanRows(session.id, records);
  if (planned.length > 0) {
    const exercises = planned.map((row) => ({ ...row, note: programNote(day, row) }));
    return { kind: 'plan', programName: program?.name ?? null, dayName: day?.name ?? null, exercises };
  }
  if (!namesDay) return { kind: 'not-planned' };
  if (!program) return { kind: 'program-unavailable' };
  if (!day) return { kind: 'plan-changed' };
  const names = { programName: program.name, dayName: day.name };
  if (day.exercises.length === 0) return { kind: 'empty-day', ...names };
  // A session that he does alone counts as held from its first mark, and must not become its own last time.
  const today: Session = { ...session, status: 'planned' };
  const earlier = { ...records, sessions: [today, ...previousHeldSessions(records.sessions, session)] };
  return { kind: 'plan', ...names, exercises: day.exercises.map((entry) => entryRow(entry, session, earlier)) };
}

/**
 * What the day says about the exercise. A day may have it twice, with a note for each: a row that doesn't know its entry
 * has its place among the rows of the exercise.
 */
export function programNote(
  day: ProgramDay | undefined,
  row: { readonly exerciseId: string; readonly entryId?: string; readonly place?: number },
): string {
  const { exerciseId, entryId = '', place = 0 } = row;
  const entries = day?.exercises.filter((entry) => entry.exerciseId === exerciseId) ?? [];
  return (findById(entries, entryId) ?? entries[place])?.note ?? '';
}

/** Only what he has planned for the session itself. */
export function coachPlanRows(
  sessionId: string,
  records: Pick<PlanRecords, 'exercises' | 'exerciseExecutions' | 'workoutSets'>,
): ClientPlanExercise[] {
  const ofCoach = executionsOfSession(records.exerciseExecutions, sessionId).filter((row) => !isRecordedByClient(row));
  return orderedSessionExecutions(ofCoach, sessionId)
    .filter(hasPlannedSets)
    .map((row) => {
      // One that was added during the workout repeats its last set, here as on the coach's phone.
      const sets = row.addedDuringWorkout && exerciseSetsInSession(records.workoutSets, sessionId, row.exerciseId);
      const plan = sets ? planAsOffered(row, sets) : row.plan;
      return planRowFromExecution({ ...row, plan }, executionName(row, records.exercises));
    });
}

export function planRowFromExecution(
  { id, exerciseId, programExerciseId, plan }: ExerciseExecution & { readonly plan: SetPlan },
  name: string,
): ClientPlanExercise {
  const targetReps = plan.sets[0]?.reps ?? DEFAULT_REPS;
  const entryId = programExerciseId ?? id;
  return { entryId, exerciseId, name, note: '', weightSource: null, targetReps, ...setsInRow(plan) };
}

function setsInRow({ sets }: SetPlan): SetsInRow {
  const { reps = DEFAULT_REPS, weight = null } = sets[0] ?? {};
  return {
    sets: sets.length,
    reps: sets.every((set) => set.reps === reps) ? String(reps) : sets.map((set) => set.reps).join('/'),
    weight: sets.every((set) => set.weight === weight) ? weight : null,
    plannedSets: sets,
  };
}

export function plannedSetAt({ plannedSets, targetReps, weight }: ClientPlanExercise, setIndex: number): PlannedSet {
  return plannedSets?.[setIndex] ?? defined({ reps: targetReps, weight: weight ?? undefined });
}

/** As the program has them, whatever the client has lifted since. */
export function programSetsOf(entry: ProgramExercise): SetsInRow {
  const { sets, reps, weight = null } = entry;
  return hasPlannedSets(entry) ? setsInRow(entry.plan) : { sets, reps, weight, ...cardioSetsOf(entry) };
}

/** Sets and repetitions say nothing about cardio («1 × 0») or a time («45 сек»), so such an entry names its sets. */
function cardioSetsOf(entry: ProgramExercise): Pick<ClientPlanExercise, 'plannedSets'> {
  const { sets } = planFromProgramEntry(entry);
  return sets.some((set) => set.cardio) ? { plannedSets: sets } : {};
}

/**
 * Where the program names no time and no other value, last time's go on: a plank that was held by the clock. One hang
 * after sets of pull-ups makes no plank of them.
 */
export function lastCardioSetsOf(
  entry: ProgramExercise,
  session: Session,
  records: Pick<PlanRecords, 'sessions' | 'workoutSets'>,
  weight: number | null,
) {
  if (planFromProgramEntry(entry).sets.some(hasCardioValues)) return undefined;
  const exercise = { sessionId: session.id, clientId: session.clientId, exerciseId: entry.exerciseId };
  const done = previousSetsForExercise(records, exercise);
  const last = done.at(-1);
  if (!last || !hasCardioValues(last) || done.filter(hasCardioValues).length * 2 < done.length) return undefined;
  const { sets } = planOfEqualSets(entry.sets, defined({ reps: 0, weight: weight ?? undefined, cardio: last.cardio }));
  return { plannedSets: sets };
}

function hasCardioValues({ cardio }: PlannedSet): boolean {
  return normalizeCardioMetrics(cardio) !== undefined;
}

function entryRow(entry: ProgramExercise, session: Session, records: PlanRecords): ClientPlanExercise {
  const { clientId } = session;
  const { id: entryId, exerciseId, sets, reps, note } = entry;
  const { weight, source: weightSource } = plannedWeightFor(records, entry, clientId);
  const name = byId(records.exercises).get(exerciseId)?.name ?? UNNAMED_EXERCISE;
  const targetReps = plannedRepsFor(records, entry, clientId);
  // Once he has done the exercise, it is planned by what he did, here as on the coach's phone.
  const planned = hasHistorySet(records, entry, clientId)
    ? { sets, reps, weight, ...(lastCardioSetsOf(entry, session, records, weight) ?? cardioSetsOf(entry)) }
    : programSetsOf(entry);
  return { entryId, exerciseId, name, note, weightSource, targetReps, ...planned };
}
