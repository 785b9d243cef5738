/*
 * Ties a usage buffer to the life of a component: it is created for the signed-in user, fed by
 * clicks on marked elements, and flushed on a timer, when the page is hidden and at both ends of
 * its life.
 */
import { useLayoutEffect, useMemo } from 'react';
import { useAuthSession } from '@/core/auth/authContext';
import { watchPage } from '@/core/polling/pageEvents';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { createUsageBuffer, type UsageBuffer } from '@/core/usage/usageBuffer';
import { registerUsageRecorder } from '@/core/usage/usageRecorder';
import { isUsageEnabled } from '@/core/usage/usageSwitch';
import { useAppActions } from './store/storeHooks';

const USAGE_FLUSH_INTERVAL_MS = 600_000;
const USAGE_BUFFER_KEY = 'kestrova:usage-buffer';

/** Counts what the coach uses while his shell is open. Draws nothing. */
export function UsageRecorder() {
  const { usage } = useAppActions();
  const { userId } = useAuthSession();
  // Another user gets another buffer under his own key; the effect's cleanup then flushes the old
  // one. Without `usage` there is no buffer, and nothing is recorded.
  const buffer = useMemo(() => {
    const storage = createBrowserStorage();
    const key = userScopedKey(USAGE_BUFFER_KEY, userId);
    return usage && createUsageBuffer(storage, key, usage.bump, () => isUsageEnabled(storage));
  }, [usage, userId]);
  // Before the screens' own effects, which count the first screen.
  useLayoutEffect(() => buffer && record(buffer), [buffer]);
  return null;
}

function record(buffer: UsageBuffer): () => void {
  const countTap = ({ target }: MouseEvent) => {
    // `closest` lets a tap on an icon inside a marked button count for the button.
    const key = target instanceof Element && target.closest('[data-usage]')?.getAttribute('data-usage');
    if (key) buffer.count(key);
  };
  registerUsageRecorder(buffer);
  // The capture phase sees a click even if a handler further down stops its propagation.
  document.addEventListener('click', countTap, true);
  const timer = setInterval(buffer.flush, USAGE_FLUSH_INTERVAL_MS);
  const unwatch = watchPage((event) => event === 'hidden' && buffer.flush());
  void buffer.flush();
  return () => {
    document.removeEventListener('click', countTap, true);
    clearInterval(timer);
    unwatch();
    registerUsageRecorder(null);
    void buffer.flush();
  };
}
