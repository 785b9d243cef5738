import { useMemo, useState } from 'react';
import { isOneOf } from '@/core/narrow';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { useBackGesture } from '@/ui/dialogs/useBackGesture';
import type { CoachNavigation } from '@/ui/navigation/coachNavigation';
import { SCREEN_IDS, type ScreenId, SETTINGS_TABS, type SettingsTab } from '@/ui/navigation/screens';

/** A screen, with what it is opened on. Nothing of one place outlives the move to the next. */
export interface Place {
  readonly screen: ScreenId;
  readonly clientId?: string;
  readonly action?: 'add-client';
  readonly tab?: SettingsTab;
  readonly date?: LocalDate | undefined;
  readonly time?: TimeOfDay | undefined;
  readonly autoStartSessionId?: string;
}

export interface Visit {
  readonly place: Place;
  /** Screens read what they are opened on once, so each visit makes its screen anew. 0 is the start. */
  readonly number: number;
  readonly scrollTop: number;
  /** How far home was scrolled when it was left. */
  readonly homeScrollTop: number;
  /** The notes, which are opened from home and from the profile, lead back to where they were opened. */
  readonly backToHome?: boolean;
}

const START: Visit = { place: { screen: 'dashboard' }, number: 0, scrollTop: 0, homeScrollTop: 0 };

export function useVisit(): { readonly visit: Visit; readonly navigation: CoachNavigation } {
  const [visit, setVisit] = useState(START);

  useBackGesture(!isHome(visit.place), () => setVisit(homeAgain));

  const navigation = useMemo((): CoachNavigation => {
    function go(place: Place): void {
      const { scrollY } = window;
      setVisit((from) => {
        // Home may hold a running workout, which a stray tap on its tab must not close.
        if (isHome(place) && isHome(from.place)) return { ...from, place };
        const homeScrollTop = isHome(from.place) ? scrollY : from.homeScrollTop;
        const backToHome = isHome(from.place) && place.screen === 'notes';
        return { place, number: from.number + 1, scrollTop: 0, homeScrollTop, backToHome };
      });
    }
    return {
      onNavigate: (screen) => go({ screen }),
      onOpenSettings: (tab) => go({ screen: 'settings', tab }),
      onGo(target) {
        const [screen, tab] = target.split(':');
        if (isOneOf(SCREEN_IDS, screen)) go(isOneOf(SETTINGS_TABS, tab) ? { screen, tab } : { screen });
      },
      onAddClient: () => go({ screen: 'clients', action: 'add-client' }),
      onNavigateToClient: (clientId) => go({ screen: 'clients', clientId }),
      onNavigateToCalendar: (date, time) => go({ screen: 'calendar', date, time }),
      onStartWorkoutSession: (autoStartSessionId) => go({ screen: 'dashboard', autoStartSessionId }),
      onAutoStartHandled: () => setVisit((now) => (isHome(now.place) ? { ...now, place: START.place } : now)),
      onBack: () =>
        setVisit((from) =>
          from.backToHome
            ? homeAgain(from)
            : { ...from, place: { screen: 'profile' }, number: from.number + 1, scrollTop: 0 },
        ),
    };
  }, []);

  return { visit, navigation };
}

function homeAgain({ number, homeScrollTop }: Visit): Visit {
  return { ...START, number: number + 1, scrollTop: homeScrollTop };
}

/** The name under which a visit is counted. */
export function usageNameOf({ screen, tab = 'main' }: Place): string {
  return tab === 'main' ? screen : `${screen}.${tab}`;
}

function isHome({ screen }: Place): boolean {
  return screen === 'dashboard';
}
