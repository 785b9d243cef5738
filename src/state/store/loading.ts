import type { WatchPage } from '@/core/polling/pageEvents';
import type { AppState } from '@/model/records/appState';
import type { DataStore, OfflineCopy } from '@/state/dataStore';
import { isRetryableLoadFailure, type LoadFailure, loadWithTimeLimit, toLoadFailure } from './loadResult';
import { startRetries } from './retries';
import { createSingleLoad, type LoadProgress } from './singleLoad';
import { UNAUTHORIZED, type UnauthorizedGuard } from './unauthorized';

const OFFLINE_COPY_LOAD_TIMEOUT_MS = 8000;

const REFRESH_FAILED: LoadFailure = {
  status: 'error',
  message: 'Не удалось обновить вход — проверьте связь и повторите',
  isNetworkError: true,
};

interface LoadingOptions {
  readonly dataStore: DataStore;
  readonly unauthorized: UnauthorizedGuard;
  readonly refreshToken: () => Promise<boolean>;
  readonly watchPage: WatchPage;
  /** Called in the turn in which the answer arrives: no edit of the copy can slip in between. */
  readonly onLoaded: (state: AppState) => void;
  readonly onOfflineCopy: (copy: OfflineCopy) => void;
  readonly onProgress: (progress: LoadProgress) => void;
  readonly onFailure: (failure: LoadFailure) => void;
  /** A load behind the coach's back has failed, and will be repeated. */
  readonly onBackgroundFailure: () => void;
}

interface Loading {
  /** Also after a failure, and after `stop`. */
  start(): void;
  /** The coach goes on with the document that he has, and is shown no failure. */
  startInBackground(): void;
  /** While the offline copy is shown: asks the server again, unless it is being asked already. */
  retry(): void;
  stop(): void;
  /** Instead of repeating a load in the background: the document that the coach has is good enough. */
  abandon(): void;
}

/** Gets the document from the data store; while that fails it offers the device's copy, and keeps asking. */
export function createLoading(options: LoadingOptions): Loading {
  const { dataStore, unauthorized } = options;
  const load = createSingleLoad(dataStore, options.onProgress);
  /** Whatever an earlier attempt still waits for is of no use when it comes. */
  let currentAttempt = 0;
  let offline = false;
  let stopRetries: (() => void) | undefined;

  function start(): void {
    stop();
    if (offline) stopRetries = startRetries(retry, options.watchPage);
    void attempt();
  }

  function startInBackground(): void {
    offline = true;
    start();
  }

  function retry(): void {
    if (load.patienceLeft() === 0) void attempt();
  }

  function stop(): void {
    currentAttempt++;
    stopRetries?.();
    stopRetries = undefined;
  }

  function abandon(): void {
    stop();
    load.abandon();
    offline = false;
  }

  async function attempt(): Promise<void> {
    const own = ++currentAttempt;
    const isCurrent = () => own === currentAttempt;
    const limit = timeLimit();
    const result = await loadWithTimeLimit(load.run(), limit, (state) => isCurrent() && accept(state));
    if (!isCurrent()) return;

    if (result.status === 'ready') {
      accept(result.state);
    } else if (offline) {
      if (result.httpStatus === UNAUTHORIZED) await options.refreshToken();
      if (isCurrent()) options.onBackgroundFailure();
    } else if (result.httpStatus === UNAUTHORIZED) {
      const refreshed = await unauthorized.recover();
      if (refreshed === null || !isCurrent()) return;
      await (refreshed ? attempt() : fallBack(REFRESH_FAILED, isCurrent));
    } else if (isRetryableLoadFailure(result)) {
      await fallBack(result, isCurrent);
    } else {
      options.onFailure(result);
    }
  }

  /** With a copy to show, the wait has a fixed end; without one, only silence ends it. */
  function timeLimit(): () => number {
    if (offline || !dataStore.hasOfflineCopy?.()) return load.patienceLeft;
    // A device that knows it has no network would only wait through the repeats of its requests.
    const end = Date.now() + (globalThis.navigator?.onLine === false ? 0 : OFFLINE_COPY_LOAD_TIMEOUT_MS);
    return () => end - Date.now();
  }

  function accept(state: AppState): void {
    try {
      options.onLoaded(state);
    } catch (error) {
      console.error('The loaded document cannot be opened', error);
      if (offline) options.onBackgroundFailure();
      else options.onFailure(toLoadFailure(error));
      return;
    }
    offline = false;
    unauthorized.clear();
    stop();
  }

  async function fallBack(failure: LoadFailure, isCurrent: () => boolean): Promise<void> {
    try {
      const copy = await dataStore.loadOffline?.();
      // The server's late answer may have come while the copy was being read.
      if (copy && isCurrent()) {
        options.onOfflineCopy(copy);
        offline = true;
        stopRetries = startRetries(retry, options.watchPage);
      }
    } catch (error) {
      console.error('The offline copy cannot be opened', error);
    }
    if (!offline && isCurrent()) options.onFailure(failure);
  }

  return { start, startInBackground, retry, stop, abandon };
}
