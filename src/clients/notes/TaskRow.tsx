import { type ReactNode, useId } from 'react';
import { classNames } from '@/ui/classNames';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import './TaskRow.css';

interface TaskRowProps {
  readonly done: boolean;
  readonly onToggle: () => void;
  readonly onDelete?: (() => void) | undefined;
  readonly children: ReactNode;
}

/** An item of a list. The mark and the text are one button, so a thumb can't miss it. */
export function TaskRow({ done, onToggle, onDelete, children }: TaskRowProps) {
  const contentId = useId();
  return (
    <li ref={handFocusOn} className={classNames('task-row', done && 'task-row--done')} data-testid="task-row">
      <button type="button" className="task-row__toggle" aria-pressed={done} onClick={() => onToggle()}>
        <span className="visually-hidden">Переключить выполнение</span>
        <span className="task-row__mark">{done && <Icon name="check" size={16} />}</span>
        <span id={contentId} className="task-row__content">
          {children}
        </span>
      </button>
      {onDelete && (
        <IconButton tone="danger" aria-label="Удалить" aria-describedby={contentId} onClick={() => onDelete()}>
          <Icon name="trash" size={18} />
        </IconButton>
      )}
    </li>
  );
}

/** A row that is ticked off or deleted leaves the list, and the keyboard goes on from its neighbour. */
function handFocusOn(row: HTMLLIElement) {
  return () => {
    if (!row.contains(document.activeElement)) return;
    const neighbour = (row.nextElementSibling ?? row.previousElementSibling)?.querySelector('button');
    (neighbour ?? row.closest('main'))?.focus({ preventScroll: true });
  };
}
