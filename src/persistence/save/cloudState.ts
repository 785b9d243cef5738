/** What of the document is stored by a save. */
import { exercisesStoredInCloud } from '@/model/exercises/builtinOverlay';
import type { AppState } from '@/model/records/appState';
import type { Exercise } from '@/model/records/exercise';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { byId } from '@/model/slices/sliceIndex';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import type { DocumentChange } from '@/persistence/changes/documentEdits';
import { textField } from '@/persistence/changes/documentEdits';

/** A document as the tables hold it, or are to hold it. */
export interface CloudDocument {
  readonly state: AppState;
  /** The exercises that have a row. */
  readonly exercises: readonly Exercise[];
  readonly hasRegulation: boolean;
}

/** Of the executions and sets only the coach's own, and only those of the sessions that a change has touched. */
export interface CloudState extends CloudDocument {
  readonly executions: readonly ExerciseExecution[];
  readonly sets: readonly WorkoutSet[];
}

export function toCloudDocument(state: AppState): CloudDocument {
  return { state, exercises: exercisesStoredInCloud(state), hasRegulation: true };
}

export function toCloudState(document: CloudDocument, touchedSessionIds: ReadonlySet<string>): CloudState {
  const workouts = [...touchedSessionIds]
    .filter((id) => byId(document.state.sessions).has(id))
    .map((id) => coachRowsOfSession(document.state, id));
  return {
    ...document,
    executions: workouts.flatMap(({ executions }) => executions),
    sets: workouts.flatMap(({ sets }) => sets),
  };
}

export function coachRowsOfSession({ exerciseExecutions, workoutSets }: AppState, sessionId: string) {
  return {
    executions: executionsOfSession(exerciseExecutions, sessionId).filter((row) => !isRecordedByClient(row)),
    sets: setRowsOfSession(workoutSets, sessionId).filter((row) => !isRecordedByClient(row)),
  };
}

export function touchedSessionIds(changes: readonly DocumentChange[]): Set<string> {
  const ids = new Set<string>();
  for (const { collection, key, before, record } of changes) {
    if (collection === 'sessions' && !(before && record)) ids.add(key);
    if (collection !== 'workoutSets' && collection !== 'exerciseExecutions') continue;
    for (const version of [before, record]) if (version) ids.add(textField(version, 'sessionId') ?? '');
  }
  return ids;
}
