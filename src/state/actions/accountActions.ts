import { clearUsageCounts } from '@/core/usage/usageRecorder';
import { createEmptyAppState } from '@/model/document/emptyState';
import type { StoredDocument } from '@/model/document/storedDocument';
import { mergeBuiltinExercises } from '@/model/exercises/builtinOverlay';
import type { AppAction } from '@/state/appReducer';
import type { ActionContext } from './actionContext';

export function accountActions(context: ActionContext) {
  const { dispatch, dataStore } = context;
  return {
    removeFilesWhenSaved: context.removeFilesWhenSaved,
    whenSettled: context.whenSettled,
    signOut: context.signOut,
    usage: dataStore.usage,

    importState: (state: StoredDocument) => dispatch(importing(state)),
    resetDemo: () => dispatch({ type: 'RESET_DEMO' }),

    async resetAllData(): Promise<void> {
      await dataStore.resetAll?.();
      dispatch({ type: 'RESET_ALL_DATA' }, importing(createEmptyAppState()));
    },

    async deleteAccount(): Promise<void> {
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
function importing(state: StoredDocument): AppAction {
  return { type: 'IMPORT_STATE', payload: { ...state, exercises: mergeBuiltinExercises(state.exercises) } };
}
