import { contractSessionsLeft } from '@/model/money/packages/sessionsLeft';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import { familyPayerSummary } from './usableContracts';

/** Of the package that the client trains on, whoever pays for it. */
export function usableSessionsLeft(
  client: Client,
  { clients, activeContracts }: Pick<AppState, 'clients' | 'activeContracts'>,
): number {
  const shared = familyPayerSummary(clients, activeContracts, client.id);
  return shared?.left ?? contractSessionsLeft(client, activeContracts);
}
