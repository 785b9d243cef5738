/*
 * Stacks the cards that wait for the coach's decision above the attention queue. The parent owns
 * `view`, since the bell in the header sets it too; this block turns it into a list and a folded
 * or open state, and reports toggles back.
 */
import { useEffect, useRef, useState } from 'react';
import type { AttentionPrefs } from '@/model/attention/attentionPrefs';
import { attentionQueuePage } from '@/model/attention/attentionQueue';
import { scrollBehavior } from '@/ui/styles/motion';
import { AttentionQueue } from './AttentionQueue';
import { ExpiredPackagesCard } from './ExpiredPackagesCard';
import { FriendRequestsCard } from './FriendRequestsCard';
import { PartnerInviteCard } from './PartnerInviteCard';
import { RewardsDueCard } from './RewardsDueCard';
import { useAttentionQueues } from './useAttention';

/** `bell` shows only what the bell counts. Each tap on the bell makes a new object, which scrolls here anew. */
export interface AttentionView {
  /**
   * `home` is the unfolded queue, which the coach opens by hand.
   */
  readonly kind: 'collapsed' | 'home' | 'bell';
}

interface AttentionBlockProps {
  readonly prefs: AttentionPrefs;
  readonly view: AttentionView;
  readonly onViewChange: (view: AttentionView) => void;
  readonly onOpenChat: (sessionId: string) => void;
  readonly onOpenWorkout: (sessionId: string) => void;
}

export function AttentionBlock({ prefs, view, onViewChange, onOpenChat, onOpenWorkout }: AttentionBlockProps) {
  const { home, bell } = useAttentionQueues(prefs);
  const [showingAll, setShowingAll] = useState(false);
  const block = useRef<HTMLDivElement>(null);

  useEffect(() => {
    // Depends on the object, not its `kind`, so a second tap on the bell scrolls again.
    if (view.kind === 'bell') block.current?.scrollIntoView({ behavior: scrollBehavior(), block: 'start' });
  }, [view]);

  // Once the bell's matters are settled, the rest must not vanish with them.
  const ringing = view.kind === 'bell' && bell.length > 0;
  // With `bell` and an empty bell queue this is true: the home queue returns, folded.
  const collapsed = view.kind !== 'home' && !ringing;
  // The bell's matters are shown in full. The home queue gets the default page size until the
  // coach asks for the rest.
  const page = ringing
    ? attentionQueuePage(bell, bell.length)
    : attentionQueuePage(home, showingAll ? home.length : undefined);
  return (
    <div ref={block} className="stack">
      <FriendRequestsCard />
      <PartnerInviteCard />
      <RewardsDueCard />
      <ExpiredPackagesCard />
      <AttentionQueue
        {...page}
        collapsed={collapsed}
        onToggleCollapse={() => onViewChange({ kind: collapsed ? 'home' : 'collapsed' })}
        onShowAll={() => setShowingAll(true)}
        onOpenChat={onOpenChat}
        onOpenWorkout={onOpenWorkout}
      />
    </div>
  );
}
