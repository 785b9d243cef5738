import type { Session } from '@/model/records/session';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { findById } from '@/model/slices/listEdits';
import { useGetAppState } from '@/state/store/storeHooks';
import { useToast } from '@/ui/notices/ToastProvider';

/**
 * For the answer to a question about a session: its newest record. None, and a word to the coach, when another device
 * has deleted, moved or held it meanwhile, or given the hour to somebody else.
 */
export function useAskedSession(): (asked: Session) => Session | undefined {
  const getState = useGetAppState();
  const { showToast } = useToast();
  return (asked) => {
    const newest = findById(getState().sessions, asked.id);
    const { clientId, status } = asked;
    if (newest?.clientId === clientId && newest.status === status && !compareByDateTime(newest, asked)) return newest;
    showToast('Тренировка изменилась. Откройте её в календаре и повторите', 'error');
    return undefined;
  };
}
