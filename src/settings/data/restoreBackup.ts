import type { AuthSessionRef } from '@/core/auth/authSession';
import { mergeRefusalText } from '@/model/clients/mergePreview';
import type { StoredDocument } from '@/model/document/storedDocument';
import { mergesUnknownTo } from '@/model/document/unknownMerges';
import type { AppState } from '@/model/records/appState';
import { findById, without } from '@/model/slices/listEdits';
import { type ParsedBackup, parseBackupFile, readBackupText } from '@/persistence/local/backupFile';
import { loadCardIdsSince, withClientEntries } from '@/persistence/local/clientEntries';
import { KEPT_RECORDS_TEXT, withKeptRecords } from '@/persistence/local/keptRecords';
import type { AppActions } from '@/state/actions/appActions';

/** A save that the server refuses never ends. */
const SAVE_WAIT_MS = 20_000;

const NOT_REPLACED = 'Сервер не ответил — данные не заменены. Попробуйте ещё раз.';

const REPLACED = 'Текущие данные будут полностью заменены содержимым файла. Это действие нельзя отменить.';

export interface ReadBackup extends ParsedBackup {
  readonly question: string;
}

/** Fails with a text for the coach. */
export async function readBackup(file: File, account: string, getState: () => AppState): Promise<ReadBackup> {
  const backup = parseBackupFile(await readBackupText(file), account);
  const isWhole = withKeptRecords(backup.state, getState()) === backup.state;
  return { ...backup, question: isWhole ? REPLACED : `${REPLACED} ${KEPT_RECORDS_TEXT}` };
}

/** Replaces the document, on top of what the coach has at that moment. Fails with a text for him. */
export async function restoreBackup(
  { state: backup, copiedAt }: Pick<ParsedBackup, 'state' | 'copiedAt'>,
  actions: AppActions,
  getState: () => AppState,
  auth: AuthSessionRef,
): Promise<void> {
  await actions.loadNewest();
  await repeatMerges(backup, actions, getState);
  const accountIds = await actions.loadAccountClientIds?.();
  const erased = accountIds && copiedAt ? await loadCardIdsSince(copiedAt, auth) : new Set<string>();
  const current = getState();
  const restored = withKeptRecords(backup, current, accountIds);
  // Without a server there is nobody but the coach who could have changed them.
  actions.importState(accountIds ? withClientEntries(restored, current, erased) : restored);
  if (mergesUnknownTo(backup, current).length > 0) await showParted(actions);
}

/**
 * As the server stores a merged card that has come back, it returns to it what its client has paid and booked since. Only
 * a load brings that here. Without a connection the next poll sees to it.
 */
async function showParted({ loadNewest, whenSettled }: AppActions): Promise<void> {
  await inTime(whenSettled())
    .then(loadNewest)
    .catch(() => {});
}

/**
 * An older backup may have parted two cards that this one knows as one. Only a merge moves the client's account: without
 * it he would be left on an empty card. Two clients who sign in by now can't be merged, and stay apart.
 */
async function repeatMerges(
  backup: StoredDocument,
  { importState, loadAccountClientIds, loadNewest, mergeClients, whenSettled }: AppActions,
  getState: () => AppState,
): Promise<void> {
  for (const { kept, mergedId } of mergesUnknownTo(getState(), backup)) {
    const state = getState();
    const present = findById(state.clients, kept.id);
    if (!present || present.status === 'deleted') {
      const { mergedIds: _, ...card } = kept;
      importState({ ...state, clients: [...without(state.clients, ({ id }) => id === kept.id), card] });
    }
    const accountIds = await loadAccountClientIds?.();
    if (mergeRefusalText(getState(), kept.id, mergedId, accountIds ?? null)) continue;
    try {
      await inTime(whenSettled());
      await mergeClients(kept.id, mergedId);
    } catch (cause) {
      throw new Error(NOT_REPLACED, { cause });
    }
    // The import is saved as what differs from the server's rows, and the merge has changed them.
    await loadNewest();
  }
}

function inTime(work: Promise<void>): Promise<void> {
  return Promise.race([work, new Promise<never>((_, reject) => setTimeout(reject, SAVE_WAIT_MS))]);
}
