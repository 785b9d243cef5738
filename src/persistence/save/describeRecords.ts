import { withoutReloadGuard } from '@/core/config/staleBuildGuard';
import type { AppState } from '@/model/records/appState';

/** In the coach's words. Nothing when the code for that, which few ever need, can't be had. */
export function describeRecords(records: readonly object[], state: AppState): Promise<string | undefined> {
  return withoutReloadGuard(() => import('./recordLabel'))
    .then(({ recordsLabel }) => recordsLabel(records, state) || undefined)
    .catch(() => undefined);
}
