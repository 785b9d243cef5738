import { useEffect } from 'react';
import { toLocalTimeString } from '@/core/dates/timeOfDay';
import { useSplashGone } from '@/core/loading/useSplashGone';
import { useSaveStatusPart } from '@/state/store/storeHooks';
import { useToast } from '@/ui/notices/ToastProvider';

/** Tells the coach that edits which never reached the server were brought back from the device. */
export function RestoredEditsToast() {
  const restoredUnsavedAt = useSaveStatusPart((status) => status.restoredUnsavedAt);
  const { showToast } = useToast();
  const splashGone = useSplashGone();

  useEffect(() => {
    if (!restoredUnsavedAt || !splashGone) return;
    showToast(`Восстановлены правки без сети · ${toLocalTimeString(new Date(restoredUnsavedAt))}`, 'info');
  }, [restoredUnsavedAt, splashGone, showToast]);

  return null;
}
