/** The one-time move of a document from the days when everything was kept on the device. */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { readBootAnswers, writeBootAnswers } from '@/core/auth/bootAnswers';
import { fetchMigrationStatus, setMigrationStatus } from '@/persistence/account/coachRow';
import { hasLocalData, readLocalDataOwner } from '@/persistence/local/localDocumentStore';

type MigrationDecision = 'show-choice' | 'auto-start-fresh-then-enter' | 'enter-app';

export const DECIDED = { migrationDone: true, migrationUnfinished: undefined } as const;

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

export async function markFresh(sessionRef: AuthSessionRef, userId: string): Promise<void> {
  await setMigrationStatus(sessionRef, userId, 'started_fresh');
  writeBootAnswers(userId, DECIDED);
}

function deviceHoldsDataOf(userId: string): boolean {
  return (readLocalDataOwner() || userId) === userId && hasLocalData();
}
