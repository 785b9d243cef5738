/*
 * Gives access to the files of deleted cards and starts one clean-up for each signed-in session
 * reference.
 */
import { useEffect, useMemo } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import type { AuthSessionRef } from '@/core/auth/authSession';
import { createDeletedCardFiles } from '@/persistence/files/deletedCardFiles';
import { useAppActions, useGetAppState } from '@/state/store/storeHooks';

/**
 * One object for each reference; a new one on every render would rerun the effect below.
 */
export function useDeletedCardFiles() {
  const auth = useAuthSessionRef();
  return useMemo(() => createDeletedCardFiles(auth), [auth]);
}

/**
 * Keyed by the reference, so another user who signs in on the same page gets a pass of his own,
 * and weak, so old references can be collected.
 */
const lookedAfter = new WeakSet<AuthSessionRef>();

/** Removes, once in the life of the page, what an earlier page or another device has left under deleted cards. */
export function useLeftCardFiles(): void {
  const auth = useAuthSessionRef();
  const files = useDeletedCardFiles();
  const getState = useGetAppState();
  const { removeFilesWhenSaved } = useAppActions();
  useEffect(() => {
    const hasDeleted = getState().clients.some(({ status }) => status === 'deleted');
    if (lookedAfter.has(auth) || !(hasDeleted || files.areExpected())) return;
    // Marked before the work starts, so a rerun of the effect doesn't start it twice.
    lookedAfter.add(auth);
    removeFilesWhenSaved(() => true, files.remove);
  }, [auth, files, getState, removeFilesWhenSaved]);
}
