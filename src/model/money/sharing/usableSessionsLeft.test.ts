import { expect, test } from 'vitest';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import { aClient, aContract } from '@/model/testing/samples';
import { usableSessionsLeft } from './usableSessionsLeft';

const owner = aClient({ id: 'owner' });

test.each<[string, Partial<Contract>, Partial<Client>, number]>([
  ['his own package', { clientId: 'c1' }, {}, 5],
  ["his payer's", {}, { payerClientId: owner.id }, 5],
  ["his pair partner's", { pairClientId: 'c1' }, {}, 5],
  ['none', {}, { sessionsLeft: 2 }, 2],
])('sessions left of %s', (_, contract, card, left) => {
  const client = aClient(card);
  const activeContracts = [aContract({ clientId: owner.id, sessionsLeft: 5, ...contract })];
  expect(usableSessionsLeft(client, { clients: [client, owner], activeContracts })).toBe(left);
});
