import { useAuthSessionRef } from '@/core/auth/authContext';
import { exportBackup } from '@/persistence/local/backupFile';
import { useGetAppState } from '@/state/store/storeHooks';
import { useToast } from '@/ui/notices/ToastProvider';

/** Hands the coach a file with all his data. Gives false when he has none: he called it off, or it failed. */
export function useBackupExport(): () => Promise<boolean> {
  const getState = useGetAppState();
  const auth = useAuthSessionRef();
  const { showToast } = useToast();
  return async () => {
    try {
      return await exportBackup(getState(), auth.current.userId);
    } catch (error) {
      console.error('[backup] резервная копия не создана:', error);
      showToast('Не удалось сохранить резервную копию', 'error');
      return false;
    }
  };
}
