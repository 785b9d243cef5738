import { isRefusal } from '@/core/rest/restErrors';
import { useAppActions } from '@/state/store/storeHooks';
import { isAtWork } from '@/ui/dialogs/leaveGuard';
import { refusalText } from '@/ui/forms/refusalText';
import { useToast } from '@/ui/notices/ToastProvider';

const ANSWERED = 'На заявку уже ответили или её отозвали';

export const answerFailure = (usual = 'Не удалось сохранить решение. Проверьте связь и попробуйте ещё раз.') =>
  refusalText(ANSWERED, usual);

/** Gives the function that sends the coach's answers. One that another device has answered leaves the list. */
export function useAnswering(): (send: () => Promise<void>) => Promise<void> {
  const { followOtherDevices, refreshBookingRequests, refreshPaymentClaims, refreshPackagePurchases } = useAppActions();
  const { showToast } = useToast();
  return async (send) => {
    try {
      await send();
    } catch (error) {
      if (isRefusal(error)) {
        const lists = [refreshBookingRequests, refreshPaymentClaims, refreshPackagePurchases];
        await Promise.allSettled(lists.map((refresh) => refresh()));
        // They tell of the answer, and only a load brings what came of it. While the coach is at work, a poll sees to it.
        followOtherDevices(isAtWork);
        // A word beside the request would leave with it.
        showToast(ANSWERED, 'info');
      }
      throw error;
    }
  };
}
