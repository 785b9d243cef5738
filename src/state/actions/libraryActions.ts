/*
 * Turns calls about exercises, programs, their days and the entries of a day into reducer actions,
 * and assigns programs to clients. Each function packs its arguments into one typed action and
 * returns whatever `dispatch` returns. State is not read here and ids are not checked, so a wrong
 * or stale id reaches the reducer as it is. Only client assignments are built here, by
 * `newAssignment`.
 */
import { nowInstant } from '@/core/dates/instant';
import { createId } from '@/core/ids/createId';
import type { Exercise } from '@/model/records/exercise';
import type { Program, ProgramAssignment, ProgramDay, ProgramExercise } from '@/model/records/program';
import type { MoveDirection } from '@/state/reducer/libraryEffects';
import type { ActionContext } from './actionContext';

export function libraryActions({ dispatch }: ActionContext) {
  return {
    addExercise: (exercise: Exercise) => dispatch({ type: 'ADD_EXERCISE', payload: exercise }),
    updateExercise: (exercise: Exercise) => dispatch({ type: 'UPDATE_EXERCISE', payload: exercise }),
    removeExercise: (id: string) => dispatch({ type: 'REMOVE_EXERCISE', payload: { id } }),

    addProgram: (program: Program) => dispatch({ type: 'ADD_PROGRAM', payload: program }),
    updateProgram: (program: Program) => dispatch({ type: 'UPDATE_PROGRAM', payload: program }),
    deleteProgram: (id: string) => dispatch({ type: 'DELETE_PROGRAM', payload: { id } }),

    addDay: (programId: string, day: ProgramDay) => dispatch({ type: 'ADD_DAY', payload: { programId, day } }),
    renameDay: (programId: string, dayId: string, name: string) =>
      dispatch({ type: 'RENAME_DAY', payload: { programId, dayId, name } }),
    deleteDay: (programId: string, dayId: string) => dispatch({ type: 'DELETE_DAY', payload: { programId, dayId } }),
    // Passes on the direction alone, with no position: a move past the first or last day is not
    // stopped here.
    moveDay: (programId: string, dayId: string, direction: MoveDirection) =>
      dispatch({ type: 'MOVE_DAY', payload: { programId, dayId, direction } }),

    addDayExercise: (programId: string, dayId: string, entry: ProgramExercise) =>
      dispatch({ type: 'ADD_DAY_EXERCISE', payload: { programId, dayId, entry } }),
    updateDayExercise: (programId: string, dayId: string, entry: ProgramExercise) =>
      dispatch({ type: 'UPDATE_DAY_EXERCISE', payload: { programId, dayId, entry } }),
    removeDayExercise: (programId: string, dayId: string, entryId: string) =>
      dispatch({ type: 'REMOVE_DAY_EXERCISE', payload: { programId, dayId, entryId } }),
    moveDayExercise: (programId: string, dayId: string, entryId: string, direction: MoveDirection) =>
      dispatch({ type: 'MOVE_DAY_EXERCISE', payload: { programId, dayId, entryId, direction } }),

    assignClientProgram: (clientId: string, programId: string) =>
      dispatch({ type: 'ASSIGN_CLIENT_PROGRAM', payload: newAssignment(clientId, programId) }),
    // `id` names the assignment that goes, while its successor gets an id of its own. Both travel
    // in one action, so no state lies between them in which the old one is gone and the new one is
    // not there yet.
    replaceClientProgram: (id: string, clientId: string, programId: string) =>
      dispatch({ type: 'REPLACE_CLIENT_PROGRAM', payload: { id, assignment: newAssignment(clientId, programId) } }),
    unassignClientProgram: (id: string) => dispatch({ type: 'UNASSIGN_CLIENT_PROGRAM', payload: { id } }),
  };
}

/**
 * Takes the id and the time at the call, before the dispatch, so that the reducer gets a finished
 * record. Two calls for the same client and program make two records.
 */
function newAssignment(clientId: string, programId: string): ProgramAssignment {
  return { id: createId('cpa'), clientId, programId, assignedAt: nowInstant() };
}
