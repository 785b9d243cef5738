import type { ReactNode } from 'react';
import { useDragReorder } from '@/workouts/marking/useDragReorder';
import { DraggedRow } from './DraggedRow';

interface ListedCard {
  readonly key: string;
  readonly card: ReactNode;
}

interface CardListProps {
  /** Each one a superset, or a card alone. */
  readonly groups: readonly (readonly ListedCard[])[];
  /** Without it the cards stay where they are. */
  readonly onMove: ((key: string, index: number) => void) | undefined;
  readonly testIdPrefix: string;
}

/** The exercises of a client's workout. He can move one, but making supersets is the coach's work. */
export function CardList({ groups, onMove, testIdPrefix }: CardListProps) {
  const keys = groups.flat().map(({ key }) => key);
  const drag = useDragReorder({ keys, onMove: (key, index) => onMove?.(key, index), disabled: !onMove });
  const renderRow = ({ key, card }: ListedCard) => (
    <DraggedRow key={key} rowKey={key} keys={keys} drag={drag} testId={`${testIdPrefix}-row`}>
      {card}
    </DraggedRow>
  );
  const renderSuperset = (group: readonly ListedCard[]) => (
    <div key={`superset:${group[0]?.key}`} className="wt-superset" data-testid={`${testIdPrefix}-superset`}>
      <p className="wt-superset__handle">
        <b>Суперсет</b>
      </p>
      {group.map(renderRow)}
    </div>
  );
  if (keys.length === 0) return null;
  return (
    <div className="wt-list">
      {groups.flatMap((group) => (group.length > 1 ? renderSuperset(group) : group.map(renderRow)))}
    </div>
  );
}
