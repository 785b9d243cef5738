import { use, useLayoutEffect } from 'react';
import { CoachShell as RealShell } from '@/app/shell/CoachShell';
import type { AppActions } from '@/state/actions/appActions';
import type { AppStore } from '@/state/store/appStore';
import { AppStoreContext, useAppActions } from '@/state/store/storeHooks';

declare global {
  /** In the workbench's page only, from the moment at which the shell is first drawn. */
  var workbench: { readonly store: AppStore; readonly actions: AppActions };
}

/** The real shell, with the store and the actions that its screens use laid open to a journey. */
export function CoachShell() {
  const store = use(AppStoreContext);
  const actions = useAppActions();
  useLayoutEffect(() => {
    if (store) globalThis.workbench = { store, actions };
  }, [store, actions]);
  return <RealShell />;
}
