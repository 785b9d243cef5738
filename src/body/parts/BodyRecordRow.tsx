/*
 * Lays out one dated body record as a list item: a wide button with picture, date and second line,
 * followed by its actions. The actions are siblings of that button, not its children, because HTML
 * forbids a button inside a button and a tap on an action would otherwise also reach the row. The
 * record's id goes into the test ids, which keeps them distinct within a list.
 */
import type { ReactNode } from 'react';
import { formatDateRu } from '@/core/dates/dateTexts';
import { isAddedByClient } from '@/model/body/bodyRecords';
import type { BodyRecord } from '@/model/records/body';
import { classNames } from '@/ui/classNames';
import { IconButton } from '@/ui/controls/IconButton';
import { phrase } from '@/ui/controls/Phrase';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import './BodyRecordRow.css';

export type BodyRole = 'coach' | 'client';

interface BodyRecordRowProps {
  readonly record: BodyRecord;
  /** Begins the test ids of the row and of its second line. */
  readonly testId: string;
  /** A calendar stands in for it. */
  readonly picture?: ReactNode;
  readonly meta: string;
  /**
   * Left undefined, the button carries no aria-pressed and is announced as a plain one; false
   * makes it a toggle that is off.
   */
  readonly selected?: boolean | undefined;
  /**
   * Undefined disables the main button, while the actions beside it keep working.
   */
  readonly onClick: (() => void) | undefined;
  /** Its `RowAction`s. */
  readonly children: ReactNode;
}

/** An analysis or a measurement in its list. */
export function BodyRecordRow({ record, testId, picture, meta, selected, onClick, children }: BodyRecordRowProps) {
  return (
    <li className={classNames('body-row', selected && 'body-row--selected')} data-testid={`${testId}-row-${record.id}`}>
      <button
        type="button"
        className="body-row__main"
        aria-pressed={selected}
        disabled={!onClick}
        onClick={() => onClick?.()}
      >
        <span className="body-row__picture">{picture || <Icon name="calendar" size={18} />}</span>
        <span className="body-row__text">
          <b>{formatDateRu(record.measuredOn)}</b>
          <span data-testid={`${testId}-meta-${record.id}`}>{phrase(meta)}</span>
        </span>
      </button>
      {children}
    </li>
  );
}

interface RowActionProps {
  readonly icon: IconName;
  readonly label: string;
  readonly testId: string;
  readonly onClick: () => void;
}

/**
 * The danger tone follows from the trash icon alone, so a destructive action with another icon
 * would look neutral.
 */
export function RowAction({ icon, label, testId, onClick }: RowActionProps) {
  return (
    <IconButton
      className="body-row__action"
      tone={icon === 'trash' ? 'danger' : 'neutral'}
      aria-label={label}
      data-testid={testId}
      onClick={() => onClick()}
    >
      <Icon name={icon} size={18} />
    </IconButton>
  );
}

/** « · добавил клиент»: only the coach is told who has added a record. */
export function byClientMark(record: BodyRecord, role: BodyRole, verb: 'добавил' | 'загрузил'): string {
  // The separator is part of the mark, so a caller can append the result to other text without
  // checking whether it is empty.
  return role === 'coach' && isAddedByClient(record) ? ` · ${verb} клиент` : '';
}
