/** Whom a list offers when the coach is to choose a client. */
import { compareNames } from '@/core/text/compareText';
import type { Client } from '@/model/records/client';
import { memoized } from '@/model/slices/memoized';

/** Neither in the archive nor deleted: he can be given a session, a package or a note. */
export function isCurrentClient({ status }: Pick<Client, 'status'>): boolean {
  return status !== 'archived' && status !== 'deleted';
}

export const selectableClients = memoized((clients: readonly Client[]): readonly Client[] =>
  sortedByName(clients.filter(isCurrentClient)),
);

export function sortedByName<T extends Pick<Client, 'name'>>(clients: readonly T[]): readonly T[] {
  return clients.toSorted((a, b) => compareNames(a.name.trim(), b.name.trim()));
}
