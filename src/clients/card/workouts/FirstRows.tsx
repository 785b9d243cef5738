import type { ReactNode } from 'react';
import { Button } from '@/ui/controls/Button';
import { GrowingList } from '@/ui/layout/GrowingList';
import './FirstRows.css';

const SHOWN_FIRST = 5;

interface FirstRowsProps<Item> {
  readonly items: readonly Item[];
  /** All of them, and not only the first. */
  readonly whole: boolean;
  readonly testId: string;
  readonly showAllTestId: string;
  readonly onShowAll: () => void;
  readonly children: (item: Item) => ReactNode;
}

/** The first few rows of a list that may hold years, and the rest on demand. */
export function FirstRows<Item>({ items, whole, testId, showAllTestId, onShowAll, children }: FirstRowsProps<Item>) {
  return (
    <div className="first-rows" data-testid={testId}>
      <GrowingList items={whole ? items : items.slice(0, SHOWN_FIRST)}>{children}</GrowingList>
      {!whole && items.length > SHOWN_FIRST && (
        <Button variant="ghost" className="btn--block" data-testid={showAllTestId} onClick={() => onShowAll()}>
          Показать все ({items.length})
        </Button>
      )}
    </div>
  );
}
