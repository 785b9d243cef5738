import { NoDownloadsError } from '@/core/files/shareOrDownload';
import type { AppState } from '@/model/records/appState';
import { exportBackup } from '@/persistence/local/backupFile';
import type { AppActions } from '@/state/actions/appActions';

/**
 * What clients have marked since the page was opened comes only with a load. Without a connection the rest is still
 * worth having. The file then lacks the clients' own workouts, and says so when restored. `warning` is for the coach.
 */
export async function exportWholeBackup(
  { loadNewest, loadAllClientWorkouts }: Partial<Pick<AppActions, 'loadNewest' | 'loadAllClientWorkouts'>>,
  getState: () => AppState,
  account: string,
) {
  // Taken as soon as the load ends: he may erase everything before the other answer comes.
  const newest = Promise.resolve(loadNewest?.())
    .catch(() => {})
    .then(getState);
  const clientOwnWorkouts = loadAllClientWorkouts
    ? await loadAllClientWorkouts().catch(() => null)
    : getState().clientOwnWorkouts;
  const { clientOwnWorkouts: _, ...state } = await newest;
  try {
    const saved = await exportBackup(clientOwnWorkouts ? { ...state, clientOwnWorkouts } : state, account);
    const isWhole = !saved || clientOwnWorkouts;
    return { saved, warning: isWhole ? null : 'Нет связи: самостоятельные тренировки клиентов в копию не вошли' };
  } catch (error) {
    if (error instanceof NoDownloadsError) return { saved: false, warning: error.message };
    throw error;
  }
}
