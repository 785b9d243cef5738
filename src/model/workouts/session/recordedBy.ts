import type { WorkoutSet } from '@/model/records/workout';

const CLIENT_MARK_TEXT = 'отметил клиент';

/** Coach and client both write the executions and sets of a session. */
export type MarkSide = 'coach' | 'client';

type Recorded = Pick<WorkoutSet, 'recordedBy'>;

export function isRecordedByClient(row: Recorded): boolean {
  return row.recordedBy === 'client';
}

export function sideOf(row: Recorded): MarkSide {
  return isRecordedByClient(row) ? 'client' : 'coach';
}

export function clientMarkLabel(set: Recorded): string | null {
  return isRecordedByClient(set) ? CLIENT_MARK_TEXT : null;
}
