/** What the server gave and what the device kept become the one document that the coach works on. */
import { isRecord } from '@/core/narrow';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { scopedStorageKey } from '@/core/storage/scopedKeys';
import { readJson } from '@/core/storage/storedValues';
import { mergeAttentionSnooze } from '@/model/clients/snoozes';
import { mergeBuiltinExercises } from '@/model/exercises/builtinOverlay';
import type { AppState } from '@/model/records/appState';
import { appended } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';
import { lostExercises } from '@/model/workouts/marks/lostExercises';
import { setsBySession } from '@/model/workouts/workoutIndex';
import { recordAddress } from '@/persistence/changes/collections';
import { documentChanges, type Edit } from '@/persistence/changes/documentEdits';
import type { DeviceMemory } from '@/persistence/offline/deviceMemory';
import { editsWithoutOwner, hasLostOwners, lostOwners, settleDeletions } from '@/persistence/offline/editConflicts';
import { withStoredPackageIds } from '@/persistence/offline/legacyPackageIds';
import { withMergedCards } from '@/persistence/offline/mergedCards';
import { mergeUnsavedEdits } from '@/persistence/offline/mergeEdits';
import { readMirrors, WORKOUT_MIRROR_KEY } from '@/persistence/offline/mirrors';
import type { Outbox } from '@/persistence/offline/outbox';
import { userStorage } from '@/persistence/offline/userStorage';
import type { OvertakenEdit, RestoredUnsaved } from '@/state/dataStore';
import { withCountedBalances } from './cardBalances';
import type { LoadedDocument } from './readCloudDocument';
import {
  mergeTrainingReminders,
  readSyncedReminderIds,
  recoverTrainingReminders,
  writeSyncedReminderIds,
} from './reminderMerge';
import { withMirrors } from './withMirrors';

interface Opening {
  readonly cloud: LoadedDocument;
  /** How often the account has been reset. */
  readonly resets: number;
  readonly device: DeviceMemory;
  readonly largeOutboxes: readonly Outbox[];
  readonly storage: KeyValueStorage;
  readonly coachId: string;
}

interface Opened {
  readonly state: AppState;
  readonly restored: RestoredUnsaved | null;
  readonly overtaken: readonly OvertakenEdit[];
}

/** The device's copy, when the kept edits stand on records that only it may still have. Reads and changes nothing else. */
export async function copyIfNeeded({ cloud, resets, device, largeOutboxes }: Opening): Promise<AppState | null> {
  if (device.isErased(resets)) return null;
  const edits = device.keptWork(largeOutboxes).edits.filter((edit) => !edit.saved);
  if (edits.length === 0) return null;
  return hasLostOwners(cloud.state, mergeUnsavedEdits(cloud.state, edits), edits) ? device.readCopy() : null;
}

/** Never waits, so that no edit can be made between the last look at the kept ones and the answer. */
export function openDocument(opening: Opening, copy: AppState | null): Opened {
  const { cloud, resets, device, largeOutboxes } = opening;
  device.followResets(resets);
  const loaded = withLocalSlices(opening);
  const work = device.keptWork(largeOutboxes);
  const kept = work.edits.filter((edit) => !edit.saved);
  const placed = withMergedCards(loaded, withStoredPackageIds(loaded, kept));
  const own = device.currentState() ?? copy;
  const lost = editsWithoutOwner(placed, loaded, own);
  const hasOwner = ({ collection, key }: Edit) => !lost.has(recordAddress(collection, key));
  const asked = placed.filter(hasOwner);
  const edits = settleDeletions(loaded, asked);
  const merged = mergeUnsavedEdits(loaded, edits);
  const revived = own && edits.length > 0 ? mergeUnsavedEdits(merged, lostOwners(loaded, merged, edits, own)) : merged;
  const marked = withLostExercises(revived, loaded.exerciseExecutions, own?.exerciseExecutions ?? []);
  const whole = withCountedBalances(marked, cloud, own, edits);
  const state =
    whole.exercises === loaded.exercises ? whole : { ...whole, exercises: mergeBuiltinExercises(whole.exercises) };

  // What the server turns out to have is saved, but the old copy on the device may still lack it.
  const unsaved = documentChanges(cloud.state, state);
  const open = new Set(unsaved.map(({ collection, key }) => recordAddress(collection, key)));
  const arrived = [...work.edits.filter((edit) => edit.saved), ...edits].filter(
    ({ collection, key }) => !open.has(recordAddress(collection, key)),
  );
  device.open(state, { ...work, edits: work.edits.filter(hasOwner) }, unsaved, arrived);
  // So many edits come from a backup that was being restored.
  const { sessions } = largeOutboxes.length > 0 ? state : loaded;
  return {
    state,
    restored: edits.length > 0 && work.savedAt ? { at: work.savedAt, sessions } : null,
    overtaken: turnedDownDeletions(loaded, asked, new Set(edits)),
  };
}

function withLostExercises(state: AppState, ...earlier: readonly AppState['exerciseExecutions'][]): AppState {
  // Made now, behind the loading screen, the index only has to follow the first set that is marked.
  const sessionIds = [...setsBySession(state.workoutSets).keys()];
  const lost = sessionIds.flatMap((id) => lostExercises(state, id, ...earlier));
  return lost.length > 0 ? { ...state, exerciseExecutions: appended(state.exerciseExecutions, lost) } : state;
}

function turnedDownDeletions(loaded: AppState, asked: readonly Edit[], settled: ReadonlySet<Edit>): OvertakenEdit[] {
  return asked.flatMap((edit) => {
    const { collection, key } = edit;
    if (settled.has(edit) || (collection !== 'sessions' && collection !== 'clients')) return [];
    const record = byId<{ readonly id: string }>(loaded[collection]).get(key);
    return record ? { record, deleted: true } : [];
  });
}

function withLocalSlices({ cloud, device, storage: sharedStorage, coachId }: Opening): AppState {
  const storage = userStorage(sharedStorage, coachId);
  const mirrored = readMirrors(storage);
  const sessionIds = byId(cloud.state.sessions);
  const olderMirrorKey = scopedStorageKey(WORKOUT_MIRROR_KEY, coachId);
  const readOlderMirror = () => olderMirrorKey && readJson(sharedStorage, olderMirrorKey, isRecord);
  const local = recoverTrainingReminders(storage, readOlderMirror, mirrored.trainingReminders, sessionIds);
  const synced = readSyncedReminderIds(storage);
  const { reminders, syncedIds } = mergeTrainingReminders(cloud.state.trainingReminders, local, synced, sessionIds);
  writeSyncedReminderIds(storage, syncedIds);

  return {
    // When the device knows its unsaved edits, whatever else the mirrors have beyond the server was deleted there.
    ...(device.knowsItsEdits() ? cloud.state : withMirrors(cloud, mirrored)),
    trainingReminders: reminders,
    attentionSnooze: mergeAttentionSnooze(mirrored.attentionSnooze, cloud.state.attentionSnooze),
  };
}
