import { useState } from 'react';
import type { BundleProps } from '@/client-app/shell/places';
import { useSubScreens } from '@/client-app/shell/useSubScreens';
import { nowInstant } from '@/core/dates/instant';
import { createId } from '@/core/ids/createId';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { nextProgramDayIndex, purchasedProgramIds, runningProgramWorkout } from '@/model/client-app/clientPrograms';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Program, ProgramDay } from '@/model/records/program';
import type { LocalDate } from '@/model/records/values';
import { clientWorkoutStatus, isClientWorkoutDue } from '@/model/workouts/client/clientWorkoutStatus';
import { clientWorkoutFromProgramDay } from '@/model/workouts/client/composeClientWorkout';
import { startClientWorkout } from '@/model/workouts/client/conductClientWorkout';
import { readWorkoutDraft } from '@/persistence/client/workoutDraft';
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
  const screens = useSubScreens<WorkoutView>((view) => 'workout' in view);
  const [reportId, setReportId] = useState<string | null>(null);
  const writes = useOwnWorkoutWrites(bundle);
  const start = useSaving('Не удалось начать тренировку — проверьте связь и откройте её ещё раз.');
  const purchased = purchasedProgramIds(data);

  /** What he has bought he may train by even when the coach has not opened own workouts to him. */
  const mayRecord = (programId = '') => data.selfWorkoutsEnabled || purchased.has(programId);

  async function conduct(workout: ClientWorkout) {
    const isBegun = workout.startedAt ?? workout.completedAt;
    screens.reset({ kind: 'conduct', workout: isBegun ? workout : await writes.start(workout) });
  }

  async function startDay(program: Program, day: ProgramDay) {
    const runningIn = (workouts: readonly ClientWorkout[]) => {
      const running = runningProgramWorkout(program, workouts, today);
      return running?.dayId === day.id ? running : undefined;
    };
    const known = runningIn(data.clientWorkouts);
    if (known) return conduct(known);
    const begun = runningIn(await writes.readOfProgram(today, program.id));
    if (begun) return conduct(writes.show(begun));

    const ids = { workoutId: createId('cw'), newRowId: () => createId('cwe') };
    const names = new Map(data.exercises.map(({ id, name }) => [id, name]));
    const workout = clientWorkoutFromProgramDay(ids, data.client.id, today, program, day, names);
    return conduct(await writes.create(startClientWorkout(workout, nowInstant())));
  }

  /** Marks that were made without a connection wait on this device, even when the workout was finished on another. */
  const hasUnsentMarks = (workout: ClientWorkout) =>
    readWorkoutDraft(createBrowserStorage(), writes.draftKeyOf(workout), workout) !== null;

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
      const isDone = clientWorkoutStatus(workout, today) === 'done' && !hasUnsentMarks(workout);
      if (isDone || !mayRecord(workout.programId)) setReportId(workout.id);
      else if (isClientWorkoutDue(workout, today)) void start.save(() => conduct(workout));
      else screens.open({ kind: 'editor', workout });
    },

    programProps(program: Program): ClientProgramProps {
      const running = runningProgramWorkout(program, data.clientWorkouts, today);
      return {
        program,
        running,
        currentIndex: running
          ? program.days.findIndex(({ id }) => id === running.dayId)
          : nextProgramDayIndex(program, data.clientWorkouts),
        onStart: mayRecord(program.id) ? (day) => startDay(program, day) : undefined,
      };
    },
  };
}
