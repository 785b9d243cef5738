/*
 * Watches two parts of the save status and holds both reports back until the splash is gone.
 * Restored edits become a toast right here, while overtaken ones go to a component that is loaded
 * on demand and kept in state as a ready element.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { formatTimeOrMoment } from '@/core/dates/dateTexts';
import { lazyPart } from '@/core/loading/lazyPart';
import { useSplashGone } from '@/core/loading/useSplashGone';
import { useSaveStatusPart } from '@/state/store/storeHooks';
import { useToast } from '@/ui/notices/ToastProvider';

const NOTICES = lazyPart(() => import('./WaitedEdits'));

/** Tells the coach what has become of edits that had to wait: brought back from the device, or overtaken by what others did. */
export function RestoredEditsToast() {
  const restoredUnsavedAt = useSaveStatusPart((status) => status.restoredUnsavedAt);
  const overtaken = useSaveStatusPart((status) => status.overtaken);
  const { showToast } = useToast();
  const splashGone = useSplashGone();
  const [notices, setNotices] = useState<ReactNode>(null);

  useEffect(() => {
    if (!restoredUnsavedAt || !splashGone) return;
    showToast(`Восстановлены правки без сети · ${formatTimeOrMoment(restoredUnsavedAt, new Date())}`, 'info');
  }, [restoredUnsavedAt, splashGone, showToast]);

  useEffect(() => {
    // An emptied list changes nothing: notices that are already mounted stay.
    if (overtaken.length === 0 || !splashGone) return;
    // If no module comes, the state is left alone. A later batch replaces the element with one of
    // the same type, so React keeps WaitedEdits mounted, along with its unread warnings.
    void NOTICES.preload().then((module) => module && setNotices(<module.WaitedEdits overtaken={overtaken} />));
  }, [overtaken, splashGone]);

  return notices;
}
