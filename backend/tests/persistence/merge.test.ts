/*
 * Merging two client cards exists twice: `rpcMergeClients` changes the stored rows,
 * `mergeClientsInState` the document in memory. The tests here hold the two to the same result.
 * Each stores its cards, reads the document, merges it both ways and compares the rows read back
 * with the computed state. The first read has to come before the call, since that call changes the
 * rows which the model's version starts from.
 */
import { expect, test } from 'vitest';
import { sameValue } from '@/core/fields';
import { fromDbId } from '@/core/ids/dbIds';
import { insertRows } from '@/core/rest/writeRows';
import { mergeClientsInState } from '@/model/clients/clientMerge';
import { findById } from '@/model/slices/listEdits';
import { aState } from '@/model/testing/samples';
import { rpcMergeClients } from '@/persistence/coach/cardCalls';
import * as load from '@/persistence/coach/documentLoaders';
import { createClientsRepository } from '@/persistence/coach/tableRepositories';
import { TABLES } from '@/persistence/save/cloudTables';
import type { TestUser } from '../../local/testBackend';
import type { Row } from '../../local/testRequests';
import { aFullCard, newRow } from '../support/fullRecords';
import { newCard, newCoach, newContract } from '../support/people';
import { add, insert, must, patch } from '../support/steps';
import { AT, authOf, setUpApplication } from './application';

const application = setUpApplication();

type Name = 'kept' | 'merged' | 'third' | 'fourth';
/**
 * `kept` and `merged` hold the columns in which a card differs from the one `newCard` makes; a
 * scene leaves out what does not matter to it.
 */
interface Scene {
  readonly kept?: Row;
  readonly merged?: Row;
  /** Who is paid for by whom. */
  readonly payers?: readonly (readonly [ward: Name, payer: Name])[];
}

const INJURY = { health_notes: 'грыжа L5', health_notes_client_changed_at: AT };
/**
 * The coach's and the client's columns hold different values for the same facts, so picking the
 * wrong side shows. The tags share `b` and are unsorted, so a difference in order or in handling
 * doubles shows as well.
 */
const BY_COACH = { phone: '1', gender: 'male', birth_date: '1990-01-01', goal: 'А', tags: ['b', 'a'] };
const BY_CLIENT = { client_phone: '2', client_gender: 'female', client_birth_date: '1991-02-02', tags: ['c', 'b'] };

test.for<[string, Scene]>([
  ['only the merged card is filled', { merged: { ...BY_COACH, ...BY_CLIENT, ...INJURY, shop_enabled: true } }],
  ['the client trains on the merged card', { kept: { status: 'archived' }, merged: { status: 'paused' } }],
  ['the merged card is archived', { merged: { status: 'archived' } }],
  ['the client has filled the kept card', { kept: BY_CLIENT, merged: BY_COACH }],
  ['only the client has filled the merged card', { merged: BY_CLIENT }],
  [
    'the client has filled the merged card',
    { kept: { ...BY_COACH, health_notes: 'колено' }, merged: { ...BY_CLIENT, ...INJURY } },
  ],
  [
    'the merged card pays for the kept one and for a third',
    {
      payers: [
        ['kept', 'merged'],
        ['third', 'merged'],
      ],
    },
  ],
  [
    'the kept card pays for the merged one and for a third',
    {
      payers: [
        ['merged', 'kept'],
        ['third', 'kept'],
      ],
    },
  ],
  ['a third pays for the merged card', { payers: [['merged', 'third']] }],
  ['a third pays for the kept card', { payers: [['kept', 'third']] }],
  [
    'a third pays for the merged card, and the kept one for a fourth',
    {
      payers: [
        ['merged', 'third'],
        ['fourth', 'kept'],
      ],
    },
  ],
])('after a merge the document equals the stored rows when %s', async ([, scene]) => {
  const coach = await newCoach(application.backend());
  const cards = {
    kept: await newCard(coach, scene.kept),
    merged: await newCard(coach, scene.merged),
    third: await newCard(coach),
    fourth: await newCard(coach),
  };
  const { kept, merged, third } = cards;
  // `['third', 'merged']` writes the merged card's id into the third's `payer_client_id`. With
  // `['kept', 'merged']`, simply swapping the merged id for the kept one would leave the kept card
  // paying for itself.
  for (const [ward, payer] of scene.payers ?? []) {
    const link = { payer_client_id: cards[payer].client_id, guardian_view: true };
    await must(patch(coach, 'clients', cards[ward].client_id, link));
  }
  // The third client's contract and reward mention the merged card, the reward through its
  // `period`. The comparison thus also covers rows that belong to neither of the two cards.
  await newContract(coach, third, { pair_client_id: merged.client_id });
  await add(coach, 'reward_grants', { ...third, kind: 'friend', period: merged.client_id });
  // Both cards get a policy and a snooze, so the merge meets two rows where one card remains. The
  // index serves as the hours, 0 for the kept card and 1 for the merged one, which tells whose
  // policy survived.
  for (const [hours, card] of [kept, merged].entries()) {
    await must(insert(coach, 'client_policy_overrides', { ...card, cancellation_window_hours: hours }));
    const snooze = { item_id: `debt:c-${card.client_id}`, snoozed_until: AT, updated_at: AT };
    await must(insert(coach, 'attention_snooze', { coach_id: coach.id, ...snooze }));
  }

  // The tables hold database ids, while both merges take the ids of the document.
  const [keepId, mergeId] = [fromDbId('c', kept.client_id), fromDbId('c', merged.client_id)];
  const before = await storedDocument(coach);
  await rpcMergeClients(keepId, mergeId, coach);
  expect(await storedDocument(coach)).toEqual(mergeClientsInState(before, keepId, mergeId));
});

test('an empty card takes over what is known of the client, and stays what it is', async () => {
  const coach = await newCoach(application.backend());
  const [kept, payer] = [await newCard(coach), await newCard(coach)];
  // The full card is built with the id of another card, which is stored beforehand.
  const merged = aFullCard(fromDbId('c', payer.client_id));
  await insertRows('clients', [newRow(TABLES.clients, merged, coach.id)], coach);

  const keepId = fromDbId('c', kept.client_id);
  const before = await storedDocument(coach);
  const after = mergeClientsInState(before, keepId, merged.id);
  await rpcMergeClients(keepId, merged.id, coach);
  expect(await storedDocument(coach)).toEqual(after);
  const card = findById(after.clients, keepId);
  // Collects the fields in which the card after the merge differs from the merged one. If the kept
  // card were not found, each defined value would count as different and the check below would
  // fail.
  const left = Object.entries(merged).filter(([name, value]) => !sameValue(Reflect.get(card ?? {}, name), value));
  // The exact list of what is not taken over: `id` is here because the kept card keeps its own. A
  // filled field that stops being carried over, or starts to be, fails the test until this list is
  // changed on purpose.
  expect(new Set(left.map(([name]) => name))).toEqual(
    new Set([
      ...['id', 'name', 'initials', 'color', 'status', 'clientJoinedAt', 'clientLeftAt', 'hasLeft', 'programId'],
      ...['mergedIds', 'selfWorkouts', 'clientEditSets', 'clientEditExercises'],
      ...['telegramReminder', 'telegramReminderTime', 'telegramBlockNoticeOff', 'shopEnabled', 'shopHiddenVariantIds'],
    ]),
  );
});

/**
 * Reads the rows anew at each call, through the repository and loaders of the application. Only
 * these five lists come from storage; the rest is what `aState` fills in, so a merge that touches
 * another table needs its list added here to be compared.
 */
async function storedDocument(coach: TestUser) {
  return aState({
    clients: await createClientsRepository(authOf(coach), coach.id).list(),
    activeContracts: await load.listActiveContracts(coach.id, coach),
    rewardGrants: await load.listRewardGrants(coach.id, coach),
    clientPolicyOverrides: await load.listClientPolicyOverrides(coach.id, coach),
    attentionSnooze: await load.listAttentionSnooze(coach.id, coach),
  });
}
