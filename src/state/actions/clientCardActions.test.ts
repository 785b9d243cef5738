import { expect, it, vi } from 'vitest';
import { aClient, aSession, aState } from '@/model/testing/samples';
import { after, group, pass, settledStore, withFakeClock } from '@/state/testing/runningStore';

withFakeClock();

const clientJoinedAt = '2026-03-02T08:00:00.000Z';
const known = aClient({ id: 'c1', clientJoinedAt });
const invited = aClient({ id: 'c2' });
const newcomer = aClient({ id: 'c3', clientJoinedAt });

async function storeWithSlowList() {
  const first = aState({ clients: [known, invited] });
  const clients = [known, { ...invited, clientJoinedAt }, newcomer];
  const later = aState({ clients, sessions: [aSession({ clientId: 'c3' })] });
  const load = vi.fn(async () => later).mockResolvedValueOnce(first);
  const listAll = () => after(100).then(() => clients);
  return { load, ...(await settledStore(first, { ...group('clientJoined', { listAll }), load })) };
}

it('takes over the card of a newcomer with all that he brings, and the news of an invited one, by one load', async () => {
  const { actions, state, load } = await storeWithSlowList();
  await Promise.all([actions.refreshCards(), actions.refreshCards(), pass(100)]);
  await pass();
  expect(state().clients.map((client) => client.clientJoinedAt)).toEqual(Array(3).fill(clientJoinedAt));
  expect(state().sessions).toHaveLength(1);
  await Promise.all([actions.refreshCards(), pass(100)]);
  expect(load).toHaveBeenCalledTimes(2);
});

it.each(['before', 'during'])('does not bring back a card that was deleted %s the request', async (when) => {
  const { actions, state } = await storeWithSlowList();
  if (when === 'before') await actions.removeClient('c1');
  const refreshed = actions.refreshCards();
  if (when === 'during') await actions.removeClient('c1');
  await Promise.all([refreshed, pass(100)]);
  expect(state().clients.map(({ id }) => id)).not.toContain('c1');
});

it('takes over what a client writes about himself, but no answer from before his coach wrote', async () => {
  const own = { phone: '+7 900 111-22-33', gender: 'male', birthDate: '1990-03-05' } as const;
  const healthy = { healthNotes: 'Колено', healthNotesClientChangedAt: clientJoinedAt };
  const cards = [known, { ...invited, ...healthy, ...own, ownEntries: own }];
  const save = vi.fn(async () => {});
  const { actions, state } = await settledStore(aState({ clients: [known, invited] }), {
    ...group('clientJoined', { listAll: () => after(100).then(() => cards) }),
    ...group('clientHealth', { save }),
  });
  const refreshed = actions.refreshCards();
  await actions.setClientHealthNotes('c1', 'Спина', '');
  await Promise.all([refreshed, pass(100)]);
  expect(state().clients).toEqual([{ ...known, healthNotes: 'Спина' }, cards[1]]);
});

it('leaves a number that the coach has entered on another device to the document, or it would be sent again', async () => {
  const hers = { ...invited, phone: '111', ownEntries: { phone: '111' } };
  const { actions, state } = await settledStore(aState({ clients: [hers] }), {
    ...group('clientJoined', { listAll: async () => [{ ...invited, phone: '222' }] }),
  });
  await actions.refreshCards();
  expect(state().clients).toEqual([hers]);
});

it.each([
  ['by the merged card', ['c2'], { selfWorkouts: true, shopEnabled: true, shopHiddenVariantIds: ['sv2'] }],
  ['by the kept card', ['c1'], { selfWorkouts: true, shopEnabled: true, shopHiddenVariantIds: ['sv1'] }],
])('a client who signs in %s may do what either card allowed', async (_, signedIn, allowed) => {
  const merge = vi.fn(async () => {});
  const kept = aClient({ ...known, shopEnabled: true, shopHiddenVariantIds: ['sv1'] });
  const merged = aClient({ ...invited, selfWorkouts: true, shopEnabled: true, shopHiddenVariantIds: ['sv2'] });
  const { actions, state } = await settledStore(aState({ clients: [kept, merged] }), {
    ...group('clientMerge', { merge, accountClientIds: async () => new Set(signedIn) }),
  });
  await Promise.all([actions.mergeClients('c1', 'c2'), pass(2000)]);
  expect(state().clients).toMatchObject([{ id: 'c1', ...allowed }]);
  expect(merge).toHaveBeenCalledWith('c1', 'c2', expect.objectContaining(allowed));
});
