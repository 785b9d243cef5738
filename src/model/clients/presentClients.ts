import type { Client } from '@/model/records/client';
import { memoized } from '@/model/slices/memoized';

/** Whose money the coach still expects: those who have left owe nothing in his sums. */
export const presentClients = memoized((clients: readonly Client[]): readonly Client[] =>
  clients.filter(({ status }) => status === 'active' || status === 'paused'),
);
