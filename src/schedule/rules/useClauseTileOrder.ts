/*
 * Keeps the order of the clause tiles in React state and stores it in the browser under a key of
 * the user. Setting and saving are separate, so a drag can reorder many times and store once.
 */
import { useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { readJson, storeJson } from '@/core/storage/storedValues';
import { orderedClauseCatalogue, type RegulationClause } from '@/model/regulation/clauses';

const TILE_ORDER_KEY = 'kestrova:regulation-tile-order:v1';

interface ClauseTileOrder {
  readonly order: readonly RegulationClause[];
  setOrder(order: readonly RegulationClause[]): void;
  save(order: readonly RegulationClause[]): void;
}

/** One order serves every grid of the signed-in coach. */
export function useClauseTileOrder(): ClauseTileOrder {
  const key = userScopedKey(TILE_ORDER_KEY, useAuthSessionRef().current.userId);
  // Storage is read on the first render only; a missing or non-array value leads to an empty list
  // of codes.
  const [order, setOrder] = useState<readonly RegulationClause[]>(() =>
    orderedClauseCatalogue(readJson(createBrowserStorage(), key, Array.isArray) ?? []),
  );
  function save(clauses: readonly RegulationClause[]) {
    // Only the codes are stored; icons and texts come from the catalogue on the next read.
    const codes = clauses.map(({ code }) => code);
    storeJson(createBrowserStorage(), key, codes);
  }
  return { order, setOrder, save };
}
