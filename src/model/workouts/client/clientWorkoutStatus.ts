import { addDays } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { LocalDate } from '@/model/records/values';

type ClientWorkoutStatus = 'done' | 'partial' | 'today' | 'planned' | 'missed';

export function clientWorkoutStatus(workout: ClientWorkout, today: LocalDate): ClientWorkoutStatus {
  if (workout.completedAt) return 'done';
  if (workout.startedAt) return 'partial';
  const sets = workout.exercises.flatMap((row) => row.sets);
  if (sets.some((set) => set.done)) return sets.every((set) => set.done) ? 'done' : 'partial';
  if (workout.date === today) return 'today';
  return workout.date > today ? 'planned' : 'missed';
}

export function isClientWorkoutDone(workout: ClientWorkout): boolean {
  return clientWorkoutStatus(workout, workout.date) === 'done';
}

/** What he only planned, or never came to, is no training. */
export function isClientWorkoutBegun(workout: ClientWorkout): boolean {
  return ['done', 'partial'].includes(clientWorkoutStatus(workout, workout.date));
}

/** Done, or left unfinished on an earlier day. Only then may the coach correct it: until then the client is writing. */
export function isClientWorkoutOver(workout: ClientWorkout, today: LocalDate): boolean {
  return isClientWorkoutDone(workout) || (workout.date < today && clientWorkoutStatus(workout, today) === 'partial');
}

/** Both lists begin nearest to today. */
export function splitClientWorkouts(
  workouts: readonly ClientWorkout[],
  today: LocalDate,
): { upcoming: ClientWorkout[]; past: ClientWorkout[] } {
  const isPast = (workout: ClientWorkout) => workout.date < today || clientWorkoutStatus(workout, today) === 'done';
  return {
    upcoming: workouts.filter((workout) => !isPast(workout)).sort((a, b) => compareText(a.date, b.date)),
    past: workouts.filter(isPast).sort((a, b) => compareText(b.date, a.date)),
  };
}

export function isClientWorkoutDue(workout: ClientWorkout, today: LocalDate): boolean {
  return workout.date <= today;
}

/** The days that a workout can be put on. */
export function nextDates(from: LocalDate, count = 7): LocalDate[] {
  return Array.from({ length: count }, (_, day) => addDays(from, day));
}
