import { createContext, useContext, useMemo, useSyncExternalStore } from 'react';
import { createCell, type Watched } from '@/core/cell';
import type { AppState } from '@/model/records/appState';
import { memoized } from '@/model/slices/memoized';
import { type AppActions, createAppActions } from '@/state/actions/appActions';
import type { AppStore, SaveStatus } from './appStore';
import type { SaveError } from './saveError';

export const AppStoreContext = createContext<AppStore | null>(null);

export const PausedDocumentContext = createContext<Watched<AppState> | null>(null);

/** The whole document: the screen is redrawn with every change of it. */
export function useAppState(): AppState {
  return useWatched(useDocument('useAppState'));
}

/** Redraws the screen only when the answer is another value: give a slice, a record, or a remembered rule's answer. */
export function useAppSelector<T>(select: (state: AppState) => T): T {
  const document = useDocument('useAppSelector');
  const read = useMemo(() => {
    const selectOnce = memoized(select);
    return () => selectOnce(document.get());
  }, [document, select]);
  return useSyncExternalStore(document.subscribe, read);
}

/**
 * Several slices at once, as one object that keeps its identity until one of them changes: fit for a remembered rule.
 * `names` is a constant; screens that give the same one get the same object.
 */
export function useAppSlices<Name extends keyof AppState>(names: readonly Name[]): Pick<AppState, Name> {
  const document = useDocument('useAppSlices');
  return useSyncExternalStore(document.subscribe, slicesReader(document, names));
}

const slicesReader = memoized((document: Watched<AppState>, names: readonly (keyof AppState)[]) => {
  let kept = document.get();
  return () => {
    const state = document.get();
    if (names.some((name) => state[name] !== kept[name])) kept = state;
    return kept;
  };
});

/** For a handler that needs the newest document without its screen being redrawn for it. */
export function useGetAppState(): () => AppState {
  return useAppStore('useGetAppState').getState;
}

const actionsOf = memoized((store: AppStore) => createAppActions(store));

/** The same object as long as the coach is signed in. */
export function useAppActions(): AppActions {
  return actionsOf(useAppStore('useAppDispatch'));
}

export function useSaveStatus(): SaveStatus {
  return useWatched(useWatchedSaveStatus());
}

/** For what is always on the screen, and must not be redrawn at each step of every save. Give a plain value. */
export function useSaveStatusPart<T>(select: (status: SaveStatus) => T): T {
  const { subscribe, get } = useWatchedSaveStatus();
  return useSyncExternalStore(subscribe, () => select(get()));
}

export function useWatchedSaveStatus(): Watched<SaveStatus> {
  return useAppStore('useSaveStatus').saveStatus;
}

const NO_SAVE_ERROR = createCell(null);

export function useSaveError(): SaveError | null {
  return useWatched<SaveError | null>(useContext(AppStoreContext)?.saveError ?? NO_SAVE_ERROR);
}

export function useWatched<T>({ subscribe, get }: Watched<T>): T {
  return useSyncExternalStore(subscribe, get);
}

function useDocument(hook: string): Watched<AppState> {
  const { document } = useAppStore(hook);
  return useContext(PausedDocumentContext) ?? document;
}

function useAppStore(hook: string): AppStore {
  const store = useContext(AppStoreContext);
  if (!store) throw new Error(`${hook} must be used inside AppProvider`);
  return store;
}
