/*
 * Switches between the settings list and its tabs inside one page, without a route change. `place`
 * names the open tab and the scroll position to apply once it is drawn. `openTab` remembers where
 * the list stood and `leaveTab` returns there.
 */
import { type ComponentType, useLayoutEffect, useRef, useState } from 'react';
import { BackButton } from '@/ui/dialogs/BackButton';
import { Page, PageHeader } from '@/ui/layout/Page';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import type { SettingsTab } from '@/ui/navigation/screens';
import { AppearanceTab } from './appearance/AppearanceTab';
import { AvailabilityTab } from './hours/AvailabilityTab';
import { NotificationsTab } from './notifications/NotificationsTab';
import { RegulationTab } from './regulation/RegulationTab';
import { RewardsTab } from './rewards/RewardsTab';
import { SettingsList } from './SettingsList';
import { ServicesTab } from './services/ServicesTab';
import './SettingsPage.css';

/**
 * Partial because `main` has no page here: a tab without an entry shows the list.
 */
const TAB_PAGES: Partial<Record<SettingsTab, ComponentType>> = {
  services: ServicesTab,
  availability: AvailabilityTab,
  regulation: RegulationTab,
  rewards: RewardsTab,
  notifications: NotificationsTab,
  appearance: AppearanceTab,
};

interface SettingsPageProps {
  readonly initialTab?: SettingsTab | undefined;
}

export function SettingsPage({ initialTab = 'main' }: SettingsPageProps) {
  const { onBack } = useCoachNavigation();
  // A missing `scrollTop` marks the place the page was opened with, which the effect below leaves
  // alone.
  const [place, setPlace] = useState<{ tab: SettingsTab; scrollTop?: number }>({ tab: initialTab });
  const page = useRef<HTMLDivElement>(null);
  const listScrollTop = useRef(0);
  const TabPage = TAB_PAGES[place.tab];

  // A layout effect scrolls before the browser paints, so the new tab isn't seen at the old
  // position. Focus moves to the page without scrolling, which would undo that position.
  useLayoutEffect(() => {
    // On the first page the shell does this.
    if (place.scrollTop === undefined) return;
    window.scrollTo({ top: place.scrollTop, behavior: 'instant' });
    page.current?.focus({ preventScroll: true });
  }, [place]);

  function openTab(tab: SettingsTab) {
    // Must be read before the list is replaced. From a list scrolled to 480, a tab opens at 0 and
    // going back restores 480.
    listScrollTop.current = window.scrollY;
    setPlace({ tab, scrollTop: 0 });
  }

  function leaveTab() {
    // A page opened straight on a tab leaves settings on back, as the user never came through the
    // list.
    if (initialTab !== 'main') onBack();
    else setPlace({ tab: 'main', scrollTop: listScrollTop.current });
  }

  return (
    <Page ref={page} className="settings-page" tabIndex={-1} data-testid="settings-page" data-tab={place.tab}>
      {TabPage && <BackButton data-testid="settings-tab-back" onClick={leaveTab} />}
      {!TabPage && <BackButton data-testid="settings-back" onClick={() => onBack()} />}
      <PageHeader title={place.tab === 'rewards' ? 'Баллы и награды' : 'Настройки'} />
      {TabPage ? <TabPage /> : <SettingsList onOpenTab={openTab} />}
    </Page>
  );
}
