import { expect, it } from 'vitest';
import { aClient, aState } from '@/model/testing/samples';
import { after, group, pass, settledStore, withFakeClock } from '@/state/testing/runningStore';

withFakeClock();

const clientJoinedAt = '2026-03-02T08:00:00.000Z';
const known = aClient({ id: 'c1', clientJoinedAt });
const newcomer = aClient({ id: 'c2', clientJoinedAt });

async function storeWithSlowList() {
  const listAll = () => after(100).then(() => [known, newcomer]);
  const { actions, state } = await settledStore(aState({ clients: [known] }), group('clientJoined', { listAll }));
  return { actions, clientIds: () => state().clients.map(({ id }) => id) };
}

it('takes over the card of a newcomer, once', async () => {
  const { actions, clientIds } = await storeWithSlowList();
  await Promise.all([actions.refreshJoinedClients(), actions.refreshJoinedClients(), pass(100)]);
  expect(clientIds()).toEqual(['c2', 'c1']);
});

it.each(['before', 'during'])('does not bring back a card that was deleted %s the request', async (when) => {
  const { actions, clientIds } = await storeWithSlowList();
  if (when === 'before') await actions.removeClient('c1');
  const refreshed = actions.refreshJoinedClients();
  if (when === 'during') await actions.removeClient('c1');
  await Promise.all([refreshed, pass(100)]);
  expect(clientIds()).not.toContain('c1');
});
