/*
 * Lists the cards of the attention queue under a heading that can be folded, with a button for the
 * items held back. The page of items, the folded state and the navigation callbacks come from the
 * parent; the one thing kept here is which item has its snooze picker open. Since that is a single
 * id, opening a picker on one card closes it on another.
 */
import { useState } from 'react';
import type { AttentionQueuePage } from '@/model/attention/attentionQueue';
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import { AttentionCard } from './AttentionCard';
import './AttentionQueue.css';

interface AttentionQueueProps extends AttentionQueuePage {
  readonly collapsed: boolean;
  readonly onToggleCollapse: () => void;
  readonly onShowAll: () => void;
  readonly onOpenChat: (sessionId: string) => void;
  readonly onOpenWorkout: (sessionId: string) => void;
}

export function AttentionQueue(props: AttentionQueueProps) {
  const { visibleItems, totalCount, hiddenCount, collapsed } = props;
  // Holds the item's id, while the cards are keyed by client. If an item's id changes under the
  // same client, the card stays mounted and its picker closes.
  const [pickerItemId, setPickerItemId] = useState<string | null>(null);
  // Setting state during render makes React render again at once, before the children show the old
  // value. It cannot loop, because the condition is false once the id is null. This is also how
  // the picker is forgotten after a snooze takes its item off the page.
  if (pickerItemId && !visibleItems.some(({ id }) => id === pickerItemId)) setPickerItemId(null);
  // Stands after the hook, since hooks must run in the same order on each render.
  if (totalCount === 0) return null;
  return (
    <section className="attention-queue" data-collapsed={collapsed || undefined} data-testid="attention-queue">
      <div className="attention-queue__head" data-priority={visibleItems[0]?.priority}>
        <Icon name="zap" size={20} />
        <h2 className="card-title grow">Требует внимания{collapsed && ` (${totalCount})`}</h2>
        <Button
          variant="link"
          aria-expanded={!collapsed}
          data-testid="attention-toggle"
          onClick={() => props.onToggleCollapse()}
        >
          {collapsed ? 'Развернуть' : 'Свернуть'}
        </Button>
      </div>
      {!collapsed && (
        <ul className="stack stack--tight">
          {visibleItems.map((item) => (
            // By the client: what the coach is typing on a card outlives a change of its leading signal.
            <AttentionCard
              key={item.clientId}
              item={item}
              isPickerOpen={item.id === pickerItemId}
              onTogglePicker={() => setPickerItemId(item.id === pickerItemId ? null : item.id)}
              onOpenChat={props.onOpenChat}
              onOpenWorkout={props.onOpenWorkout}
            />
          ))}
        </ul>
      )}
      {!collapsed && hiddenCount > 0 && (
        <Button variant="secondary" data-testid="show-more-btn" onClick={() => props.onShowAll()}>
          Показать ещё {hiddenCount}
        </Button>
      )}
    </section>
  );
}
