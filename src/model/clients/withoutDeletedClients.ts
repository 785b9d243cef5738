import type { Client } from '@/model/records/client';
import { remembered } from '@/model/slices/remembered';

/** A deleted client stays in the list only to keep his money history readable. */
export const withoutDeletedClients = remembered((clients: readonly Client[]): readonly Client[] =>
  clients.filter(({ status }) => status !== 'deleted'),
);
