import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { isOtherProgramDay } from '@/model/sessions/programStart';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';

/**
 * Whether the edited session gets another program day and yet keeps the exercises of the stored one: a plan is put
 * together once, when its screen is first opened. What the client has changed before that is no plan.
 */
export function keepsOtherExercises(
  edited: Session,
  stored: Session,
  { programs, exerciseExecutions, workoutSets }: Pick<AppState, 'programs' | 'exerciseExecutions' | 'workoutSets'>,
): boolean {
  return (
    isOtherProgramDay(edited, stored, programs) &&
    !executionsOfSession(exerciseExecutions, stored.id).every(isRecordedByClient) &&
    setRowsOfSession(workoutSets, stored.id).length === 0
  );
}
