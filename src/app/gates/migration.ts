/** The one-time move of a document from the days when everything was kept on the device. */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { readBootAnswers, writeBootAnswers } from '@/core/auth/bootAnswers';
import { isOwnOrEditedExercise } from '@/model/exercises/builtinOverlay';
import type { AppState } from '@/model/records/appState';
import { fetchMigrationStatus, setMigrationStatus } from '@/persistence/account/coachRow';
import { hasLocalData, readLocalDataOwner } from '@/persistence/local/localDocumentStore';
import type { CloudDataStore, DataStore } from '@/state/dataStore';

type MigrationDecision = 'show-choice' | 'auto-start-fresh-then-enter' | 'enter-app';

const DECIDED = { migrationDone: true, migrationUnfinished: undefined } as const;

function decideMigration(status: string, deviceHoldsData: boolean): MigrationDecision {
  if (status !== 'pending') return 'enter-app';
  return deviceHoldsData ? 'show-choice' : 'auto-start-fresh-then-enter';
}

/** Settles whatever can be settled without the coach. True when he has to choose. */
export async function needsMigrationChoice(sessionRef: AuthSessionRef, userId: string): Promise<boolean> {
  const status = await fetchMigrationStatus(sessionRef, userId);
  if (status === 'pending' && readBootAnswers(userId).migrationDone) {
    // The copy was made and only its mark was lost. A second copy would replace all the work done since.
    await setMigrationStatus(sessionRef, userId, 'migrated');
    return false;
  }
  // The old document may be large: it is read only when it can matter.
  switch (decideMigration(status, status === 'pending' && deviceHoldsDataOf(userId))) {
    case 'show-choice':
      return true;
    case 'auto-start-fresh-then-enter':
      await markFresh(sessionRef, userId);
      return false;
    case 'enter-app':
      writeBootAnswers(userId, DECIDED);
      return false;
  }
}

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

async function markFresh(sessionRef: AuthSessionRef, userId: string): Promise<void> {
  await setMigrationStatus(sessionRef, userId, 'started_fresh');
  writeBootAnswers(userId, DECIDED);
}

function holdsNoWork({ clients, exercises, programs, sessions, notes, services }: AppState): boolean {
  const ownExercises = exercises.filter(isOwnOrEditedExercise);
  return [clients, ownExercises, programs, sessions, notes, services].every((slice) => slice.length === 0);
}

function deviceHoldsDataOf(userId: string): boolean {
  return (readLocalDataOwner() || userId) === userId && hasLocalData();
}
