import { useState } from 'react';
import type { BundleProps } from '@/client-app/shell/places';
import { useSubScreens } from '@/client-app/shell/useSubScreens';
import { nowInstant } from '@/core/dates/instant';
import { createId } from '@/core/ids/createId';
import { nextProgramDayIndex, purchasedProgramIds } from '@/model/client-app/clientPrograms';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Program, ProgramDay } from '@/model/records/program';
import type { LocalDate } from '@/model/records/values';
import { clientWorkoutStatus, isClientWorkoutDue } from '@/model/workouts/client/clientWorkoutStatus';
import { clientWorkoutFromProgramDay } from '@/model/workouts/client/composeClientWorkout';
import { startClientWorkout } from '@/model/workouts/client/conductClientWorkout';
import { useSaving } from '@/ui/forms/useSaving';
import { useOwnWorkoutWrites } from './own/useOwnWorkoutWrites';
import type { ClientProgramProps } from './programs/ClientProgramCard';

/** A screen that takes the place of the tab's lists. */
export type WorkoutView =
  | { readonly kind: 'plan' | 'fact' | 'program' | 'progress'; readonly id: string }
  | { readonly kind: 'editor' | 'new' | 'conduct'; readonly workout: ClientWorkout };

export type WorkoutViews = ReturnType<typeof useWorkoutViews>;

/** What is open in the workouts tab, and the ways into an own workout. */
export function useWorkoutViews(bundle: BundleProps, today: LocalDate) {
  const { data } = bundle;
  const screens = useSubScreens<WorkoutView>();
  const [reportId, setReportId] = useState<string | null>(null);
  const writes = useOwnWorkoutWrites(bundle);
  const start = useSaving('Не удалось начать тренировку — проверьте связь и откройте её ещё раз.');
  const purchased = purchasedProgramIds(data);

  /** What he has bought he may train by even when the coach has not opened own workouts to him. */
  const mayRecord = (programId = '') => data.selfWorkoutsEnabled || purchased.has(programId);

  async function conduct(workout: ClientWorkout) {
    const started = startClientWorkout(workout, nowInstant());
    if (started !== workout) await writes.save(started);
    screens.reset({ kind: 'conduct', workout: started });
  }

  function startDay(program: Program, day: ProgramDay) {
    const ids = { workoutId: createId('cw'), newRowId: () => createId('cwe') };
    const names = new Map(data.exercises.map(({ id, name }) => [id, name]));
    return conduct(clientWorkoutFromProgramDay(ids, data.client.id, today, program, day, names));
  }

  return {
    ...screens,
    reportId,
    showReport: setReportId,
    starting: start.saving,
    startError: start.error,
    purchased,
    mayRecord,

    openOwn(workout: ClientWorkout) {
      if (start.saving) return;
      start.setError(null);
      if (clientWorkoutStatus(workout, today) === 'done' || !mayRecord(workout.programId)) setReportId(workout.id);
      else if (isClientWorkoutDue(workout, today)) void start.save(() => conduct(workout));
      else screens.open({ kind: 'editor', workout });
    },

    programProps: (program: Program): ClientProgramProps => ({
      program,
      nextIndex: nextProgramDayIndex(program, data.clientWorkouts),
      onStart: mayRecord(program.id) ? (day) => startDay(program, day) : undefined,
    }),
  };
}
