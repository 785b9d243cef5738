/** Training reminders were once kept on the device alone. None of those may be lost, and no deleted one come back. */
import { nowInstant } from '@/core/dates/instant';
import { patched } from '@/core/fields';
import { isOneOf, isRecord, isText, listOf } from '@/core/narrow';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readJson, readText, storeJson } from '@/core/storage/storedValues';
import { REMINDER_SCOPES, REMINDER_TYPES, type TrainingReminder } from '@/model/records/workout';
import { byId } from '@/model/slices/sliceIndex';

const REMINDERS_RECOVERED_KEY = 'kestrova:reminders-recovered-v1';
const REMINDERS_SYNCED_KEY = 'kestrova:reminders-synced-v1';

type SessionIds = Pick<ReadonlySet<string>, 'has'>;

/** Once on a device: takes in the reminders of the workout mirror as an older version stored it. */
export function recoverTrainingReminders(
  storage: KeyValueStorage,
  readOlderMirror: () => unknown,
  local: readonly TrainingReminder[],
  sessionIds: SessionIds,
): readonly TrainingReminder[] {
  // Whatever text is stored counts, so the mirror is read once even if it held nothing. The caller
  // has to keep the result: the next call gives back `local` alone.
  if (readText(storage, REMINDERS_RECOVERED_KEY) !== null) return local;
  const older = readOlderMirror();
  const candidates = listOf(isRecord(older) && older['trainingReminders']).filter(isReminder);
  const unknown = [...byId(candidates).values()].filter(({ id }) => !byId(local).has(id));
  // `sessionIds` must be complete by now, as a reminder whose session is absent is passed over for
  // good.
  const recovered = unknown.filter(({ sessionId }) => sessionIds.has(sessionId));
  // Five candidates with different ids, two already in `local` and one more without its session,
  // give recovered 2 and rejected 1.
  storeJson(storage, REMINDERS_RECOVERED_KEY, {
    at: nowInstant(),
    candidates: candidates.length,
    recovered: recovered.length,
    rejected: unknown.length - recovered.length,
  });
  return [...local, ...recovered];
}

/**
 * With a and b synced, b and c in the cloud, and a, b and d on the device, the result is b, c and
 * d: a was deleted elsewhere, and d, if its session exists, has yet to go up. Where both sides
 * have a reminder the cloud's copy wins, and just a missing acknowledgement is filled in from the
 * device.
 */
export function mergeTrainingReminders(
  cloud: readonly TrainingReminder[],
  local: readonly TrainingReminder[],
  synced: ReadonlySet<string>,
  sessionIds: SessionIds,
) {
  const acknowledged = cloud.map((reminder) =>
    patched(reminder, { acknowledgedAt: reminder.acknowledgedAt ?? byId(local).get(reminder.id)?.acknowledgedAt }),
  );
  // One that reached the cloud and is gone from there was deleted on another device.
  const pendingUpload = local.filter(
    ({ id, sessionId }) => !byId(cloud).has(id) && !synced.has(id) && sessionIds.has(sessionId),
  );
  // A date that can't be parsed gives NaN, which would upset the sort; 0 puts it first.
  const time = ({ createdAt }: TrainingReminder) => Date.parse(createdAt) || 0;
  // An id stays synced while the device still holds its reminder, or one deleted elsewhere would
  // look new at the next merge. Pending ones are left out.
  return {
    reminders: [...acknowledged, ...pendingUpload].sort((a, b) => time(a) - time(b)),
    syncedIds: new Set([...[...synced].filter((id) => byId(local).has(id)), ...byId(cloud).keys()]),
  };
}

export function readSyncedReminderIds(storage: KeyValueStorage): Set<string> {
  return new Set(listOf(readJson(storage, REMINDERS_SYNCED_KEY, Array.isArray)).filter(isText));
}

export function writeSyncedReminderIds(storage: KeyValueStorage, ids: Iterable<string>): void {
  storeJson(storage, REMINDERS_SYNCED_KEY, [...ids]);
}

export function addSyncedReminderIds(storage: KeyValueStorage, ids: readonly string[]): void {
  if (ids.length === 0) return;
  const synced = readSyncedReminderIds(storage);
  // The write replaces the whole list, hence the union. Nothing is written when all the ids are
  // there already.
  if (ids.some((id) => !synced.has(id))) writeSyncedReminderIds(storage, new Set([...synced, ...ids]));
}

/**
 * The text may be empty, the two ids may not.
 */
function isReminder(value: unknown): value is TrainingReminder {
  if (!isRecord(value)) return false;
  const { id, sessionId, text, scope, type } = value;
  const isFilled = (field: unknown) => isText(field) && field !== '';
  return (
    isFilled(id) &&
    isFilled(sessionId) &&
    isText(text) &&
    isOneOf(REMINDER_SCOPES, scope) &&
    isOneOf(REMINDER_TYPES, type)
  );
}
