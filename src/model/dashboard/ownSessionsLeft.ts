import { sumOf } from '@/core/arithmetic';
import { currentContract } from '@/model/money/packages/packageLists';
import { renewalsOf } from '@/model/money/packages/renewal';
import { contractSessionsLeft } from '@/model/money/packages/sessionsLeft';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';

/** On his own packages, until he needs another one: of several kinds, those of the one that he is working through. */
export function ownSessionsLeft(
  client: Client,
  books: Pick<AppState, 'activeContracts' | 'services' | 'serviceVariants'>,
): number {
  const { activeContracts } = books;
  const left = contractSessionsLeft(client, activeContracts);
  const current = currentContract(client.id, activeContracts);
  if (left !== null || !current) return left ?? 0;
  const next = renewalsOf(current, activeContracts, books);
  return sumOf([current, ...next], ({ sessionsLeft }) => sessionsLeft);
}
