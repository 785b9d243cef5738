/**
 * One device deletes a card or a session while the other, unaware, records something under it. Whichever of them
 * comes second, what was typed wins over the deletion. Against a reset of the whole account it does not.
 */

import { isOneOf } from '@/core/narrow';
import { hasNetDeduction } from '@/model/money/contracts/deductedUnits';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { byId } from '@/model/slices/sliceIndex';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import { WHOLE } from '@/persistence/changes/changedFields';
import { COLLECTION_NAMES, COLLECTIONS, type CollectionName, recordAddress } from '@/persistence/changes/collections';
import { type Edit, textField } from '@/persistence/changes/documentEdits';
import { type OwnerName, ownerFields } from '@/persistence/changes/owners';
import { isOnlyFollowing, mergeUnsavedEdits } from './mergeEdits';

const WORKOUT_FACTS = ['exerciseExecutions', 'workoutSets'] as const;
/** What comes back with a session. Its messages are no edits of this device. */
const WORKOUT_PARTS = COLLECTION_NAMES.filter(
  (name) => name !== 'workoutMessages' && ownerFields(name).some(([, owner]) => owner === 'sessions'),
);
const CARD_HISTORY = [
  'sessions',
  'activeContracts',
  'payments',
  'notes',
  'bodyCompositionAnalyses',
  'bodyMeasurements',
] as const;

/**
 * The edits as they apply to what the server holds now. A deleted session or card under which the server has work
 * that this device never saw stays, with all that went with it. Any other takes along what still hangs on it.
 */
export function settleDeletions(loaded: AppState, edits: readonly Edit[]): readonly Edit[] {
  const isOwner = ({ collection }: Edit) => collection === 'sessions' || collection === 'clients';
  const deleted = new Set(edits.filter((edit) => isDeletion(edit) && isOwner(edit)).map(addressOf));
  if (deleted.size === 0) return edits;

  const edited = new Set(edits.map(addressOf));
  const deletedIds = new Set(edits.filter((edit) => deleted.has(addressOf(edit))).map(({ key }) => key));
  const dependents = COLLECTION_NAMES.flatMap((name) => dependentsOf(loaded, name, deletedIds));
  const staying = new Set(sessionsHeldElsewhere(loaded, edits, deletedIds));
  const keepOwners = (edit: Edit) => {
    for (const address of ownersOf(edit)) if (deleted.has(address)) staying.add(address);
  };
  // A deletion takes along all the facts that its tab knew: any that are left among the edits are another tab's.
  for (const edit of edits) if (isOneOf(WORKOUT_FACTS, edit.collection)) keepOwners(edit);
  for (const edit of [...WORKOUT_FACTS, ...CARD_HISTORY].flatMap((name) =>
    dependents.filter((one) => one.collection === name),
  )) {
    // Of a client's own records, only those in a session leave an edit behind when they go with their owner.
    const leavesEdit =
      isOneOf(WORKOUT_FACTS, edit.collection) || !COLLECTIONS[edit.collection].isWrittenDirectly?.(edit.record);
    const isOthersWork = leavesEdit && !edited.has(addressOf(edit));
    if (isOthersWork || staying.has(addressOf(edit))) keepOwners(edit);
  }
  // Sessions come before their workouts in the list of collections.
  for (const edit of dependents) {
    if (ownersOf(edit).some((address) => staying.has(address))) staying.add(addressOf(edit));
  }

  const leftOver = dependents.filter((edit) => !edited.has(addressOf(edit))).map((edit) => ({ ...edit, record: null }));
  return [...edits, ...leftOver].filter((edit) => !isDeletion(edit) || !staying.has(addressOf(edit)));
}

/**
 * The addresses of the deleted sessions that were held without this device's knowledge: nobody has given back the charge
 * (that of a removed client stands anyway), or the card went as one without a history.
 */
function sessionsHeldElsewhere(loaded: AppState, edits: readonly Edit[], deletedIds: ReadonlySet<string>): string[] {
  const ofBooks = edits.filter(({ collection }) => collection === 'contractEvents' || collection === 'clients');
  const books = mergeUnsavedEdits(loaded, ofBooks);
  // A backup replaces a card with its packages and payments.
  const deletedAt = new Map(edits.filter(isDeletion).map(({ key, changed }) => [key, changed?.[WHOLE]]));
  const money = [...loaded.activeContracts, ...loaded.payments].filter(({ id }) => deletedAt.has(id));
  const replaced = new Set(money.map(({ clientId }) => clientId));
  function isHeldElsewhere(session: Session): boolean {
    const { id, clientId, status } = session;
    if (byId(books.clients).has(clientId))
      return hasLiveCard(books, session) && hasNetDeduction(books.contractEvents, id);
    // One that was deleted before its card was looked at.
    const wentAlong = deletedAt.get(id) === deletedAt.get(clientId);
    return wentAlong && (isHeldStatus(status) || status === 'no_show') && !replaced.has(clientId);
  }
  return [...deletedIds]
    .flatMap((id) => byId(loaded.sessions).get(id) ?? [])
    .filter(isHeldElsewhere)
    .map(({ id }) => recordAddress('sessions', id));
}

function hasLiveCard({ clients }: AppState, session: object): boolean {
  const card = byId(clients).get(textField(session, 'clientId') ?? '');
  return card !== undefined && card.status !== 'deleted';
}

/** Whether the edits stand on something that another device has deleted. */
export function hasLostOwners(loaded: AppState, merged: AppState, edits: readonly Edit[]): boolean {
  return edits.some(
    (edit) =>
      edit.record !== null &&
      (lostOwnersOf(edit, merged).length > 0 ||
        lacksExecution(edit, merged) ||
        (edit.collection === 'sessions' && !byId(loaded.sessions).has(edit.key))),
  );
}

/** What the edits stand on, taken from the device's own copy: a session comes back with its whole workout. */
export function lostOwners(loaded: AppState, merged: AppState, edits: readonly Edit[], own: AppState): Edit[] {
  const found = new Map<string, Edit>();
  const revivedSessions = new Set<string>();

  function visit(edit: Edit): void {
    if (edit.collection === 'sessions' && !byId(loaded.sessions).has(edit.key)) revivedSessions.add(edit.key);
    for (const [collection, key] of lostOwnersOf(edit, merged)) {
      const record = byId<{ readonly id: string }>(own[collection]).get(key);
      if (record) add({ collection, key, record });
    }
  }

  function add(edit: Edit): void {
    if (found.has(addressOf(edit))) return;
    found.set(addressOf(edit), edit);
    visit(edit);
  }

  for (const edit of edits) if (edit.record) visit(edit);
  if (revivedSessions.size === 0) return [...found.values()];
  const edited = new Set(edits.map(addressOf));
  const workouts = WORKOUT_PARTS.flatMap((part) => dependentsOf(own, part, revivedSessions));
  return [...found.values(), ...workouts.filter((edit) => !edited.has(addressOf(edit)))];
}

/**
 * The addresses of edits that stand on something which is in none of these documents: one tab has worked on a card that
 * another has deleted. Only the first still has the card, and brings it back when it saves its work itself.
 */
export function editsWithoutOwner(edits: readonly Edit[], ...books: readonly (AppState | null)[]): Set<string> {
  const lost = new Set<string>();
  const added = new Set(edits.filter((edit) => !isDeletion(edit) && !isOnlyFollowing(edit)).map(addressOf));
  const isLost = ([owner, id]: [OwnerName, string]) =>
    lost.has(recordAddress(owner, id)) ||
    (!added.has(recordAddress(owner, id)) &&
      !books.some((state) => state && byId<{ readonly id: string }>(state[owner]).has(id)));
  let found: number;
  do {
    found = lost.size;
    // What stands on a lost one is lost too.
    for (const edit of edits) if (referencesOf(edit).some(isLost)) lost.add(addressOf(edit));
  } while (lost.size > found);
  return lost;
}

function lostOwnersOf(edit: Edit, state: AppState): [OwnerName, string][] {
  return referencesOf(edit).filter(([owner, id]) => !byId<{ readonly id: string }>(state[owner]).has(id));
}

function lacksExecution({ collection, record }: Edit, { exerciseExecutions }: AppState): boolean {
  if (collection !== 'workoutSets' || !record) return false;
  const executions = executionsOfSession(exerciseExecutions, textField(record, 'sessionId') ?? '');
  return !executions.some(({ exerciseId }) => exerciseId === textField(record, 'exerciseId'));
}

function referencesOf({ collection, record }: Edit): [OwnerName, string][] {
  return ownerFields(collection).flatMap(([field, owner]): [OwnerName, string][] => {
    const id = record && textField(record, field);
    return id ? [[owner, id]] : [];
  });
}

function ownersOf(edit: Edit): string[] {
  return referencesOf(edit).map(([owner, id]) => recordAddress(owner, id));
}

/** The records of a collection that name one of these ids. */
function dependentsOf(state: AppState, collection: CollectionName, ids: ReadonlySet<string>) {
  const { read, keyOf } = COLLECTIONS[collection];
  const fields = ownerFields(collection);
  return read(state)
    .filter((record) => fields.some(([field]) => ids.has(textField(record, field) ?? '')))
    .map((record) => ({ collection, key: keyOf(record), record }));
}

function addressOf({ collection, key }: Edit): string {
  return recordAddress(collection, key);
}

function isDeletion(edit: Edit): boolean {
  return edit.record === null;
}
