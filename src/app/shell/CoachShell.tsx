/*
 * Draws the frame around the coach's current screen and carries out the moves between screens.
 * useVisit supplies the visit and the navigation; the visit's place picks an entry of SCREENS,
 * which gives the title and the drawing. The sidebar and the bottom bar share one tabs object, so
 * a tap on either goes through the same onSelect, and screens get the same navigation from the
 * context. Once a new visit is in the DOM, useArrival sets the scroll position and the focus.
 */
import { Fragment, useEffect, useLayoutEffect, useRef } from 'react';
import { keepBuildOffline } from '@/core/loading/keepBuildOffline';
import { lazyPart, preloadWhenIdle } from '@/core/loading/lazyPart';
import { usageKey } from '@/core/usage/usageKey';
import { useUsageEvent } from '@/core/usage/useUsageEvent';
import { WhatsNewLauncher } from '@/help/whatsNew/WhatsNewLauncher';
import { UsageRecorder } from '@/state/UsageRecorder';
import { leaveAfterAsking } from '@/ui/dialogs/leaveGuard';
import { BottomTabBar } from '@/ui/layout/BottomTabBar';
import { CoachNavigationContext } from '@/ui/navigation/coachNavigation';
import { navTabForScreen, visibleNavItems } from '@/ui/navigation/navItems';
import { type ScreenId, VOICE_SCREEN_ENABLED } from '@/ui/navigation/screens';
import { ToastProvider } from '@/ui/notices/ToastProvider';
import { CoachSidebar } from './CoachSidebar';
import { IncomingListsRefresher } from './IncomingListsRefresher';
import { RestoredEditsToast } from './RestoredEditsToast';
import { SaveStatusPlaque } from './SaveStatusPlaque';
import { SCREENS } from './screenTable';
import { usageNameOf, useVisit, type Visit } from './useVisit';
import './CoachShell.css';

const ITEMS = visibleNavItems(VOICE_SCREEN_ENABLED);
/**
 * A screen without a lazy part yields an empty array, which flatMap drops from the list.
 */
const LAZY_SCREENS = Object.values(SCREENS).flatMap(({ part }) => part ?? []);
const EXERCISE_ANIMATION = lazyPart(() => import('@/animation/ExerciseAnimation'));

/** The frame of everything that a coach sees. It always opens at home. */
export function CoachShell() {
  const { visit, navigation } = useVisit();
  const { place } = visit;
  const screen = SCREENS[place.screen];
  const main = useArrival(visit);
  const tabs = {
    items: ITEMS,
    activeId: navTabForScreen(place.screen),
    // A second tap on the current tab still asks before leaving, except at home, where the
    // navigation runs at once.
    onSelect(tab: ScreenId) {
      const go = () => navigation.onNavigate(tab);
      // Home stays as it is under a tap on its own tab.
      if (tab === 'dashboard' && place.screen === tab) go();
      else leaveAfterAsking(go);
    },
  };
  useUsageEvent(usageKey('screen', usageNameOf(place)));
  useEffect(keepBuildOffline, []);
  useEffect(() => preloadWhenIdle(...LAZY_SCREENS, EXERCISE_ANIMATION), []);

  // The visit number is the key of the drawn screen, so a new visit mounts it afresh even when the
  // place is the same, and the local state of the earlier visit is gone.
  return (
    <ToastProvider>
      <CoachNavigationContext value={navigation}>
        <RestoredEditsToast />
        <IncomingListsRefresher />
        <UsageRecorder />
        <WhatsNewLauncher role="coach" onGo={navigation.onGo} />
        <div className="shell" data-testid="coach-shell" data-screen={place.screen}>
          <SaveStatusPlaque compact inCalendar={place.screen === 'calendar'} />
          <CoachSidebar {...tabs} />
          <main ref={main} className="shell-main" tabIndex={-1} aria-label={screen.title}>
            <Fragment key={visit.number}>{screen.draw(place)}</Fragment>
          </main>
          <BottomTabBar {...tabs} testId="coach-tabbar" testIdPrefix="coach-tab" />
        </div>
      </CoachNavigationContext>
    </ToastProvider>
  );
}

/** Does for a new screen what a browser does for a new page: the eye, the keyboard and the screen reader start there. */
function useArrival({ number, scrollTop }: Visit) {
  const main = useRef<HTMLElement>(null);
  // A layout effect runs before the browser paints, so the new screen is not seen at the old
  // scroll position first.
  useLayoutEffect(() => {
    window.scrollTo({ top: scrollTop, behavior: 'instant' });
    // A field or a dialog of the new screen may have taken the focus already.
    const taken = document.activeElement?.closest('.shell-main, [role="dialog"]');
    // Visit 0 leaves the focus alone. Without preventScroll, focusing could move the page away
    // from the scrollTop set just above; the tabIndex of -1 on main is what lets a script focus
    // it.
    if (number > 0 && !taken) main.current?.focus({ preventScroll: true });
  }, [number, scrollTop]);
  return main;
}
