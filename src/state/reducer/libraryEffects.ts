import { exerciseDeletionMode, exerciseUsageInState } from '@/model/exercises/exerciseDeletion';
import { activeProgramPurchases } from '@/model/money/shop/programOffers';
import type { ById } from '@/model/records/action';
import type { AppState } from '@/model/records/appState';
import type { Exercise } from '@/model/records/exercise';
import type { Program, ProgramAssignment, ProgramDay, ProgramExercise } from '@/model/records/program';
import {
  amendById,
  findById,
  removeById,
  replaceById,
  updateById,
  updateEach,
  without,
} from '@/model/slices/listEdits';
import { type Changes, type Effects, UNCHANGED } from './effect';

export type MoveDirection = 'up' | 'down';

interface InProgram {
  readonly programId: string;
}

interface InDay extends InProgram {
  readonly dayId: string;
}

export const libraryEffects = {
  ADD_EXERCISE: ({ exercises }, exercise: Exercise) => ({ exercises: [exercise, ...exercises] }),

  UPDATE_EXERCISE: ({ exercises }, exercise: Exercise) => ({ exercises: replaceById(exercises, exercise) }),

  REMOVE_EXERCISE: (state, { id }: ById) => {
    const isBuiltin = findById(state.exercises, id)?.source === 'builtin';
    return exerciseDeletionMode(isBuiltin, exerciseUsageInState(state, id)) === 'delete'
      ? { exercises: removeById(state.exercises, id) }
      : UNCHANGED;
  },

  ADD_PROGRAM: ({ programs }, program: Program) => ({ programs: [program, ...programs] }),

  UPDATE_PROGRAM: ({ programs }, program: Program) => ({ programs: replaceById(programs, program) }),

  DELETE_PROGRAM: (state, { id }: ById) => {
    const usesIt = (record: { readonly programId: string | null }) => record.programId === id;
    // A client who has paid for the program keeps it until he is refunded.
    if (activeProgramPurchases(state.programPurchases, id).length > 0) return UNCHANGED;
    return {
      programs: removeById(state.programs, id),
      sessions: updateEach(state.sessions, (session) =>
        usesIt(session) ? { ...session, programId: null, dayId: null } : session,
      ),
      clients: updateEach(state.clients, (client) => (usesIt(client) ? { ...client, programId: null } : client)),
      programAssignments: without(state.programAssignments, usesIt),
    };
  },

  ADD_DAY: (state, { programId, day }: InProgram & { day: ProgramDay }) =>
    editDays(state, programId, (days) => [...days, day]),

  RENAME_DAY: (state, { programId, dayId, name }: InDay & { name: string }) =>
    editDays(state, programId, (days) => amendById(days, dayId, { name })),

  DELETE_DAY: (state, { programId, dayId }: InDay) => {
    // Without its last day nothing would be left of what a client has paid for.
    const isLast = findById(state.programs, programId)?.days.length === 1;
    if (isLast && activeProgramPurchases(state.programPurchases, programId).length > 0) return UNCHANGED;
    return {
      ...editDays(state, programId, (days) => removeById(days, dayId)),
      sessions: updateEach(state.sessions, (session) =>
        session.dayId === dayId ? { ...session, dayId: null } : session,
      ),
    };
  },

  MOVE_DAY: (state, { programId, dayId, direction }: InDay & { direction: MoveDirection }) =>
    editDays(state, programId, (days) => swapWithNeighbour(days, dayId, direction)),

  ADD_DAY_EXERCISE: (state, { entry, ...day }: InDay & { entry: ProgramExercise }) =>
    editEntries(state, day, (entries) => [...entries, entry]),

  UPDATE_DAY_EXERCISE: (state, { entry, ...day }: InDay & { entry: ProgramExercise }) =>
    editEntries(state, day, (entries) => replaceById(entries, entry)),

  REMOVE_DAY_EXERCISE: (state, { entryId, ...day }: InDay & { entryId: string }) =>
    editEntries(state, day, (entries) => removeById(entries, entryId)),

  MOVE_DAY_EXERCISE: (state, { entryId, direction, ...day }: InDay & { entryId: string; direction: MoveDirection }) =>
    editEntries(state, day, (entries) => swapWithNeighbour(entries, entryId, direction)),

  ASSIGN_CLIENT_PROGRAM: (state, assignment: ProgramAssignment) => assign(state, assignment),

  REPLACE_CLIENT_PROGRAM: (state, { id, assignment }: ById & { assignment: ProgramAssignment }) =>
    findById(state.programAssignments, id)?.clientId === assignment.clientId &&
    findById(state.programs, assignment.programId)
      ? assign({ ...state, programAssignments: removeById(state.programAssignments, id) }, assignment)
      : UNCHANGED,

  UNASSIGN_CLIENT_PROGRAM: ({ programAssignments }, { id }: ById) => ({
    programAssignments: removeById(programAssignments, id),
  }),
} satisfies Effects;

type ListEdit<T> = (list: readonly T[]) => readonly T[];

function editDays({ programs }: AppState, programId: string, edit: ListEdit<ProgramDay>): Changes {
  return { programs: updateById(programs, programId, (program) => ({ ...program, days: edit(program.days) })) };
}

function editEntries(state: AppState, { programId, dayId }: InDay, edit: ListEdit<ProgramExercise>): Changes {
  return editDays(state, programId, (days) =>
    updateById(days, dayId, (day) => ({ ...day, exercises: edit(day.exercises) })),
  );
}

function swapWithNeighbour<T extends ById>(list: readonly T[], id: string, direction: MoveDirection): readonly T[] {
  const from = list.findIndex((item) => item.id === id);
  const to = direction === 'up' ? from - 1 : from + 1;
  const item = list[from];
  const neighbour = list[to];
  return item && neighbour ? list.with(from, neighbour).with(to, item) : list;
}

function assign(state: AppState, assignment: ProgramAssignment): Changes {
  const { programAssignments } = state;
  return {
    programAssignments: canAssignProgram(state, assignment) ? [...programAssignments, assignment] : programAssignments,
  };
}

function canAssignProgram(state: AppState, { clientId, programId }: ProgramAssignment): boolean {
  const client = findById(state.clients, clientId);
  return (
    client !== undefined &&
    client.status !== 'deleted' &&
    findById(state.programs, programId) !== undefined &&
    !state.programAssignments.some((other) => other.clientId === clientId && other.programId === programId)
  );
}
