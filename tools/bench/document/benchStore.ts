import { createId } from '@/core/ids/createId';
import { warmIndexes } from '@/model/document/warmIndexes';
import { contractsOfClient } from '@/model/money/contracts/contractIndex';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import type { WorkoutSet } from '@/model/records/workout';
import { nextClientSession } from '@/model/sessions/nextSessions';
import { sessionsByClient, sessionsByDate } from '@/model/sessions/sessionIndex';
import { anExecution, aSet } from '@/model/testing/samples';
import { executionOrderKey } from '@/model/workouts/order/orderKeys';
import { programDayOfSession } from '@/model/workouts/session/sessionReport';
import { performedSets } from '@/model/workouts/session/sessionSets';
import {
  executionsByIdEnding,
  executionsBySession,
  executionsOfSession,
  setsByIdEnding,
  setsBySession,
} from '@/model/workouts/workoutIndex';
import type { AppAction } from '@/state/appReducer';
import { appReducer } from '@/state/appReducer';

const NO_DAY = '';

/** A document that actions change, as in the store, but that nobody saves. */
export interface BenchStore {
  readonly getState: () => AppState;
  /** Fails when nothing changes: an action that is refused would look fast. */
  readonly dispatch: (...actions: readonly AppAction[]) => void;
}

export function benchStore(document: AppState): BenchStore {
  let state = indexed(document);
  return {
    getState: () => state,
    dispatch(...actions) {
      const next = actions.reduce(appReducer, state);
      if (next === state) throw new RangeError(`${actions[0]?.type} changed nothing.`);
      state = next;
    },
  };
}

/** Brings every index up to date, as the first look-ups after a change do; not what is remembered of a day's clients. */
export function indexed(state: AppState): AppState {
  sessionsByDate(state.sessions);
  sessionsByClient(state.sessions);
  setsBySession(state.workoutSets);
  executionsBySession(state.exerciseExecutions);
  setsByIdEnding(state.workoutSets);
  executionsByIdEnding(state.exerciseExecutions);
  Array.from(warmIndexes(state, NO_DAY));
  return state;
}

export function found<T>(record: T | undefined): T {
  if (record === undefined) throw new RangeError('The generated document lacks a record that the bench needs.');
  return record;
}

/** The next session of each client who has one and trains on a package of his own, with its program day. */
export function comingSessions(state: AppState, today: string): Session[] {
  return state.clients.flatMap(({ id }) => {
    const hasPackage = contractsOfClient(state.activeContracts, id).some(({ status }) => status === 'active');
    return (hasPackage && nextClientSession(state.sessions, id, today)) || [];
  });
}

/** What opening a workout dispatches: the exercises of the program day, and their order. */
export function openingActions(state: AppState, session: Session): AppAction[] {
  const sessionId = session.id;
  const executions = found(programDayOfSession(state.programs, session).day).exercises.map(
    ({ id: programExerciseId, exerciseId }, exerciseIndex) =>
      anExecution({ id: createId('ee'), sessionId, exerciseId, exerciseIndex, programExerciseId }),
  );
  const orderedKeys = executions.map(({ id }) => executionOrderKey(id));
  return [
    { type: 'ADD_EXERCISE_EXECUTIONS', payload: { sessionId, executions } },
    { type: 'REORDER_SESSION_EXERCISES', payload: { sessionId, orderedKeys } },
    { type: 'SET_ACTIVE_WORKOUT_SESSION', payload: { sessionId } },
  ];
}

/** The next set of the first exercise of a session. */
export function nextSetOf(state: AppState, sessionId: string): WorkoutSet {
  const { exerciseId } = found(executionsOfSession(state.exerciseExecutions, sessionId)[0]);
  const setIndex = performedSets(state.workoutSets, sessionId, exerciseId).length;
  return aSet({ id: createId('ws'), sessionId, exerciseId, setIndex, weight: 40 });
}
