/*
 * Puts together what a finished or running session shows: its exercises with their plans, sets and
 * status, its reminders, its volume and the change against another session. `buildSessionReport`
 * gathers the rows of the session once and hands them to `reportExercise` for each execution left
 * after merging duplicates; only then does it drop those that were replaced without a trace. The
 * history uses the same volume metrics, so its figures agree with those behind the comparison.
 * Everything is derived from the records passed in, and none of them is changed.
 */
import { toLocalDateString } from '@/core/dates/localDate';
import { HOUR_MS, MINUTE_MS } from '@/core/dates/timeOfDay';
import { defined } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import type { Program, ProgramDay, ProgramExercise } from '@/model/records/program';
import type { Session } from '@/model/records/session';
import type { ExerciseExecution, TrainingReminder, WorkoutSet } from '@/model/records/workout';
import { previousComparableSession, previousHeldSessions } from '@/model/sessions/heldSessions';
import { byId, NONE } from '@/model/slices/sliceIndex';
import { applyEntryOverride, findEntryOverride } from '@/model/workouts/sets/entryOverride';
import type { WorkoutRecords, WorkoutRows } from '@/model/workouts/workoutRecords';
import {
  dedupeExecutions,
  type ExecutionStatus,
  executionStatus,
  isExecutionReplaced,
  sessionExecutions,
} from './executions';
import { type ReminderStatus, reminderStatus } from './reminders';
import { exerciseSetsInSession, isSetNotSkipped, setsOfSession } from './sessionSets';
import {
  type PairedExerciseIds,
  type SessionVolumeMetrics,
  sessionVolumeMetrics,
  totalSessionTonnage,
  type VolumeDelta,
  volumeDelta,
} from './volume';

/**
 * Stands in for a name that neither the exercise list nor the execution itself can supply.
 */
const DELETED_EXERCISE_TEXT = 'Упражнение удалено';
const DELETED_CLIENT_TEXT = 'Клиент удалён';

/** Sets further apart were entered afterwards, and their times say nothing about the workout. */
const LONGEST_WORKOUT_MS = 4 * HOUR_MS;

/** The client's application has no cards, reminders or overrides. */
export type ReportRecords = WorkoutRecords &
  Pick<AppState, 'programs' | 'exercises'> &
  Partial<Pick<AppState, 'clients' | 'trainingReminders' | 'sessionExerciseOverrides'>>;

interface ReportOptions {
  /**
   * An id that finds no session is treated like none at all: the previous comparable session is
   * taken.
   */
  readonly compareSessionId?: string | null | undefined;
  /**
   * Weights of these exercises count twice, as for a pair of dumbbells: 20 for 10 repetitions
   * gives 400.
   */
  readonly paired?: PairedExerciseIds;
}

export interface ReportReminder {
  readonly reminder: TrainingReminder;
  readonly status: ReminderStatus;
}

/**
 * The coach's and the client's rows of one exercise are separate items here and carry the same
 * sets. Adding up sets over the items would count them twice; `withClientEdits` joins such rows
 * first.
 */
export interface ReportExercise {
  readonly exerciseId: string;
  /**
   * The present name in the exercise list comes before the one kept with the execution.
   */
  readonly exerciseName: string;
  readonly exerciseIndex: number;
  readonly execution: ExerciseExecution;
  /** With the session's override laid over it. */
  readonly plannedEntry?: ProgramExercise;
  /** Only beside an override. */
  readonly originalEntry?: ProgramExercise;
  /**
   * Null when it replaces nothing; a replaced exercise that no longer exists gets the text for a
   * deleted one instead.
   */
  readonly substitutedForExerciseName: string | null;
  /** Skipped ones too. */
  readonly sets: readonly WorkoutSet[];
  /**
   * Judged as in a live workout, so completion by hand counts. `exerciseOutcome` derives the
   * result of a finished workout from it.
   */
  readonly status: ExecutionStatus;
  readonly reminders: readonly ReportReminder[];
  readonly paired: boolean;
}

export interface SessionReport {
  readonly session: Session;
  readonly clientName: string;
  readonly programName: string | null;
  /**
   * Null when the session has no program, and also when its program or day can't be found.
   */
  readonly dayName: string | null;
  readonly totalVolume: number;
  readonly totalSets: number;
  /**
   * Null when the times of the sets don't allow a believable length.
   */
  readonly durationMinutes: number | null;
  readonly exercises: readonly ReportExercise[];
  /**
   * Reminders for a single exercise are found with that exercise. One whose exercise isn't in the
   * report doesn't appear at all.
   */
  readonly sessionReminders: readonly ReportReminder[];
  readonly volumeMetrics: SessionVolumeMetrics;
  readonly volumeDelta: VolumeDelta;
  readonly compareSession: Session | null;
}

export interface SessionHistoryItem {
  readonly session: Session;
  readonly dayName: string | null;
  /**
   * Null, not 0, when no set has a weight.
   */
  readonly loadVolume: number | null;
  readonly totalSets: number;
}

/**
 * Null when the session doesn't exist. A missing client, program or exercise doesn't prevent a
 * report.
 */
export function buildSessionReport(
  records: ReportRecords,
  sessionId: string,
  { compareSessionId, paired }: ReportOptions = {},
): SessionReport | null {
  const sessions = byId(records.sessions);
  const session = sessions.get(sessionId);
  if (!session) return null;

  const { program, day } = programDayOfSession(records.programs, session);
  const sets = setsOfSession(records.workoutSets, sessionId);
  // Duplicates stay in this list: the filter below has to look for substitutes among all the rows,
  // not only among those kept.
  const executions = sessionExecutions(records.exerciseExecutions, sessionId);
  // Reminders written in this session, acknowledged ones included. Those still pending from
  // earlier sessions aren't part of the report.
  const reminders = (records.trainingReminders ?? NONE)
    .filter((reminder) => reminder.sessionId === sessionId)
    .map((reminder) => ({ reminder, status: reminderStatus(reminder) }));
  const volumeMetrics = sessionVolumeMetrics(records, sessionId, paired);
  const compareSession = sessions.get(compareSessionId ?? '') ?? previousComparableSession(records.sessions, session);

  return {
    session,
    clientName: byId(records.clients ?? NONE).get(session.clientId)?.name ?? DELETED_CLIENT_TEXT,
    programName: program?.name ?? null,
    dayName: day?.name ?? null,
    totalVolume: totalSessionTonnage(sets, paired),
    totalSets: sets.filter(isSetNotSkipped).length,
    durationMinutes: workoutMinutes(sets),
    exercises: dedupeExecutions(executions)
      .map((execution) => {
        const isPaired = paired?.has(execution.exerciseId) ?? false;
        return reportExercise(records, execution, { day, sets, reminders, paired: isPaired });
      })
      // What was taken out again or replaced before its first set is no part of the workout, but its note tells why.
      .filter(
        ({ sets, execution }) => sets.length > 0 || execution.note || !isExecutionReplaced(executions, execution),
      ),
    sessionReminders: reminders.filter(({ reminder }) => reminder.scope === 'session'),
    volumeMetrics,
    volumeDelta: volumeDelta(volumeMetrics, compareSession && sessionVolumeMetrics(records, compareSession.id, paired)),
    compareSession,
  };
}

/** The sessions that a report can be compared with, newest first. */
export function sessionHistory(
  records: WorkoutRecords & Pick<AppState, 'programs'>,
  sessionId: string,
  paired?: PairedExerciseIds,
): SessionHistoryItem[] {
  // An unknown session gives an empty list here, not null.
  const current = byId(records.sessions).get(sessionId);
  return current
    ? previousHeldSessions(records.sessions, current).map((one) => historyItemOf(records, one, paired))
    : [];
}

export function historyItemOf(
  records: WorkoutRows & Pick<AppState, 'programs'>,
  session: Session,
  paired?: PairedExerciseIds,
): SessionHistoryItem {
  const { totalLoadVolume: loadVolume, totalCompletedSets: totalSets } = sessionVolumeMetrics(
    records,
    session.id,
    paired,
  );
  return { session, dayName: programDayOfSession(records.programs, session).day?.name ?? null, loadVolume, totalSets };
}

/**
 * Both are looked up in the programs as passed in, so a renamed day shows its new name for old
 * sessions too. A program can be found without its day, but never a day without its program.
 */
export function programDayOfSession(
  programs: readonly Program[],
  { programId, dayId }: Pick<Session, 'programId' | 'dayId'>,
): { program: Program | undefined; day: ProgramDay | undefined } {
  const program = programId === null ? undefined : byId(programs).get(programId);
  return { program, day: program?.days.find(({ id }) => id === dayId) };
}

/**
 * The day's entry must be for the same exercise and, if the execution names an entry, be that very
 * one. An execution that names none takes the first entry of its exercise. An exercise added
 * during the workout may have no entry, and then its own plan gives the number of sets.
 */
function reportExercise(
  records: ReportRecords,
  execution: ExerciseExecution,
  context: Pick<ReportExercise, 'sets' | 'reminders' | 'paired'> & { day: ProgramDay | undefined },
): ReportExercise {
  const { sessionId, exerciseId, exerciseIndex, programExerciseId, substitutedForExerciseId: replacedId } = execution;
  const nameOf = (id: string) => byId(records.exercises).get(id)?.name;
  // What was planned for a replaced exercise says nothing about the one done in its place.
  const entry = context.day?.exercises.find(
    (item) => item.exerciseId === exerciseId && (!programExerciseId || item.id === programExerciseId),
  );
  const override = entry && findEntryOverride(records.sessionExerciseOverrides ?? NONE, sessionId, entry.id);
  const plannedEntry = entry && applyEntryOverride(entry, override);
  // Chosen by exercise, not by execution or side, which is why a client's edit shows the same sets
  // as the coach's row.
  const sets = exerciseSetsInSession(context.sets, sessionId, exerciseId);
  // An entry that is undefined is left out as a key. The planned number comes from the overridden
  // entry first: with an override from 3 to 2 sets, two performed sets make the exercise
  // completed.
  return defined({
    exerciseId,
    exerciseName: nameOf(exerciseId) ?? execution.exerciseName ?? DELETED_EXERCISE_TEXT,
    exerciseIndex,
    execution,
    plannedEntry,
    originalEntry: override && entry,
    substitutedForExerciseName: replacedId ? (nameOf(replacedId) ?? DELETED_EXERCISE_TEXT) : null,
    sets,
    status: executionStatus(execution, sets, plannedEntry?.sets ?? execution.plan?.sets.length),
    reminders: context.reminders.filter(
      ({ reminder }) => reminder.scope === 'exercise' && reminder.exerciseId === exerciseId,
    ),
    paired: context.paired,
  });
}

/**
 * The time from the first set to the last, in whole minutes. The sets may come in any order, and
 * skipped ones count as well if they have a time.
 */
function workoutMinutes(sets: readonly WorkoutSet[]): number | null {
  // A single unreadable time would turn both the minimum and the maximum into NaN.
  const times = sets.map((set) => Date.parse(set.completedAt)).filter(Number.isFinite);
  // One set has a moment but no length, and for none at all the minimum would be Infinity.
  if (times.length < 2) return null;
  const first = Math.min(...times);
  const last = Math.max(...times);
  // The local day counts: sets at 23:30 and 00:10 give null although only 40 minutes lie between
  // them. On one day, 10:00 to 14:00 is just allowed and gives 240, while 14:30 is too late.
  const sameDay = toLocalDateString(new Date(first)) === toLocalDateString(new Date(last));
  return sameDay && last - first <= LONGEST_WORKOUT_MS ? Math.round((last - first) / MINUTE_MS) : null;
}
