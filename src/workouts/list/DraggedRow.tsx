import type { ReactNode } from 'react';
import { classNames } from '@/ui/classNames';
import type { useDragReorder } from '@/workouts/marking/useDragReorder';
import './exerciseList.css';

interface DraggedRowProps {
  readonly rowKey: string;
  /** Of all rows, in the order shown. */
  readonly keys: readonly string[];
  readonly drag: ReturnType<typeof useDragReorder>;
  /** In place of the row's own drop marker. */
  readonly marker?: string | undefined;
  readonly testId?: string | undefined;
  readonly children: ReactNode;
}

/** A card that can be held and dragged, in a block of the class `wt-list`. */
export function DraggedRow({ rowKey, keys, drag, marker, testId, children }: DraggedRowProps) {
  const dragging = drag.draggingKey === rowKey;
  return (
    <div
      className={classNames(
        'wt-row',
        dragging && 'wt-row--dragging',
        drag.groupTargetKey === rowKey && 'wt-row--group-target',
        marker ?? dropMarker(rowKey, keys, drag.draggingKey, drag.dropIndex),
      )}
      style={dragging ? { translate: `0 ${drag.offsetY}px` } : undefined}
      data-testid={testId}
      {...drag.getItemProps(rowKey)}
    >
      {children}
    </div>
  );
}

/** The class of the line that shows where what is dragged would land. */
export function dropMarker(key: string, among: readonly string[], dragged: string | null, index: number | null) {
  const others = among.filter((other) => other !== dragged);
  if (index === null || !among.includes(key)) return undefined;
  if (others[index] === key) return 'wt-block--drop-before';
  return index === others.length && others.at(-1) === key ? 'wt-block--drop-after' : undefined;
}
