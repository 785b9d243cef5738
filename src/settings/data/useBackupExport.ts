import { useAuthSessionRef } from '@/core/auth/authContext';
import { useAppActions, useGetAppState } from '@/state/store/storeHooks';
import { useToast } from '@/ui/notices/ToastProvider';
import { backupPart } from './backupPart';

/** Hands the coach a file with all his data. Gives false when he has none: he called it off, or it failed. */
export function useBackupExport(): () => Promise<boolean> {
  const getState = useGetAppState();
  const { loadAllClientWorkouts } = useAppActions();
  const auth = useAuthSessionRef();
  const { showToast } = useToast();

  /** Without a connection the rest is still worth having. The file then lacks the slice, and says so when restored. */
  async function wholeDocument() {
    if (!loadAllClientWorkouts) return getState();
    const clientOwnWorkouts = await loadAllClientWorkouts().catch(() => null);
    const { clientOwnWorkouts: _, ...state } = getState();
    return clientOwnWorkouts ? { ...state, clientOwnWorkouts } : state;
  }

  return async () => {
    try {
      const { exportBackup } = await backupPart.load();
      const document = await wholeDocument();
      const saved = await exportBackup(document, auth.current.userId);
      if (saved && !('clientOwnWorkouts' in document)) {
        showToast('Нет связи: самостоятельные тренировки клиентов в копию не вошли', 'error');
      }
      return saved;
    } catch (error) {
      console.error('[backup] резервная копия не создана:', error);
      showToast('Не удалось сохранить резервную копию', 'error');
      return false;
    }
  };
}
