import { useAuthSessionRef } from '@/core/auth/authContext';
import { useAppActions, useGetAppState } from '@/state/store/storeHooks';
import { useToast } from '@/ui/notices/ToastProvider';
import { backupPart } from './backupPart';

/** Hands the coach a file with all his data. Gives false when he has none: he called it off, or it failed. */
export function useBackupExport(): () => Promise<boolean> {
  const getState = useGetAppState();
  const actions = useAppActions();
  const auth = useAuthSessionRef();
  const { showToast } = useToast();

  return async () => {
    try {
      const { exportWholeBackup } = await backupPart.load();
      const { saved, warning } = await exportWholeBackup(actions, getState, auth.current.userId);
      if (warning) showToast(warning, 'error');
      return saved;
    } catch (error) {
      console.error('[backup] резервная копия не создана:', error);
      showToast('Не удалось сохранить резервную копию', 'error');
      return false;
    }
  };
}
