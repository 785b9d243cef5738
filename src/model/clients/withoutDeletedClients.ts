import type { Client } from '@/model/records/client';
import { memoized } from '@/model/slices/memoized';

/** A deleted client stays in the list only to keep his money history readable. */
export const withoutDeletedClients = memoized((clients: readonly Client[]): readonly Client[] =>
  clients.filter(({ status }) => status !== 'deleted'),
);
