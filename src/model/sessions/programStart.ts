import type { AppState } from '@/model/records/appState';
import type { Program } from '@/model/records/program';
import type { Session } from '@/model/records/session';
import { byId } from '@/model/slices/sliceIndex';

/** Where a session that is made for a client without the coach's choice starts: his program, its first day. */
export function programStartForClient(
  clientId: string,
  state: Pick<AppState, 'clients' | 'programs'>,
): Pick<Session, 'programId' | 'dayId'> {
  const programId = byId(state.clients).get(clientId)?.programId;
  const program = programId ? byId(state.programs).get(programId) : undefined;
  return { programId: program?.id ?? null, dayId: resolveProgramDayId(program, '') || null };
}

/** The wanted day when the program has it, else its first; empty without any. */
export function resolveProgramDayId(program: Pick<Program, 'days'> | null | undefined, wantedDayId: string): string {
  const days = program?.days ?? [];
  return (days.find((day) => day.id === wantedDayId) ?? days[0])?.id ?? '';
}

/** Whether another day was chosen than the stored one. In place of a day that is gone, the first is only proposed. */
export function isOtherProgramDay(
  chosen: Pick<Session, 'programId' | 'dayId'>,
  { programId, dayId }: Pick<Session, 'programId' | 'dayId'>,
  programs: readonly Program[],
): boolean {
  const program = byId(programs).get(programId ?? '');
  return chosen.programId !== programId || (chosen.dayId ?? '') !== resolveProgramDayId(program, dayId ?? '');
}

export function programHasSeveralDays(program: Pick<Program, 'days'> | null | undefined): boolean {
  return (program?.days.length ?? 0) > 1;
}
