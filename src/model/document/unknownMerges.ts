import type { Client } from '@/model/records/client';
import { byId } from '@/model/slices/sliceIndex';

interface Cards {
  readonly clients: readonly Client[];
}

interface Merge {
  readonly kept: Client;
  readonly mergedId: string;
}

/** The merges that `document` knows of and `other` doesn't: there, both cards of a person can be in use. */
export function mergesUnknownTo(other: Cards, document: Cards): readonly Merge[] {
  const known = byId(document.clients);
  const inUse = byId(other.clients.filter(({ status }) => status !== 'deleted'));
  return document.clients.flatMap((kept) =>
    (kept.mergedIds ?? []).flatMap((mergedId) =>
      inUse.has(mergedId) && !known.has(mergedId) ? [{ kept, mergedId }] : [],
    ),
  );
}
