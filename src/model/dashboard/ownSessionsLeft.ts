import { sumOf } from '@/core/arithmetic';
import { currentContract } from '@/model/money/packages/packageLists';
import { renewalsOf } from '@/model/money/packages/renewal';
import { contractSessionsLeft } from '@/model/money/packages/sessionsLeft';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';

/** On his own packages, until he needs another one. */
export function ownSessionsLeft(
  client: Client,
  { activeContracts, serviceVariants }: Pick<AppState, 'activeContracts' | 'serviceVariants'>,
): number {
  const current = currentContract(client.id, activeContracts);
  const next = current ? renewalsOf(current, activeContracts, serviceVariants) : [];
  return contractSessionsLeft(client, activeContracts) + sumOf(next, ({ sessionsLeft }) => sessionsLeft);
}
