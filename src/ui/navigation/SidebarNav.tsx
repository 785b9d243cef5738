/*
 * Draws navigation buttons between an optional header and footer. It keeps no selection of its
 * own: a press reports the item's id through `onSelect`, and the highlight moves only when the
 * caller passes another `activeId`.
 */
import type { ReactNode } from 'react';
import { classNames } from '@/ui/classNames';
import { Icon } from '@/ui/icons/Icon';
import type { TabItem } from '@/ui/layout/BottomTabBar';
import './SidebarNav.css';

interface SidebarNavProps<Id extends string> {
  /**
   * Ids must be unique, since they serve as React keys and decide which button is lit.
   */
  readonly items: readonly TabItem<Id>[];
  /**
   * Any string is accepted, so it may match no item; then no button is lit or marked as the
   * current page.
   */
  readonly activeId: string;
  readonly onSelect: (id: Id) => void;
  readonly header?: ReactNode;
  readonly footer?: ReactNode;
  readonly testId?: string | undefined;
}

/** The navigation of a wide screen; a narrow one hides it and has the tab bar. */
export function SidebarNav<Id extends string>(props: SidebarNavProps<Id>) {
  const { items, activeId, onSelect, header, footer, testId } = props;
  return (
    <nav className="sidebar" aria-label="Разделы" data-testid={testId}>
      {header}
      {items.map(({ id, icon, label }) => (
        <button
          key={id}
          type="button"
          className={classNames('sidebar-item', id === activeId && 'sidebar-item-active')}
          aria-current={id === activeId ? 'page' : undefined}
          onClick={() => onSelect(id)}
        >
          <Icon name={icon} size={20} />
          <span className="truncate">{label}</span>
        </button>
      ))}
      {footer && <div className="sidebar-footer">{footer}</div>}
    </nav>
  );
}
