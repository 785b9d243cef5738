/** Whom a list offers when the coach is to choose a client. */
import { sortedByName } from '@/core/text/sortedByName';
import type { Client } from '@/model/records/client';
import { memoized } from '@/model/slices/memoized';

/** Neither in the archive nor deleted: he can be given a session, a package or a note. */
export function isCurrentClient({ status }: Pick<Client, 'status'>): boolean {
  return status !== 'archived' && status !== 'deleted';
}

export const selectableClients = memoized((clients: readonly Client[]): readonly Client[] =>
  sortedByName(clients.filter(isCurrentClient)),
);
