import type { AuthSessionRef } from '@/core/auth/authSession';
import { readBootAnswers, writeBootAnswers } from '@/core/auth/bootAnswers';
import { isOwnOrEditedExercise } from '@/model/exercises/builtinOverlay';
import type { AppState } from '@/model/records/appState';
import { fetchMigrationStatus, setMigrationStatus } from '@/persistence/account/coachRow';
import type { CloudDataStore, DataStore } from '@/state/dataStore';
import { DECIDED, markFresh } from './migration';

/** The account is promised to be empty, so the half of a failed copy goes. Its source is still on the device. */
export async function startFresh(sessionRef: AuthSessionRef, userId: string, cloud: CloudDataStore): Promise<void> {
  // Asked anew: another device may have made the choice meanwhile, and worked since.
  const undoCopy =
    readBootAnswers(userId).migrationUnfinished && (await fetchMigrationStatus(sessionRef, userId)) === 'pending';
  if (undoCopy) await cloud.resetAll();
  await markFresh(sessionRef, userId);
}

export async function moveToCloud(
  sessionRef: AuthSessionRef,
  userId: string,
  local: DataStore,
  cloud: DataStore,
): Promise<void> {
  const document = await local.load();
  // A save relies on what the load before it has learnt about the server's rows.
  const before = await cloud.load();
  // Only what this copy has written may ever be taken back.
  if (holdsNoWork(before)) writeBootAnswers(userId, { migrationUnfinished: true });
  await cloud.save(document);
  writeBootAnswers(userId, DECIDED);
  await setMigrationStatus(sessionRef, userId, 'migrated').catch((error: unknown) => {
    console.error('Перенос данных завершён, но не удалось обновить migration_status', error);
  });
}

function holdsNoWork({ clients, exercises, programs, sessions, notes, services }: AppState): boolean {
  const ownExercises = exercises.filter(isOwnOrEditedExercise);
  return [clients, ownExercises, programs, sessions, notes, services].every((slice) => slice.length === 0);
}
