import { Fragment, type ReactNode } from 'react';
import type { LocalDate } from '@/model/records/values';
import { monthTitle } from '@/model/schedule/calendar/calendarDays';
import { Card } from '@/ui/controls/Card';
import { GrowingList } from '@/ui/layout/GrowingList';
import { MoreRow } from './workoutRows';
import './WorkoutList.css';

const FOLDED_ROWS = 3;
const ROWS_AT_A_TIME = 24;

interface WorkoutListProps<Item> {
  readonly items: readonly Item[];
  /** Given while the list is folded to its first rows. */
  readonly onUnfold?: (() => void) | undefined;
  /** The row that was opened last: it is drawn at once, so that the way back can end at it. */
  readonly openedId?: string | undefined;
  readonly testId: string;
  readonly children: (item: Item) => ReactNode;
}

/** Workouts by date. Rows name no year, so a long list says where a month begins. */
export function WorkoutList<Item extends { readonly id: string; readonly date: LocalDate }>(
  props: WorkoutListProps<Item>,
) {
  const { items, onUnfold, openedId, testId, children } = props;
  const shown = onUnfold ? items.slice(0, FOLDED_ROWS) : items;
  const monthOf = (index: number) => shown[index]?.date.slice(0, 7);
  const beginsMonth = (index: number) =>
    shown.length > FOLDED_ROWS && index > 0 && monthOf(index) !== monthOf(index - 1);
  return (
    <Card variant="flat-list" data-testid={testId}>
      <GrowingList items={shown} step={ROWS_AT_A_TIME + shown.findIndex(({ id }) => id === openedId) + 1}>
        {(item, index) => (
          <Fragment key={item.id}>
            {beginsMonth(index) && <p className="workout-list__month">{monthTitle(item.date)}</p>}
            {children(item)}
          </Fragment>
        )}
      </GrowingList>
      {onUnfold && shown.length < items.length && (
        <MoreRow count={items.length - shown.length} testId={`${testId}-more`} onClick={onUnfold} />
      )}
    </Card>
  );
}
