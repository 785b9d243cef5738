import { useLiveRefresh } from '@/core/polling/useLiveRefresh';
import type { AppActions } from '@/state/actions/appActions';
import { useAppActions } from '@/state/store/storeHooks';
import { isAtWork } from '@/ui/dialogs/leaveGuard';

const INCOMING_LISTS = [
  'refreshCards',
  'refreshBookingRequests',
  'refreshPaymentClaims',
  'refreshPackagePurchases',
  'refreshProgramPurchases',
  'refreshFriendRequests',
  'refreshAllWorkoutMessages',
  'refreshBodyCompositionAnalyses',
  'refreshBodyMeasurements',
  'refreshBegunWorkouts',
] as const;

/** Keeps asking for what clients have sent, and for what the coach does elsewhere. Draws nothing. */
export function IncomingListsRefresher() {
  const actions = useAppActions();
  useLiveRefresh(() => refreshIncomingLists(actions));
  return null;
}

/** One list that fails holds up none of the others, but makes the run a failure, so that the next comes sooner. */
async function refreshIncomingLists(actions: AppActions): Promise<boolean> {
  const outcomes = await Promise.allSettled(INCOMING_LISTS.map((refresh) => actions[refresh]()));
  followWhenFree(actions);
  return outcomes.every(({ status }) => status === 'fulfilled');
}

let waiting: ReturnType<typeof setTimeout> | undefined;

function followWhenFree(actions: AppActions): void {
  clearTimeout(waiting);
  if (!actions.followOtherDevices(isAtWork)) waiting = setTimeout(followWhenFree, 1000, actions);
}
