import { patched } from '@/core/fields';
import type { Client } from '@/model/records/client';
import { updateEach } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';

// A ward's sessions may be charged to his payer's packages. Links have one level: a payer is nobody's ward.

export function familyPayerIdOf(clients: readonly Client[], clientId: string): string | undefined {
  return byId(clients).get(clientId)?.payerClientId;
}

export function familyPayerCandidates(clients: readonly Client[], clientId: string): readonly Client[] {
  if (clients.some((client) => client.payerClientId === clientId)) return [];
  return clients.filter((client) => mayPayFor(client, clientId));
}

export function familyWards(clients: readonly Client[], payerId: string): readonly Client[] {
  return clients.filter((client) => client.payerClientId === payerId && client.status !== 'deleted');
}

/** For an edited card: a link that it may not have is dropped. */
export function sanitizeFamilyLink(clients: readonly Client[], client: Client): Client {
  if (!client.payerClientId) return client;
  const allowed = familyPayerCandidates(clients, client.id).some(({ id }) => id === client.payerClientId);
  return allowed ? client : withoutFamilyLink(client);
}

/** For a loaded list. Links are judged as they were read: of a chain A → B → C only B's stays. */
export function normalizeFamilyLinks(clients: readonly Client[]): readonly Client[] {
  const cards = byId(clients);
  return updateEach(clients, (client) => {
    const payer = client.payerClientId ? cards.get(client.payerClientId) : undefined;
    return payer && mayPayFor(payer, client.id) ? client : withoutFamilyLink(client);
  });
}

function mayPayFor(payer: Client, wardId: string): boolean {
  return payer.id !== wardId && payer.status !== 'deleted' && !payer.payerClientId;
}

function withoutFamilyLink(client: Client): Client {
  return patched(client, { payerClientId: undefined, guardianView: undefined });
}
