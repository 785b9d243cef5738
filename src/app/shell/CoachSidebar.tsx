/*
 * Draws the coach's side navigation. The items, the active tab and onSelect pass unchanged to
 * SidebarNav, which also gets a brand header and a footer with the save status, the data controls
 * and the sign-out button. The caller decides which tab is active; nothing is stored here.
 */
import { useAppActions } from '@/state/store/storeHooks';
import { Logo } from '@/ui/brand/Logo';
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import { lazyBlock } from '@/ui/layout/lazyBlock';
import { useWideLayout } from '@/ui/layout/useWideLayout';
import type { NavItem } from '@/ui/navigation/navItems';
import { SidebarNav } from '@/ui/navigation/SidebarNav';
import type { ScreenId } from '@/ui/navigation/screens';
import { SaveStatusPlaque } from './SaveStatusPlaque';
import './CoachSidebar.css';

/**
 * The import sits inside the function, so the code of the data controls is requested only when the
 * loader runs. The loader must resolve to the component itself, hence the named export is picked
 * out of the module.
 */
const SidebarDataControls = lazyBlock(
  async () => (await import('@/settings/data/SidebarDataControls')).SidebarDataControls,
  72,
);

interface CoachSidebarProps {
  readonly items: readonly NavItem[];
  readonly activeId: ScreenId;
  readonly onSelect: (screen: ScreenId) => void;
}

export function CoachSidebar(props: CoachSidebarProps) {
  const { signOut } = useAppActions();
  // On a phone the sidebar is hidden, and its tools need not come.
  const isWide = useWideLayout();
  // The plaque judges by the active tab whether the calendar is open. The arrow around signOut
  // keeps the click event from reaching it as an argument.
  return (
    <SidebarNav
      {...props}
      testId="coach-sidebar"
      header={
        <div className="sidebar-brand">
          <Logo size={36} />
          Kestrova
        </div>
      }
      footer={
        <>
          <SaveStatusPlaque inCalendar={props.activeId === 'calendar'} />
          <div className="sidebar-tools">
            {isWide && <SidebarDataControls layout="sidebar" />}
            <Button variant="ghost" size="sm" data-testid="sidebar-sign-out" onClick={() => signOut()}>
              <Icon name="logout" size={16} />
              Выйти
            </Button>
          </div>
        </>
      }
    />
  );
}
