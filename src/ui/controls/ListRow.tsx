/*
 * Lays out a list row with a main part and optional parts before and after it. The row is a button
 * when it is interactive and a `div` otherwise, with the same content in both. `RowText` and
 * `RowChevron` are ready-made pieces that callers put into it.
 */
import type { ReactNode } from 'react';
import { classNames } from '@/ui/classNames';
import { Icon } from '@/ui/icons/Icon';
import type { BlockProps } from './blockProps';
import { phrase } from './Phrase';
import './ListRow.css';

export interface ListRowProps extends BlockProps {
  readonly selected?: boolean | undefined;
  readonly disabled?: boolean | undefined;
  readonly interactive?: boolean | undefined;
  /** However long its texts are, none is cut. */
  readonly whole?: boolean | undefined;
  readonly leading?: ReactNode;
  readonly trailing?: ReactNode;
  readonly 'aria-expanded'?: boolean | undefined;
  readonly 'aria-pressed'?: boolean | undefined;
}

/**
 * `interactive` follows from `onClick` unless it is given. The two aria states are taken out of
 * the rest by name, so that they reach the button and not the plain `div`.
 */
export function ListRow({
  children,
  selected,
  disabled,
  onClick,
  interactive = onClick !== undefined,
  whole,
  leading,
  trailing,
  className,
  'aria-expanded': expanded,
  'aria-pressed': pressed,
  ...marks
}: ListRowProps) {
  // The disabled class is set on a plain row too, although only the button gets the `disabled`
  // attribute.
  const classes = classNames(
    'list-row',
    interactive && 'list-row--interactive',
    selected && 'list-row--selected',
    disabled && 'list-row--disabled',
    whole && 'list-row--whole',
    className,
  );
  const parts = (
    <>
      {isDrawn(leading) && <div className="list-row__leading">{leading}</div>}
      <div className="list-row__main">{children}</div>
      {isDrawn(trailing) && <div className="list-row__trailing">{trailing}</div>}
    </>
  );
  if (!interactive) {
    return (
      <div className={classes} {...marks}>
        {parts}
      </div>
    );
  }
  return (
    <button
      type="button"
      className={classes}
      disabled={disabled}
      aria-expanded={expanded}
      aria-pressed={pressed}
      onClick={onClick}
      {...marks}
    >
      {parts}
    </button>
  );
}

/** The usual main part of a row: a name and a quiet line under it. */
export function RowText({ title, note }: { readonly title: ReactNode; readonly note?: ReactNode }) {
  // `phrase` works on strings and hands other nodes back as they are, so a title may also be an
  // element.
  return (
    <>
      <span className="list-row__name">{phrase(title)}</span>
      {isDrawn(note) && <span className="list-row__note">{phrase(note)}</span>}
    </>
  );
}

/** Ends a row that leads somewhere. On a row that unfolds, it turns down while `open`. */
export function RowChevron({ open }: { readonly open?: boolean | undefined }) {
  return (
    <Icon name="chevron" size={18} className={classNames('list-row__chevron', open && 'list-row__chevron--open')} />
  );
}

/**
 * Zero is falsy, but React draws it, so it keeps its wrapper. Null, false and an empty string get
 * none, which avoids an empty box in the row.
 */
function isDrawn(part: ReactNode): boolean {
  return Boolean(part) || part === 0;
}
