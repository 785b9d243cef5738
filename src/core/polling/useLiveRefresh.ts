import { useEffect, useEffectEvent } from 'react';
import { type Refresh, startLiveRefresh } from './liveRefresh';

/** Polls while the screen is shown. A new `refresh` takes effect without restarting the loop. */
export function useLiveRefresh(refresh: Refresh, enabled = true): void {
  const latestRefresh = useEffectEvent(refresh);
  useEffect(() => (enabled ? startLiveRefresh(() => latestRefresh()) : undefined), [enabled]);
}
