/** The copy of a running own workout that stays on the device until the server has it. */
import { isFiniteNumber, isRecord, isText } from '@/core/narrow';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readJson } from '@/core/storage/storedValues';
import type { ClientWorkout } from '@/model/records/clientWorkout';

type WorkoutIds = Pick<ClientWorkout, 'id' | 'clientId'>;

/** The workout as it is on this device. */
export interface WorkoutDraft extends ClientWorkout {
  /** The server's version that the marks were made on. */
  readonly madeOn?: ClientWorkout;
  /** What was sent without an answer before the latest marks, so the server may have it. */
  readonly sent?: ClientWorkout;
}

export function clientWorkoutDraftKey(userId: string, coachUserId: string, { id, clientId }: WorkoutIds): string {
  return `kestrova:client-workout-draft:v1:${JSON.stringify([userId, coachUserId, clientId, id])}`;
}

export function readWorkoutDraft(storage: KeyValueStorage, key: string, workout: WorkoutIds): WorkoutDraft | null {
  return readJson(storage, key, (value) => isValidWorkoutDraft(value, workout));
}

function isValidWorkoutDraft(value: unknown, ids: WorkoutIds): value is WorkoutDraft {
  if (!isWorkout(value, ids)) return false;
  const { madeOn, sent }: WorkoutDraft = value;
  return [madeOn, sent].every((version) => version === undefined || isWorkout(version, ids));
}

function isWorkout(value: unknown, { id, clientId }: WorkoutIds): value is ClientWorkout {
  if (!isRecord(value) || value['id'] !== id || value['clientId'] !== clientId) return false;
  return isText(value['date']) && isListOf(value['exercises'], isExercise);
}

function isExercise({ id, exerciseId, name, sets }: Record<string, unknown>): boolean {
  return isText(id) && isText(exerciseId) && isText(name) && isListOf(sets, isSet);
}

function isSet({ reps, weight, done }: Record<string, unknown>): boolean {
  return isFiniteNumber(reps) && typeof done === 'boolean' && (weight === undefined || isFiniteNumber(weight));
}

function isListOf(value: unknown, accepts: (item: Record<string, unknown>) => boolean): boolean {
  return Array.isArray(value) && value.every((item) => isRecord(item) && accepts(item));
}
