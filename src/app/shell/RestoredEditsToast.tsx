import { useEffect } from 'react';
import { toLocalTimeString } from '@/core/dates/timeOfDay';
import { useSplashGone } from '@/core/loading/useSplashGone';
import { useSaveStatusPart } from '@/state/store/storeHooks';
import { useToast } from '@/ui/notices/ToastProvider';

/** Tells the coach what has become of edits that had to wait: brought back from the device, or overtaken by another. */
export function RestoredEditsToast() {
  const restoredUnsavedAt = useSaveStatusPart((status) => status.restoredUnsavedAt);
  const overtaken = useSaveStatusPart((status) => status.overtaken);
  const { showToast } = useToast();
  const splashGone = useSplashGone();

  useEffect(() => {
    if (!restoredUnsavedAt || !splashGone) return;
    showToast(`Восстановлены правки без сети · ${toLocalTimeString(new Date(restoredUnsavedAt))}`, 'info');
  }, [restoredUnsavedAt, splashGone, showToast]);

  useEffect(() => {
    if (overtaken === null || !splashGone) return;
    showToast(['Оставлена более поздняя правка с другого устройства', overtaken].filter(Boolean).join(' · '), 'info');
  }, [overtaken, splashGone, showToast]);

  return null;
}
