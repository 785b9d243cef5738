import { type ReactNode, useState } from 'react';
import { Button } from '@/ui/controls/Button';
import { GrowingList } from '@/ui/layout/GrowingList';
import './FirstRows.css';

const SHOWN_FIRST = 5;

interface FirstRowsProps<Item> {
  readonly items: readonly Item[];
  readonly testId: string;
  readonly showAllTestId: string;
  readonly children: (item: Item) => ReactNode;
}

/** The first few rows of a list that may hold years, and the rest on demand. */
export function FirstRows<Item>({ items, testId, showAllTestId, children }: FirstRowsProps<Item>) {
  const [whole, setWhole] = useState(false);
  return (
    <div className="first-rows" data-testid={testId}>
      <GrowingList items={whole ? items : items.slice(0, SHOWN_FIRST)}>{children}</GrowingList>
      {!whole && items.length > SHOWN_FIRST && (
        <Button variant="ghost" className="btn--block" data-testid={showAllTestId} onClick={() => setWhole(true)}>
          Показать все ({items.length})
        </Button>
      )}
    </div>
  );
}
