/** How a client's own workout is named and marked in a list. */
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Program } from '@/model/records/program';
import type { LocalDate } from '@/model/records/values';
import { findById } from '@/model/slices/listEdits';
import { clientWorkoutStatus } from './clientWorkoutStatus';
import { summarizeClientWorkout } from './clientWorkoutTexts';

/**
 * Both ids may be absent or null, and a whole ClientWorkout fits this shape as it is.
 */
type ProgramDayRef = { readonly programId?: string | null | undefined; readonly dayId?: string | null | undefined };

/** «Сила · День A»; null for a workout that follows no program. */
export function programDayLabel({ programId, dayId }: ProgramDayRef, programs: readonly Program[]): string | null {
  const program = programId ? findById(programs, programId) : undefined;
  if (!program) return null;
  // A day that is not found in the program leaves the program's name standing alone.
  const day = dayId ? findById(program.days, dayId) : undefined;
  return day ? `${program.name} · ${day.name}` : program.name;
}

/** A program that was taken back has no name for him any more. */
export function clientWorkoutSourceLabel(workout: ProgramDayRef, programs: readonly Program[]): string {
  const label = programDayLabel(workout, programs);
  if (label) return `По программе «${label}»`;
  // An id without a label means that the program is not in the list; no id means that the client
  // made the workout up himself.
  return workout.programId ? 'По программе' : 'Составил клиент';
}

interface ClientWorkoutBadge {
  readonly label: string;
  readonly variant: 'success' | 'accent' | 'info' | 'neutral';
}

/**
 * There is no default case, so a status added to the union has to get its own badge here.
 */
export function clientWorkoutBadge(workout: ClientWorkout, today: LocalDate): ClientWorkoutBadge {
  switch (clientWorkoutStatus(workout, today)) {
    case 'done':
      return { label: 'Выполнена', variant: 'success' };
    case 'today':
      return { label: 'Сегодня', variant: 'accent' };
    case 'planned':
      return { label: 'Запланирована', variant: 'info' };
    case 'missed':
      return { label: 'Без отметок', variant: 'neutral' };
    case 'partial': {
      const { doneSets, plannedSets } = summarizeClientWorkout(workout);
      // Started and dated today or later, it reads «В процессе · 1 из 3»; left over from an
      // earlier day, or marked without a start, it shows only «1 из 3».
      const runs = workout.startedAt && workout.date >= today;
      return { label: `${runs ? 'В процессе · ' : ''}${doneSets} из ${plannedSets}`, variant: 'info' };
    }
  }
}
