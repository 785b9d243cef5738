/**
 * Some things outlast a backup that knows nothing of them. A package that has a log is never deleted: the server
 * refuses. So what its client has paid and what was held on it stays too, or he would come back as a debtor. And what
 * clients have asked for and were granted stays, because they rely on it.
 */
import { grantedSince, hoursGivenAway } from '@/model/document/grantedSince';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import type { StoredDocument } from '@/model/document/storedDocument';
import { mergesUnknownTo } from '@/model/document/unknownMerges';
import { mergeBuiltinExercises } from '@/model/exercises/builtinOverlay';
import { findContract } from '@/model/money/contracts/contractIndex';
import { sessionChargesOfContract } from '@/model/money/contracts/deductedUnits';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import { without } from '@/model/slices/listEdits';
import { byId, groupBy } from '@/model/slices/sliceIndex';
import { COLLECTION_NAMES, COLLECTIONS, type CollectionName } from '@/persistence/changes/collections';
import { textField } from '@/persistence/changes/documentEdits';
import { ownerFields } from '@/persistence/changes/owners';

export const KEPT_RECORDS_TEXT =
  'Пакеты, которых нет в файле, останутся — вместе с их клиентами, оплатами и тренировками. Останутся и клиенты, которые подключились после копии, и всё, что вы с тех пор подтвердили.';

interface Part {
  readonly collection: CollectionName;
  readonly record: object;
}

/** What a record belongs to. It stays with any of them, and they with it. */
const OWNERS = ['clientId', 'pairClientId', 'sessionId', 'contractId'];

/**
 * The backup with the packages that were sold after it, and the requests that were granted after it. One of a client
 * whom the backup lacks brings his whole card, and each record brings what it names: a session its program, a package
 * its service.
 */
export function withKeptRecords(
  backup: StoredDocument,
  current: AppState,
  accountClientIds: ReadonlySet<string> = new Set(),
): StoredDocument {
  const known = byId(backup.activeContracts ?? []);
  const logged = new Set(current.contractEvents.map(({ contractId }) => contractId));
  const packages = current.activeContracts.filter(({ id }) => !known.has(id) && logged.has(id));
  const requests = new Set([...grantedSince(backup, current, accountClientIds), ...partedCards(backup, current)]);
  if (packages.length === 0 && requests.size === 0) return backup;
  const granted = new Set([...requests, ...accountsOfPayers(backup, current, packages, requests)]);

  // With the catalogue in it, a built-in exercise is nothing that the backup lacks.
  const whole = normalizeAppState({ ...backup, exercises: mergeBuiltinExercises(backup.exercises) });
  return withLaterRecords(whole, current, packages, granted);
}

function withLaterRecords(
  whole: AppState,
  current: AppState,
  packages: readonly Contract[],
  granted: ReadonlySet<string>,
): AppState {
  const restored = withoutEarlierVersions(whole, current, packages, granted);
  const missing = COLLECTION_NAMES.flatMap((collection) => missingFrom(restored, current, collection));
  const byOwnId = groupBy(missing, ({ record }) => textField(record, 'id'));
  const owned = missing.flatMap((part) => ownersOf(part).map((owner) => ({ owner, part })));
  const byOwner = groupBy(owned, ({ owner }) => owner);

  const kept = new Set<Part>();
  const open = [...packages.map(({ id }) => id), ...granted].flatMap((id) => byOwnId.get(id) ?? []);
  for (let part = open.pop(); part; part = open.pop()) {
    if (kept.has(part)) continue;
    kept.add(part);
    const owners = ownersOf(part);
    for (const id of textsIn(part.record)) {
      // A card is not kept for its payer's or its friend's sake.
      const mayBeCard = owners.includes(id);
      open.push(...(byOwnId.get(id) ?? []).filter(({ collection }) => mayBeCard || collection !== 'clients'));
    }
    for (const { part: own } of byOwner.get(textField(part.record, 'id') ?? '') ?? []) open.push(own);
  }

  const inOrder = missing.filter((part) => kept.has(part));
  const byCollection = groupBy(inOrder, ({ collection }) => collection);
  const document = [...byCollection].reduce<AppState>((state, [collection, parts]) => {
    const { read, write } = COLLECTIONS[collection];
    return write(state, [...read(state), ...parts.map(({ record }) => record)]);
  }, restored);
  // Whoever has lost his hour to one of them keeps what he has now, which may have cost a third one his.
  const losers = hoursGivenAway(document.sessions, whole.sessions, current.sessions);
  return losers.length === 0 ? document : withLaterRecords(whole, current, packages, new Set([...granted, ...losers]));
}

/**
 * Money that has changed hands is a fact, and a client's payments make sense only together: an advance buys a package, a
 * refund divides a payment. So whoever has bought or paid something since keeps all of them as they are now, and with
 * them his packages that were cancelled or got their price since: the money is booked by that.
 */
function accountsOfPayers(
  { payments: earlier = [], activeContracts = [] }: StoredDocument,
  current: AppState,
  packages: readonly Contract[],
  granted: ReadonlySet<string>,
): readonly string[] {
  const requests = [...current.paymentClaims, ...current.programPurchases].filter(({ id }) => granted.has(id));
  const cards = byId(current.clients);
  // In the backup, some of it may be on a card that was merged into his since. The server knows what is whose.
  const payers = new Set(
    [...packages, ...requests].flatMap(({ clientId }) => [clientId, ...(cards.get(clientId)?.mergedIds ?? [])]),
  );
  const later = current.payments.filter(({ id }) => !byId(earlier).has(id));
  const soldOtherwise = activeContracts.filter(({ id, priceSnapshot }) => {
    const contract = findContract(current.activeContracts, id);
    return contract && (contract.status === 'cancelled' || contract.priceSnapshot !== priceSnapshot);
  });
  return [...earlier, ...later, ...soldOtherwise].flatMap(({ id, clientId }) => (payers.has(clientId) ? [id] : []));
}

/**
 * Two cards that the backup knows as one stay as they are now if they can't be merged again, for instance because a client
 * signs in by each: nobody can tell what on the one card of the backup is whose.
 */
function partedCards(backup: StoredDocument, current: AppState): readonly string[] {
  const cards = new Set(mergesUnknownTo(current, backup).flatMap(({ kept, mergedId }) => [kept.id, mergedId]));
  if (cards.size === 0) return [];
  return COLLECTION_NAMES.flatMap((collection) =>
    COLLECTIONS[collection].read(current).flatMap((record) => {
      const id = textField(record, 'id');
      return id && [id, textField(record, 'clientId')].some((name) => name && cards.has(name)) ? [id] : [];
    }),
  );
}

/**
 * Of a session, payment or reward that the backup has from before it belonged to these packages, the later version
 * stays, and of what was granted since.
 */
function withoutEarlierVersions(
  restored: AppState,
  current: AppState,
  packages: readonly Contract[],
  granted: ReadonlySet<string>,
): AppState {
  const sold = byId(packages);
  const charged = new Set(
    packages.flatMap(({ id }) => [...sessionChargesOfContract(current.contractEvents, id).keys()]),
  );
  const later: ReadonlySet<unknown> = new Set([
    ...granted,
    ...current.sessions.flatMap(({ id }) => (charged.has(id) ? [id] : [])),
    ...[...current.payments, ...current.rewardGrants].flatMap(({ id, contractId }) =>
      contractId && sold.has(contractId) ? [id] : [],
    ),
  ]);
  return COLLECTION_NAMES.reduce((state, collection) => {
    const { read, write } = COLLECTIONS[collection];
    const fields = [
      'id',
      ...ownerFields(collection).flatMap(([field, owner]) => (owner === 'sessions' ? [field] : [])),
    ];
    return write(
      state,
      without(read(state), (record) => fields.some((field) => later.has(Reflect.get(record, field)))),
    );
  }, restored);
}

function missingFrom(restored: AppState, current: AppState, collection: CollectionName): Part[] {
  const { read, keyOf } = COLLECTIONS[collection];
  // A merge changes the key of a record that names its client there, but not its id.
  const namesOf = (record: object) => [keyOf(record)].concat(textField(record, 'id') ?? []);
  const present = new Set(read(restored).flatMap(namesOf));
  return read(current).flatMap((record) =>
    namesOf(record).some((name) => present.has(name)) ? [] : [{ collection, record }],
  );
}

function ownersOf({ record }: Part): string[] {
  return OWNERS.flatMap((field) => textField(record, field) ?? []);
}

/** All ids that the record names are among them. */
function textsIn(record: object): Set<string> {
  const texts = new Set<string>();
  JSON.stringify(record, (_, value: unknown) => {
    if (typeof value === 'string') texts.add(value);
    return value;
  });
  return texts;
}
