/*
 * Draws the bar of tabs that switches between sections, with the fades that go with it. It keeps
 * no state: the parent names the active tab and learns of each press through `onSelect`. The
 * number of tabs is passed to the styles as a custom property.
 */
import { classNames } from '@/ui/classNames';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import { scrollBehavior } from '@/ui/styles/motion';
import './BottomTabBar.css';

export interface TabItem<Id extends string = string> {
  readonly id: Id;
  readonly icon: IconName;
  readonly label: string;
}

interface BottomTabBarProps<Id extends string> {
  readonly items: readonly TabItem<Id>[];
  /**
   * A plain string, so it may match no tab; then none is marked as the current page.
   */
  readonly activeId: string;
  readonly onSelect: (id: Id) => void;
  readonly variant?: 'coach' | 'client' | undefined;
  readonly testIdPrefix?: string | undefined;
  readonly testId?: string | undefined;
}

export function BottomTabBar<Id extends string>({
  items,
  activeId,
  onSelect,
  variant = 'coach',
  testIdPrefix,
  testId,
}: BottomTabBarProps<Id>) {
  // Pressing the tab that is already active scrolls the page to the top, and `onSelect` is called
  // in that case too, so it must bear a repeated id.
  function select(id: Id) {
    if (id === activeId) window.scrollTo({ top: 0, behavior: scrollBehavior() });
    onSelect(id);
  }
  return (
    <>
      <nav
        className={classNames('tabbar', variant === 'client' && 'tabbar--client')}
        style={{ '--tabbar-columns': items.length }}
        aria-label="Разделы"
        data-testid={testId}
      >
        {items.map(({ id, icon, label }) => (
          <button
            key={id}
            type="button"
            className={classNames('tabbar-item', id === activeId && 'tabbar-item-active')}
            aria-current={id === activeId ? 'page' : undefined}
            data-testid={testIdPrefix && `${testIdPrefix}-${id}`}
            onClick={() => select(id)}
          >
            <Icon name={icon} size={20} />
            <span className="truncate">{label}</span>
          </button>
        ))}
      </nav>
      <div className="tabbar-fade" />
      <div className="top-fade" />
    </>
  );
}
