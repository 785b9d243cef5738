/*
 * Turns the current `place` into the screen on display and surrounds it with the tab bar, the back
 * gesture, the notice of missing data and the news popups. The place is held by the caller: every
 * move goes through `navigation.go`, which reports a new place to `onPlace`, and the shell follows
 * when that comes back as a prop. Its own state is a counter of taps on the open tab, which it
 * passes down by context so that screens can close their sub-pages. Screens and popups that load
 * lazily are fetched from here as well.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { lazyPart, preloadWhenIdle } from '@/core/loading/lazyPart';
import { useLoaded } from '@/core/loading/useLoaded';
import { TelegramAutoPrompt } from '@/help/telegram/TelegramAutoPrompt';
import { WhatsNewLauncher } from '@/help/whatsNew/WhatsNewLauncher';
import { offeredFriendRule } from '@/model/client-app/rewardsView';
import { leaveAfterAsking } from '@/ui/dialogs/leaveGuard';
import { useBackGesture } from '@/ui/dialogs/useBackGesture';
import { BottomTabBar } from '@/ui/layout/BottomTabBar';
import { LazyScreen } from '@/ui/layout/LazyScreen';
import { CLIENT_SCREENS, CLIENT_TABS, type ClientScreenEntry, LAZY_CLIENT_SCREENS } from './clientScreens';
import { MissingDataNotice } from './MissingDataNotice';
import type { ClientNavigation, ClientPlace, ClientScreenId, ClientScreenProps } from './places';
import { TabReturnsContext } from './useSubScreens';
import './ClientShell.css';

const achievementPopup = lazyPart(() => import('@/client-app/progress/NewAchievementPopup'));
const streetPopup = lazyPart(() => import('@/body/street/StreetBuildPopup'));

/**
 * `navigation` is left out because the shell builds it from the callbacks below.
 */
interface ClientShellProps extends Omit<ClientScreenProps, 'place' | 'navigation'> {
  readonly place: ClientPlace;
  readonly onPlace: (place: ClientPlace) => void;
  readonly onRefresh: () => Promise<unknown>;
  readonly onSwitchCoach: ClientNavigation['switchCoach'];
  readonly onFeedback: () => void;
  readonly onSignOut: () => void;
}

/** The frame of a linked client's screens: the one that is open, and the tab bar. */
export function ClientShell(props: ClientShellProps) {
  // What remains in `bundle` is the data, its updater and `liveTick`, which go to the screen
  // unchanged.
  const { place, onPlace, onRefresh, onSwitchCoach, onFeedback, onSignOut, ...bundle } = props;
  const entry = CLIENT_SCREENS[place.screen];
  const main = useArrival(place.screen);
  const [tabReturns, setTabReturns] = useState(0);
  // Memoised so that screens get the same object at each render while the four callbacks stay the
  // same.
  const navigation = useMemo(
    (): ClientNavigation => ({
      // Builds the place afresh instead of merging it into the old one: `go('ward', { ward })`
      // gives a place with that ward, and a later `go('profile')` gives one without it.
      go: (screen, openedOn) => onPlace({ screen, ...openedOn }),
      switchCoach: onSwitchCoach,
      openFeedback: onFeedback,
      signOut: onSignOut,
    }),
    [onPlace, onSwitchCoach, onFeedback, onSignOut],
  );

  // Off home, the gesture leads straight to `today`, not to the tab that a sub-screen stands
  // under.
  useBackGesture(place.screen !== 'today', () => navigation.go('today'));
  useEffect(() => preloadWhenIdle(...LAZY_CLIENT_SCREENS), []);

  // The `key` makes React mount a new screen at every change of `place.screen`, which drops the
  // old one's state. A tap on the open tab leaves the key as it is, so `tabReturns` has to carry
  // that news instead.
  return (
    <div className="client-shell" data-testid="client-home" data-screen={place.screen}>
      <main ref={main} className="client-shell__main" tabIndex={-1} aria-label={entry.title}>
        {bundle.data.missing.length > 0 && <MissingDataNotice onRefresh={onRefresh} />}
        <TabReturnsContext value={tabReturns}>
          <Screen key={place.screen} entry={entry} {...bundle} place={place} navigation={navigation} />
        </TabReturnsContext>
      </main>
      <BottomTabBar
        items={CLIENT_TABS}
        activeId={entry.under ?? place.screen}
        variant="client"
        testIdPrefix="client-tab"
        onSelect={(tab) => {
          // Only a move to another screen passes the leave guard. On `settings` the marked tab is
          // `profile`, but the screen differs, so that tap asks too. A tap on the tab's own screen
          // raises the counter and goes there again, which also clears what the place was opened
          // on.
          const go = () => navigation.go(tab);
          if (tab !== place.screen) return leaveAfterAsking(go);
          setTabReturns(tabReturns + 1);
          go();
        }}
      />
      <WhatsNewLauncher
        role="client"
        location={place.screen}
        canGo={(target) => target !== 'friends' || Boolean(offeredFriendRule(bundle.data.rewards))}
        onGo={navigation.go}
      >
        <News data={bundle.data} />
        <TelegramAutoPrompt />
      </WhatsNewLauncher>
    </div>
  );
}

/** What he has earned since his last visit. Nobody waits for it: when its code does not come, it is told next time. */
function News({ data }: Pick<ClientScreenProps, 'data'>) {
  // Each popup is loaded on its own, so one that fails to come doesn't hold back the other.
  const achievement = useLoaded(achievementPopup.preload).value;
  const street = useLoaded(streetPopup.preload).value;
  return (
    <>
      {achievement && <achievement.NewAchievementPopup data={data} />}
      {street && <street.StreetBuildPopup data={data} />}
    </>
  );
}

function Screen({ entry, ...props }: ClientScreenProps & { readonly entry: ClientScreenEntry }) {
  const { title, screen: Shown } = entry;
  // Lazy parts are told from plain components by their `load` property. A plain one is rendered at
  // once, without `LazyScreen`.
  if (!('load' in Shown)) return <Shown {...props} />;
  return (
    <LazyScreen part={Shown} title={title}>
      {(Loaded) => <Loaded {...props} />}
    </LazyScreen>
  );
}

/** A new screen is read from its top, by the eye and by a screen reader. */
function useArrival(screen: ClientScreenId) {
  const main = useRef<HTMLElement>(null);
  const [first] = useState(screen);
  const moved = useRef(false);
  useLayoutEffect(() => {
    // Stays true once set. Starting on `today`, the first run takes no focus; the move to
    // `profile` does, and so does the return to `today`, although it equals `first` again.
    moved.current ||= screen !== first;
    window.scrollTo({ top: 0, behavior: 'instant' });
    // An open dialog keeps its focus; taking it away would put the keyboard and the screen reader
    // behind the dialog.
    if (moved.current && !document.activeElement?.closest('[role="dialog"]')) {
      // `main` can take focus only because of its `tabIndex` of -1. `preventScroll` keeps the
      // position that was just set.
      main.current?.focus({ preventScroll: true });
    }
  }, [screen, first]);
  return main;
}
