import { nowInstant } from '@/core/dates/instant';
import { sameValue } from '@/core/fields';
import type { WatchPage } from '@/core/polling/pageEvents';
import type { AppState } from '@/model/records/appState';
import type { Regulation } from '@/model/records/regulation';
import { type AutoSaver, createAutoSaver, type SavePhase } from './autoSaver';
import { startRetries } from './retries';
import { isRetryableSaveError, type SaveError, toSaveError } from './saveError';
import { UNAUTHORIZED, type UnauthorizedGuard } from './unauthorized';

interface SavingOptions {
  readonly save: (state: AppState) => Promise<void>;
  readonly unauthorized: UnauthorizedGuard;
  readonly watchPage: WatchPage;
  readonly onStatusChange: (status: SavePhase) => void;
  readonly onError: (error: SaveError) => void;
}

/** The auto-saver, with what follows a failure: a new token after a 401, retries after a lost connection. */
export function startSaving({
  save,
  unauthorized,
  watchPage,
  onStatusChange,
  onError,
}: SavingOptions): AutoSaver<AppState> {
  let stopRetries: (() => void) | undefined;

  const saver = createAutoSaver({
    save,
    onStatusChange(status) {
      stopRetries?.();
      if (status === 'saved') unauthorized.clear();
      onStatusChange(status);
    },
    onError(failure) {
      const error = toSaveError(failure, nowInstant());
      if (error.httpStatus === UNAUTHORIZED) {
        const refreshing = unauthorized.recover();
        if (!refreshing) return;
        void refreshing.then((refreshed) => refreshed && saver.retry());
      } else {
        // One row that stays refused must not turn two expired tokens, hours apart, into a sign-out.
        unauthorized.clear();
      }
      // A refresh can fail for lack of a connection like any other request.
      if (error.httpStatus === UNAUTHORIZED || isRetryableSaveError(error))
        stopRetries = startRetries(saver.retry, watchPage);
      onError(error);
    },
  });

  return {
    ...saver,
    dispose() {
      stopRetries?.();
      saver.dispose();
    },
  };
}

/** Clients book and cancel by these, so the server must not go on with the old ones even for a moment. */
const URGENT_FIELDS: readonly (keyof Regulation)[] = [
  'configuredAt',
  'wizardDismissed',
  'cancellationWindowHours',
  'lateCancellationRule',
  'enabledClauses',
  'clientPauseMaxDays',
  'clientPauseMaxTimesPerPackage',
  'packageExpiryGraceDays',
];

export function isUrgentRegulationChange(before: Regulation, after: Regulation): boolean {
  return URGENT_FIELDS.some((field) => !sameValue(before[field], after[field]));
}
