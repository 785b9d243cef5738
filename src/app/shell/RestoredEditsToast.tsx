import { useEffect } from 'react';
import { toLocalTimeString } from '@/core/dates/timeOfDay';
import { useSaveStatusPart } from '@/state/store/storeHooks';
import { useToast } from '@/ui/notices/ToastProvider';

const SPLASH_CHECK_MS = 300;

/** Tells the coach that edits which never reached the server were brought back from the device. */
export function RestoredEditsToast() {
  const restoredUnsavedAt = useSaveStatusPart((status) => status.restoredUnsavedAt);
  const { showToast } = useToast();

  useEffect(() => {
    if (!restoredUnsavedAt) return;
    const time = toLocalTimeString(new Date(restoredUnsavedAt));
    let timer = setTimeout(showOnceSeen);
    function showOnceSeen() {
      // Under the splash a toast would come and go unseen.
      if (document.getElementById('kst-splash')) timer = setTimeout(showOnceSeen, SPLASH_CHECK_MS);
      else showToast(`Восстановлены правки без сети · ${time}`, 'info');
    }
    return () => clearTimeout(timer);
  }, [restoredUnsavedAt, showToast]);

  return null;
}
