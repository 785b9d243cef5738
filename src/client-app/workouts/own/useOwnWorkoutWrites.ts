import { useSaveTracker } from '@/client-app/data/saveTracker';
import type { BundleProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { nowInstant } from '@/core/dates/instant';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { LocalDate } from '@/model/records/values';
import { removeById, upsertById } from '@/model/slices/listEdits';
import { isClientWorkoutDone } from '@/model/workouts/client/clientWorkoutStatus';
import { mergeClientWorkouts } from '@/model/workouts/client/mergeClientWorkouts';
import {
  deleteClientWorkoutRow,
  listProgramWorkoutsOn,
  readClientWorkoutNews,
  replaceClientWorkoutRow,
  saveClientWorkoutMarks,
  startClientWorkoutRow,
  upsertClientWorkoutRow,
} from '@/persistence/client/myOwnWorkouts';
import { clientWorkoutDraftKey } from '@/persistence/client/workoutDraft';
import { NewerWorkoutError } from '@/persistence/coach/clientWorkoutCalls';

/** The bundle changes once the server has the change. A failure goes to the caller. */
export function useOwnWorkoutWrites({ data: { coachUserId }, updateData }: BundleProps) {
  const auth = useAuthSessionRef();
  const { track } = useSaveTracker();

  function show(stored: ClientWorkout) {
    updateData((now) => ({ ...now, clientWorkouts: upsertById(now.clientWorkouts, stored) }));
    return stored;
  }

  const forget = (id: string) => updateData((now) => ({ ...now, clientWorkouts: removeById(now.clientWorkouts, id) }));

  /**
   * Another plan is laid over the marks that came in since it was opened. A report fails instead: the coach may have
   * corrected it, and two corrections say different things of one set.
   */
  async function replace(edited: ClientWorkout, opened: ClientWorkout): Promise<ClientWorkout> {
    try {
      return await replaceClientWorkoutRow(edited, coachUserId, auth.current);
    } catch (error) {
      if (!(error instanceof NewerWorkoutError) || isClientWorkoutDone(error.stored)) throw error;
      return replace(mergeClientWorkouts(opened, edited, error.stored), error.stored);
    }
  }

  return {
    show,
    draftKeyOf: (workout: ClientWorkout) => clientWorkoutDraftKey(auth.current.userId, coachUserId, workout),
    create: async (workout: ClientWorkout) =>
      show(await track(() => upsertClientWorkoutRow(workout, coachUserId, auth.current))),
    /** Gives what the server has, with the marks that another device has made meanwhile. */
    start: async (workout: ClientWorkout) =>
      show(await track(() => startClientWorkoutRow(workout, nowInstant(), auth.current))),
    /** Without a change of the bundle: while the workout runs, its screen knows the newest version. */
    saveMarks: (workout: ClientWorkout) => track(() => saveClientWorkoutMarks(workout, coachUserId, auth.current)),
    /** For a start: another device may have begun since the last refresh, or the answer to a first try was lost. */
    readOfProgram: (date: LocalDate, programId: string) => listProgramWorkoutsOn(date, programId, auth.current),
    readNews: (known: ClientWorkout) => readClientWorkoutNews(known, auth.current),
    replace: async (edited: ClientWorkout, opened: ClientWorkout) => show(await track(() => replace(edited, opened))),
    async remove(id: string) {
      await track(() => deleteClientWorkoutRow(id, auth.current));
      forget(id);
    },
    forget,
  };
}
