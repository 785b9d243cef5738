import type { AuthActions } from '@/core/auth/authContext';
import { createCell, type Watched } from '@/core/cell';
import { withoutReloadGuard } from '@/core/config/staleBuildGuard';
import { nowInstant } from '@/core/dates/instant';
import { todayLocalDate } from '@/core/dates/localDate';
import { type Patch, patched } from '@/core/fields';
import { stepsWhenIdle } from '@/core/loading/stepsWhenIdle';
import type { PageEvent, WatchPage } from '@/core/polling/pageEvents';
import { FOREIGN_KEY_VIOLATION } from '@/core/rest/restErrors';
import { createEmptyAppState } from '@/model/document/emptyState';
import { familyPayerIdOf } from '@/model/money/sharing/familyLinks';
import type { AppState } from '@/model/records/appState';
import type { Instant } from '@/model/records/values';
import type { ActionContext } from '@/state/actions/actionContext';
import { type AppAction, appReducer, isSaveRelevantChange } from '@/state/appReducer';
import type { DataStore, OvertakenEdit } from '@/state/dataStore';
import type { AutoSaver, SavePhase } from './autoSaver';
import { completeExpiredPackages, confirmAcceptedRequests, offerFreedHours, prolongForLeaves } from './catchUp';
import { createClientNotices } from './clientNotices';
import { type DeferredFileRemoval, runDeferredDeletions } from './deferredRemovals';
import { createLoading } from './loading';
import type { LoadFailure } from './loadResult';
import type { SaveError } from './saveError';
import { isUrgentRegulationChange, startSaving } from './saving';
import type { LoadProgress } from './singleLoad';
import { createUnauthorizedGuard } from './unauthorized';

type LoadState =
  { readonly status: 'loading'; readonly progress?: LoadProgress } | { readonly status: 'ready' } | LoadFailure;

export interface SaveStatus {
  readonly status: SavePhase;
  /** Rises each time everything has been saved. */
  readonly revision: number;
  /** False while the status is only that of the save which follows every load, with nothing changed. */
  readonly edited: boolean;
  /** The load while offline, else the save. */
  readonly retry: () => void;
  /** The server holds everything that the coach has done. */
  readonly isSettled: () => boolean;
  /** When the edits were made that the last load brought back from the device. */
  readonly restoredUnsavedAt: Instant | null;
  /** What was done here and gave way before the last load. */
  readonly overtaken: readonly OvertakenEdit[];
  /** The age of the offline copy while that is what the coach sees. */
  readonly offlineAt: Instant | null;
}

/** Its parts are watched apart, so that a save redraws nobody who reads the document. */
export interface AppStore extends ActionContext {
  readonly document: Watched<AppState>;
  readonly loadState: Watched<LoadState>;
  readonly saveStatus: Watched<SaveStatus>;
  /** The last one; a later success does not clear it. */
  readonly saveError: Watched<SaveError | null>;
  /** Gives the function that stops the store, keeping on the device what is not saved. It may be started again. */
  readonly start: () => () => void;
  readonly retryLoad: () => void;
}

/** The coach's document: loaded once, changed only by actions, and saved without being asked. */
export function createAppStore(dataStore: DataStore, auth: AuthActions, watchPage: WatchPage): AppStore {
  const document = createCell(createEmptyAppState());
  const loadState = createCell<LoadState>({ status: 'loading' });
  const saveError = createCell<SaveError | null>(null);
  const saveStatus = createCell<SaveStatus>({
    status: 'saved',
    revision: 0,
    edited: false,
    retry: () => (isOffline() ? loading.retry() : saver?.retry()),
    isSettled,
    restoredUnsavedAt: null,
    overtaken: [],
    offlineAt: null,
  });
  /** Exists while the store runs on a document that the data store itself has given. */
  let saver: AutoSaver<AppState> | null = null;
  /** The document is being loaded anew behind the coach's back; until then his edits are kept as if offline. */
  let reloading = false;
  let mustReload = false;
  const refreshes: ((loaded: boolean) => void)[] = [];
  let reloadedAtRevision: number | undefined;
  let removals: readonly DeferredFileRemoval[] = [];
  /** The device has dropped its copy for good: nothing may write it again. */
  let forgotten = false;
  let edited = false;
  let hidden = false;
  let stopWarming: (() => void) | undefined;

  const notices = createClientNotices(dataStore, document.get, isSettled);
  const unauthorized = createUnauthorizedGuard({
    refreshAfterUnauthorized: auth.refreshAfterUnauthorized,
    signOut: endSession,
  });
  const loading = createLoading({
    dataStore,
    unauthorized,
    refreshToken: auth.refreshAfterUnauthorized,
    watchPage,
    onLoaded: goOnline,
    onOfflineCopy({ state, savedAt }) {
      open(state);
      report({ offlineAt: savedAt });
      loadState.set({ status: 'ready' });
    },
    onFailure: loadState.set,
    onBackgroundFailure() {
      if (reloading && !mustReload) {
        loading.abandon();
        reloading = false;
        startSaver();
      }
      endRefreshes(false);
    },
    onProgress(progress) {
      if (loadState.get().status === 'loading') loadState.set({ status: 'loading', progress });
    },
  });

  const store: AppStore = {
    document,
    loadState,
    saveStatus,
    saveError,
    dataStore,
    confirmationsInFlight: new Set(),
    unansweredBookings: new Map(),
    getState: document.get,
    dispatch,
    start,
    isSettled,
    whenSettled,
    reload,
    refresh,
    isSaving: () => saver?.isSaving() === true,
    retryLoad() {
      if (loadState.get().status !== 'error') return;
      loadState.set({ status: 'loading' });
      loading.start();
    },
    removeFilesWhenSaved(isFree, run) {
      const removal = [{ isFree, run }];
      removals = removals.concat(isSettled() ? runDeferredDeletions(removal, document.get()) : removal);
    },
    signOut() {
      if (isSettled()) {
        forgotten = true;
        dataStore.forgetLocal?.();
      }
      endSession();
    },
    closeDeletedAccount() {
      forgotten = true;
      stopWork();
    },
  };
  return store;

  function start(): () => void {
    const unwatch = watchPage(onPageEvent);
    if (loadState.get().status === 'ready' && !isOffline()) startSaver();
    else loading.start();
    return () => {
      unwatch();
      keepUnsaved();
      stopWork();
    };
  }

  function stopWork(): void {
    loading.stop();
    stopWarming?.();
    notices.stop();
    saver?.dispose();
    saver = null;
  }

  function dispatch(...actions: readonly AppAction[]): void {
    const before = document.get();
    if (!apply(actions) || forgotten) return;
    edited = true;
    const after = document.get();
    // Offline, the load that is running lays what is stashed over its answer, and may end at any moment.
    // There is no saver either when a screen that closes with the store hands in its last edit.
    if (!saver && loadState.get().status === 'ready') dataStore.stashUnsaved?.(after);
    // Polls are not noted. But a deleted session takes along only what the device knows that the coach has seen, and a
    // client's mark that he corrects would count as new, not as changed in what he has typed.
    const isCorrection = actions[0]?.type === 'UPDATE_WORKOUT_SET';
    if (saver && (isCorrection || after.sessions.length < before.sessions.length)) dataStore.noteUnsaved?.(before);
    if (saver && actions[0]?.type === 'IMPORT_STATE') dataStore.noteRestored?.(before, after);
    // A page that is killed gets no last word, and on a bad line the next save may be a minute away.
    if (saver) dataStore.noteUnsaved?.(after);
    saver?.notify(after);
    if (isUrgentRegulationChange(before.regulation, after.regulation)) saver?.retry();
  }

  /** Commits the actions as one change. True when it has to be saved. */
  function apply(actions: readonly AppAction[]): boolean {
    let state = document.get();
    let dirty = false;
    for (const action of actions) {
      const next = appReducer(state, action);
      dirty ||= isSaveRelevantChange(state, next, action);
      notices.follow(state, next, action);
      if (action.type === 'IMPORT_STATE') warmUp(next);
      state = next;
    }
    const changed = state !== document.get();
    document.set(state);
    if (saver && changed) notices.restartTimer();
    return dirty;
  }

  /** A whole new document has no indexes yet, and the first tap must not be the one to build them. */
  function warmUp(state: AppState): void {
    stopWarming?.();
    const warming = withoutReloadGuard(() => import('@/model/document/warmIndexes'));
    stopWarming = stepsWhenIdle(warming.then(({ warmIndexes }) => warmIndexes(state, todayLocalDate())));
  }

  /** The server's document may hold the work of several devices, and the device's copy that of several tabs. */
  function open(state: AppState): void {
    apply([
      { type: 'IMPORT_STATE', payload: state },
      { type: 'RECONCILE_CONTRACTS', payload: { now: nowInstant() } },
    ]);
    dataStore.noteCorrected?.(document.get());
  }

  function goOnline(loaded: AppState): void {
    // The server knows of no live workout: one that runs on the offline copy must outlast the answer.
    const sessionId = document.get().activeWorkoutSessionId;
    const restored = dataStore.takeRestoredUnsaved?.() ?? null;
    // Where this page has had the server's document before, its own comparison tells of everything.
    const known = reloading ? undefined : restored?.sessions;
    notices.carryOver(known ?? loaded.sessions, loaded.sessions);
    open(loaded);
    // Another device has given their payer one of his own.
    const unlinked = loaded.clients.filter((it) => it.payerClientId && !familyPayerIdOf(document.get().clients, it.id));
    const wasShown = reloading;
    reloading = false;
    mustReload = false;
    if (sessionId) apply([{ type: 'SET_ACTIVE_WORKOUT_SESSION', payload: { sessionId } }]);
    report({
      offlineAt: null,
      restoredUnsavedAt: wasShown || !restored ? null : restored.at,
      overtaken: [...(dataStore.takeOvertaken?.() ?? []), ...unlinked.map((record) => ({ record, deleted: false }))],
    });
    startSaver();
    // On a device that lives in the future every package has run out.
    if (dataStore.isClockRight?.() !== false) {
      prolongForLeaves(store);
      completeExpiredPackages(store);
    }
    void confirmAcceptedRequests(store, () => saver !== null);
    void offerFreedHours(store);
    loadState.set({ status: 'ready' });
    endRefreshes(true);
  }

  function startSaver(): void {
    if (forgotten) return;
    saver ??= startSaving({
      async save(state) {
        await dataStore.save(state);
        // What stays in spite of a deletion needs its files, and the document lacks it until the next load.
        if (dataStore.hasOvertaken?.()) return;
        // A record made during the save may name the same path again.
        removals = runDeferredDeletions(removals, state, document.get());
      },
      unauthorized,
      watchPage,
      onStatusChange(status) {
        // The load that may follow forgets it, but the coach still reads that his work is saved.
        const wasEdited = edited;
        if (status === 'saved') showOvertaken();
        report({ status, edited: wasEdited, revision: saveStatus.get().revision + (status === 'saved' ? 1 : 0) });
        // The timer of a phone that was put away may never run.
        if (status === 'saved' && hidden && saver) notices.sendNow();
      },
      onError(error) {
        if (error.kind === 'replaced-document') return reload();
        saveError.set(error);
        if (error.pgCode === FOREIGN_KEY_VIOLATION) reloadOnce();
        // A refused row may wait for long, and everything else has been sent.
        if (error.pgCode) showOvertaken();
      },
    });
    // A loaded document may hold restored edits and repairs.
    saver.notify(document.get());
    notices.restartTimer();
  }

  /** Another device has deleted what an edit stands on. Only a load can tell what it was, and brings it back. */
  function reloadOnce(): void {
    const { revision } = saveStatus.get();
    if (reloadedAtRevision === revision) return;
    reloadedAtRevision = revision;
    reload();
  }

  /** The document still shows what has given way. */
  function showOvertaken(): void {
    if (dataStore.hasOvertaken?.()) reload();
  }

  function reload(): void {
    mustReload = true;
    loadAnew();
  }

  function refresh(): Promise<boolean> {
    if (!saver && !reloading) return Promise.resolve(false);
    return new Promise((resolve) => {
      refreshes.push(resolve);
      loadAnew();
    });
  }

  function endRefreshes(loaded: boolean): void {
    for (const end of refreshes.splice(0)) end(loaded);
  }

  function loadAnew(): void {
    if (!saver) return;
    // Nothing that the coach has done is being saved then.
    if (!saver.hasUnsaved()) edited = false;
    keepUnsaved();
    stopWork();
    reloading = true;
    loading.startInBackground();
  }

  function onPageEvent(event: PageEvent): void {
    if (event === 'hidden' || event === 'visible') hidden = event === 'hidden';
    if (event === 'hidden' || event === 'closing') keepUnsaved();
    if (event === 'hidden' && saver) notices.sendNow();
  }

  function keepUnsaved(): void {
    if (!saver?.hasUnsaved()) return;
    if (dataStore.stashUnsaved) dataStore.stashUnsaved(document.get());
    // A store without a stash saves to the device itself.
    else saver.retry();
  }

  function endSession(): void {
    keepUnsaved();
    stopWork();
    endRefreshes(false);
    auth.signOut();
  }

  function whenSettled(): Promise<void> {
    return new Promise((resolve) => {
      const check = () => {
        if (!isSettled()) return;
        unsubscribe();
        resolve();
      };
      const unsubscribe = saveStatus.subscribe(check);
      check();
    });
  }

  function isSettled(): boolean {
    return saver !== null && !saver.hasUnsaved();
  }

  function isOffline(): boolean {
    return reloading || saveStatus.get().offlineAt !== null;
  }

  function report(changes: Patch<SaveStatus>): void {
    saveStatus.set(patched(saveStatus.get(), changes));
  }
}
