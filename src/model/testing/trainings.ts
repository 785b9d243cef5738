/*
 * Turns a short list of trainings into a whole app state, with sessions, executions and sets that
 * refer to each other by id, followed by a planned session to ask advice for.
 */
import type { Session } from '@/model/records/session';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { anExecution, aSession, aSet, aState } from './samples';

/** One exercise in one session. */
export interface Training {
  readonly sets: readonly Partial<WorkoutSet>[];
  readonly session?: Partial<Session>;
  readonly execution?: Partial<ExerciseExecution>;
}

/** The planned session that follows the trainings. */
export const TODAY = { sessionId: 'today', clientId: 'c1' };

/** Held sessions "se1", "se2"… on 1, 2… March, then `TODAY` on the 20th. */
export function afterTrainings(...trainings: readonly Training[]) {
  // The position gives the day, so the order of arguments is the order in time. Day numbers are
  // single digits, which leaves room for nine trainings.
  const rows = trainings.map(({ session, execution, sets }, index) => {
    const day = index + 1;
    const held = aSession({ id: `se${day}`, date: `2026-03-0${day}`, status: 'done', ...session });
    // Taken after the overrides, so a changed session id or exercise reaches both the execution
    // and its sets.
    const place = { sessionId: held.id, exerciseId: execution?.exerciseId ?? 'e1' };
    return {
      session: held,
      execution: anExecution({ id: `ee${day}`, ...place, ...execution }),
      sets: sets.map((set, setIndex) => aSet({ id: `ws${day}-${setIndex}`, ...place, setIndex, ...set })),
    };
  });
  return aState({
    sessions: [aSession({ id: TODAY.sessionId, date: '2026-03-20' }), ...rows.map((row) => row.session)],
    exerciseExecutions: rows.map((row) => row.execution),
    workoutSets: rows.flatMap((row) => row.sets),
  });
}
