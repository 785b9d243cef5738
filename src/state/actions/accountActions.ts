import type { StoredDocument } from '@/model/document/storedDocument';
import type { ActionContext } from './actionContext';

export function accountActions(context: ActionContext) {
  const { dispatch, dataStore } = context;
  return {
    removeFilesWhenSaved: context.removeFilesWhenSaved,
    whenSettled: context.whenSettled,
    signOut: context.signOut,
    usage: dataStore.usage,

    // A backup holds only the coach's own exercises: the catalogue must not vanish with the import.
    importState: (state: StoredDocument) =>
      dispatch({ type: 'IMPORT_STATE', payload: { ...state, exercises: mergeBuiltinExercises(state.exercises) } }),
    resetDemo: () => dispatch({ type: 'RESET_DEMO' }),

    async resetAllData(): Promise<void> {
      await dataStore.resetAll?.();
      dispatch({ type: 'RESET_ALL_DATA' });
    },

    async deleteAccount(): Promise<void> {
      if (dataStore.deleteAccount) {
        await dataStore.deleteAccount();
        context.closeDeletedAccount();
      }
      dispatch({ type: 'RESET_ALL_DATA' });
    },
  };
}
