/*
 * Shows the bell with one number, the sum of three sources: what attentionBellCount makes of the
 * bell queue, the rewards that are due, and the pending requests from friends. A press is handed
 * to the parent through onRing.
 */
import { type AttentionPrefs, attentionBellCount } from '@/model/attention/attentionPrefs';
import { pendingFriendRequests } from '@/model/clients/friendRequests';
import { useAppSelector } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { useAttentionQueues } from './useAttention';
import { useRewardsDue } from './useRewardsDue';

/** Absent while nothing waits for the coach's answer. */
export function Bell({ prefs, onRing }: { readonly prefs: AttentionPrefs; readonly onRing: () => void }) {
  const requests = useAppSelector((state) => state.bookingRequests);
  // The selector returns a number, not the list, so its result compares equal while the count
  // stays the same.
  const friends = useAppSelector((state) => pendingFriendRequests(state.friendRequests).length);
  // With 2 from the queue, 1 reward and 1 friend the badge and the spoken label both show 4.
  const count = attentionBellCount(useAttentionQueues(prefs).bell, prefs, requests) + useRewardsDue().count + friends;
  if (count === 0) return null;
  return (
    <IconButton
      aria-label={`Уведомления: ${count}`}
      data-testid="dashboard-requests-btn"
      data-usage="tap:dashboard.requests"
      onClick={onRing}
    >
      <Icon name="bell" />
      <Badge>{count}</Badge>
    </IconButton>
  );
}
