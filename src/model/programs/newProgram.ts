/*
 * Makes blank programs and days, and tells whether a program still holds nothing worth keeping.
 * Ids come from the caller's makeId, so nothing here decides how they are made.
 */
import type { Program, ProgramDay } from '@/model/records/program';

export type MakeId = (prefix: string) => string;

export const NEW_PROGRAM_NAME = 'Новая программа';

export function newBlankProgram(makeId: MakeId): Program {
  const days = [newProgramDay([], makeId)];
  return { id: makeId('p'), name: NEW_PROGRAM_NAME, goal: '', durationWeeks: 4, clientId: null, days };
}

/** Named by its place after these days. */
export function newProgramDay(days: readonly ProgramDay[], makeId: MakeId): ProgramDay {
  return { id: makeId('d'), name: `День ${days.length + 1}`, exercises: [] };
}

/** Nothing would be lost with it. */
export function isUntouchedNewProgram(program: Program): boolean {
  const { name, goal, goalType, clientId } = program;
  // Compares with the very name that newBlankProgram gives. A changed number of weeks or more
  // empty days still count as untouched.
  return name === NEW_PROGRAM_NAME && !goal && !goalType && !clientId && !hasExercises(program);
}

export function hasExercises({ days }: Program): boolean {
  return days.some(({ exercises }) => exercises.length > 0);
}
