import type { AppState } from '@/model/records/appState';
import { exportBackup } from '@/persistence/local/backupFile';
import type { AppActions } from '@/state/actions/appActions';

/** Without a connection the rest is still worth having. The file then lacks the slice, and says so when restored. */
export async function exportWholeBackup(
  { loadAllClientWorkouts }: Pick<AppActions, 'loadAllClientWorkouts'>,
  getState: () => AppState,
  account: string,
) {
  const clientOwnWorkouts = loadAllClientWorkouts
    ? await loadAllClientWorkouts().catch(() => null)
    : getState().clientOwnWorkouts;
  const { clientOwnWorkouts: _, ...state } = getState();
  const saved = await exportBackup(clientOwnWorkouts ? { ...state, clientOwnWorkouts } : state, account);
  const warning =
    saved && !clientOwnWorkouts ? 'Нет связи: самостоятельные тренировки клиентов в копию не вошли' : null;
  return { saved, warning };
}
