/*
 * Finds the program day a session refers to. Nothing is put in its place: without a program, or
 * when the program or the day is not found, the result is undefined.
 */
import type { Program, ProgramDay } from '@/model/records/program';
import type { Session } from '@/model/records/session';
import { byId } from '@/model/slices/sliceIndex';

export function sessionProgramDay(
  { programId, dayId }: Pick<Session, 'programId' | 'dayId'>,
  programs: readonly Program[],
): ProgramDay | undefined {
  return programId
    ? byId(programs)
        .get(programId)
        ?.days.find(({ id }) => id === dayId)
    : undefined;
}
