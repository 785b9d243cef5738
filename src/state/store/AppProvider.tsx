/*
 * Builds the app's store over the given data store and shows either a boot screen or the children,
 * as the load stands. Only the load state is watched here, so an edit does not by itself redraw
 * this component. The children mount once there is a document, an offline copy included, and reach
 * the store through the context.
 */
import { type ComponentType, type ReactNode, useEffect, useMemo } from 'react';
import { useAuthActions } from '@/core/auth/authContext';
import { watchPage } from '@/core/polling/pageEvents';
import type { DataStore } from '@/state/dataStore';
import { createAppStore } from './appStore';
import type { LoadProgress } from './singleLoad';
import { AppStoreContext, useWatched } from './storeHooks';

export type AppBootScreenProps =
  | { readonly kind: 'loading'; readonly progress?: LoadProgress | undefined }
  | {
      readonly kind: 'error';
      readonly message: string;
      readonly isNetworkError: boolean;
      readonly onRetry: () => void;
    };

interface AppProviderProps {
  /** Another one makes another store, with a load of its own. */
  readonly dataStore: DataStore;
  /** Shown in place of the children until there is a document. */
  readonly bootScreen: ComponentType<AppBootScreenProps>;
  readonly children: ReactNode;
}

export function AppProvider({ dataStore, bootScreen: BootScreen, children }: AppProviderProps) {
  const auth = useAuthActions();
  const store = useMemo(() => createAppStore(dataStore, auth, watchPage), [dataStore, auth]);
  const load = useWatched(store.loadState);
  // Returns the store's own stop function, which React runs as cleanup before starting another
  // store or on unmounting, so unsaved edits are kept then.
  useEffect(() => store.start(), [store]);

  switch (load.status) {
    case 'loading':
      return <BootScreen kind="loading" progress={load.progress} />;
    case 'error':
      return (
        <BootScreen
          kind="error"
          message={load.message}
          isNetworkError={load.isNetworkError === true}
          onRetry={store.retryLoad}
        />
      );
    case 'ready':
      return <AppStoreContext value={store}>{children}</AppStoreContext>;
  }
}
