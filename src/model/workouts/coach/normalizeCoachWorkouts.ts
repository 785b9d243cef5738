/*
 * Checks stored values of unknown shape and turns them into the coach's own workouts and the
 * setups, reminders and goals kept with them. Both normalizers read undefined as nothing stored
 * yet and throw when a guard fails, so a caller gets the full result or an error. Past the guards,
 * the cleanup strips fields of a client's session and builds new objects instead of changing the
 * input.
 */
import { isOneOf, isRecord, isText } from '@/core/narrow';
import { COACH_WORKOUT_STATUSES, type CoachWorkout, type CoachWorkoutMemory } from '@/model/records/coachWorkout';
import { LONG_DURATIONS, type Session } from '@/model/records/session';

// Damaged data fails the whole read here: dropped silently, it would be gone for good with the next save.

const RESTORE = 'Восстановите корректную копию.';
const DAMAGED_MEMORY = 'Повреждены настройки личных тренировок.';

type Defaulted = 'programId' | 'dayId' | 'comment' | 'sessionType';
/**
 * Status is left out of Session because an intersection would narrow it to the values that both
 * types share.
 */
type StoredWorkout = Omit<CoachWorkout, Defaulted> & Partial<Omit<Session, 'status'>>;

function emptyCoachWorkoutMemory(): CoachWorkoutMemory {
  return { setups: [], reminders: [], goals: [] };
}

export function normalizeCoachWorkouts(value: unknown): CoachWorkout[] {
  if (value === undefined) return [];
  if (!Array.isArray(value)) throw new Error(`Повреждены данные личных тренировок. ${RESTORE}`);
  const ids = new Set<string>();
  return value.map((stored: unknown) => {
    // The guard has to run first: it proves the id a non-empty text before the set is asked. A
    // second workout with the same id throws, too.
    if (!isStoredWorkout(stored) || ids.has(stored.id)) throw new Error(`Повреждена личная тренировка. ${RESTORE}`);
    ids.add(stored.id);
    return cleanCoachWorkout(stored);
  });
}

/** Takes away what only a client's session has, and fills in what an older record lacks. */
export function cleanCoachWorkout(stored: StoredWorkout): CoachWorkout {
  const { clientId, contractId, fromPastCoach, fromNotebook, ...workout } = stored;
  return {
    ...workout,
    programId: workout.programId ?? null,
    dayId: workout.dayId ?? null,
    comment: isText(workout.comment) ? workout.comment : '',
    sessionType: workout.sessionType ?? null,
  };
}

export function normalizeCoachWorkoutMemory(value: unknown): CoachWorkoutMemory {
  if (value === undefined) return emptyCoachWorkoutMemory();
  if (!isStoredMemory(value)) throw new Error(`${DAMAGED_MEMORY} ${RESTORE}`);
  const { setups, reminders, goals } = value;
  // The guard has only seen that these are three lists; their rows must be records before clientId
  // is taken out of them.
  if (![...setups, ...reminders, ...goals].every(isRecord)) throw new Error(DAMAGED_MEMORY);
  return {
    setups: setups.map(withoutClientId),
    reminders: reminders.map(withoutClientId),
    goals: goals.map(withoutClientId),
  };
}

export function withoutClientId<T extends object>(record: T & { readonly clientId?: unknown }): Omit<T, 'clientId'> {
  const { clientId, ...own } = record;
  return own;
}

function isStoredMemory(value: unknown): value is CoachWorkoutMemory {
  return isRecord(value) && [value['setups'], value['reminders'], value['goals']].every(Array.isArray);
}

function isStoredWorkout(value: unknown): value is StoredWorkout {
  if (!isRecord(value)) return false;
  const { id, date, time, status, durationHours, executions, sets, exerciseOrder, overrides } = value;
  // Rows have to name this very workout: a set with sessionId w2 inside workout w1 fails the whole
  // record. An empty list passes, a missing one doesn't.
  const areOwnRows = (rows: unknown, reference: string) =>
    Array.isArray(rows) && rows.every((row) => isRecord(row) && row['sessionId'] === id && isText(row[reference]));
  // Times run from 00:00 to 23:59, so 24:00 fails; an absent duration passes.
  return (
    isText(id) &&
    id !== '' &&
    isText(date) &&
    /^\d{4}-\d{2}-\d{2}$/.test(date) &&
    isText(time) &&
    /^([01]\d|2[0-3]):[0-5]\d$/.test(time) &&
    isOneOf(COACH_WORKOUT_STATUSES, status) &&
    (durationHours === undefined || isOneOf(LONG_DURATIONS, durationHours)) &&
    Array.isArray(exerciseOrder) &&
    exerciseOrder.every(isText) &&
    areOwnRows(executions, 'exerciseId') &&
    areOwnRows(sets, 'exerciseId') &&
    areOwnRows(overrides, 'programExerciseId')
  );
}
