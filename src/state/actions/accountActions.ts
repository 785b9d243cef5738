import { nowInstant } from '@/core/dates/instant';
import { clearUsageCounts } from '@/core/usage/usageRecorder';
import { createEmptyAppState } from '@/model/document/emptyState';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import type { StoredDocument } from '@/model/document/storedDocument';
import { mergeBuiltinExercises } from '@/model/exercises/builtinOverlay';
import { restoredLog } from '@/model/money/contracts/restoredLog';
import { type ActionContext, stampNow } from './actionContext';

const CANNOT_BE_STORED =
  'Этот файл нельзя сохранить в облаке: в нём есть записи устаревшего формата. Ваши данные не изменились.';

const NOT_LOADED = 'Нет связи с сервером — данные не заменены. Повторите, когда появится сеть.';

export function accountActions(context: ActionContext) {
  const { dispatch, dataStore } = context;
  /** On a bad line it takes many seconds. Erased meanwhile, the backup that waits for it would be empty. */
  let loadOfNewest: Promise<unknown> = Promise.resolve();

  return {
    removeFilesWhenSaved: context.removeFilesWhenSaved,
    whenSettled: context.whenSettled,
    signOut: context.signOut,
    usage: dataStore.usage,

    /** Fails with a text for the coach when the document could not be saved: nothing he typed later would be either. */
    importState(state: StoredDocument): void {
      const backup = normalizeAppState(withCatalogue(state));
      const contractEvents = restoredLog(backup.contractEvents, context.getState().contractEvents, stampNow());
      const payload = { ...backup, contractEvents };
      if (dataStore.canStore?.(payload) === false) throw new Error(CANNOT_BE_STORED);
      // What outlasts the backup may have been charged to a package that the backup has.
      dispatch({ type: 'IMPORT_STATE', payload }, { type: 'RECONCILE_CONTRACTS', payload: { now: nowInstant() } });
    },

    /** For demonstrations: no screen offers it, because it replaces all that the coach has. */
    async resetDemo(): Promise<void> {
      // The sample business is too large for the first script.
      const { createDemoAppState } = await import('@/model/document/demoState');
      dispatch({ type: 'RESET_DEMO', payload: createDemoAppState() });
    },

    async resetAllData(): Promise<void> {
      await loadOfNewest;
      await dataStore.resetAll?.();
      dispatch({ type: 'RESET_ALL_DATA' }, { type: 'IMPORT_STATE', payload: withCatalogue(createEmptyAppState()) });
    },

    /** To be asked after a poll. Gives false while news must wait: for `isAtWork`, or for an edit that is being saved. */
    followOtherDevices(isAtWork: () => boolean): boolean {
      if (dataStore.isReplaced?.()) context.reload();
      else if (dataStore.isOutdated?.()) {
        if (context.isSaving() || isAtWork()) return false;
        void context.refresh();
      }
      return true;
    },

    /** Fails with a text for the coach. What replaces the document must know all that it is to replace. */
    async loadNewest(): Promise<void> {
      if (!dataStore.isOutdated) return;
      const load = context.refresh();
      loadOfNewest = load;
      if (!(await load)) throw new Error(NOT_LOADED);
    },

    async deleteAccount(): Promise<void> {
      await loadOfNewest;
      if (dataStore.deleteAccount) {
        await dataStore.deleteAccount();
        context.closeDeletedAccount();
        // There is nobody left to count them for, and the server would refuse them.
        clearUsageCounts();
      }
      dispatch({ type: 'RESET_ALL_DATA' });
    },
  };
}

/** Neither a backup nor the empty document holds the built-in exercises, and the catalogue must not vanish. */
function withCatalogue(state: StoredDocument): StoredDocument {
  return { ...state, exercises: mergeBuiltinExercises(state.exercises) };
}
