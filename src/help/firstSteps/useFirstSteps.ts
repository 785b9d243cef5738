/*
 * Remembers for each user and role whether the first steps are hidden and which were seen. Storage
 * is read when the state is first made; after that each change goes through keep, which sets the
 * state and writes the whole record under the same key.
 */
import { useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { isRecord, isText, listOf } from '@/core/narrow';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { readJson, storeJson } from '@/core/storage/storedValues';

interface FirstStepsState {
  readonly hidden: boolean;
  /** The steps that are done by having a look. */
  readonly seen: readonly string[];
}

interface FirstStepsMemory extends FirstStepsState {
  hide(): void;
  markSeen(id: string): void;
}

export function useFirstSteps(role: 'coach' | 'client'): FirstStepsMemory {
  const key = userScopedKey(`kestrova:first-steps:v1:${role}`, useAuthSessionRef().current.userId);
  const [state, setState] = useState((): FirstStepsState => {
    const stored = readJson(createBrowserStorage(), key, isRecord) ?? {};
    // Only an exact true hides the card, and entries that aren't text are dropped.
    return { hidden: stored['hidden'] === true, seen: listOf(stored['seen']).filter(isText) };
  });

  function keep(next: FirstStepsState) {
    setState(next);
    storeJson(createBrowserStorage(), key, next);
  }

  return {
    ...state,
    hide: () => keep({ ...state, hidden: true }),
    markSeen(id) {
      // An id seen before causes no write and no new render.
      if (!state.seen.includes(id)) keep({ ...state, seen: [...state.seen, id] });
    },
  };
}
