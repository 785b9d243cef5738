import { useMemo, useState } from 'react';
import { useBackGesture } from '@/ui/dialogs/useBackGesture';
import { type BuiltScreenId, isScreenBuilt, type ScreenId, type SettingsTab } from '@/ui/navigation/screens';

/** A screen, with what it is opened on. Nothing of one place outlives the move to the next. */
export type Place =
  | { readonly screen: Exclude<BuiltScreenId, 'clients' | 'settings'> }
  | { readonly screen: 'clients'; readonly clientId?: string; readonly action?: 'add-client' }
  | { readonly screen: 'settings'; readonly tab?: SettingsTab };

export interface Visit {
  readonly place: Place;
  /** Screens read what they are opened on once, so each visit makes its screen anew. 0 is the start. */
  readonly number: number;
  readonly scrollTop: number;
  /** How far home was scrolled when it was left. */
  readonly homeScrollTop: number;
}

export interface CoachNavigation {
  readonly onNavigate: (screen: ScreenId) => void;
  readonly onOpenSettings: (tab: SettingsTab) => void;
  readonly onAddClient: () => void;
  readonly onNavigateToClient: (clientId: string) => void;
}

const START: Visit = { place: { screen: 'dashboard' }, number: 0, scrollTop: 0, homeScrollTop: 0 };

export function useCoachNavigation(): { readonly visit: Visit; readonly navigation: CoachNavigation } {
  const [visit, setVisit] = useState(START);

  useBackGesture(!isHome(visit.place), () =>
    setVisit((from) => ({ ...START, number: from.number + 1, scrollTop: from.homeScrollTop })),
  );

  const navigation = useMemo((): CoachNavigation => {
    function go(place: Place): void {
      const { scrollY } = window;
      setVisit((from) => {
        // Home may hold a running workout, which a stray tap on its tab must not close.
        if (isHome(place) && isHome(from.place)) return from;
        const homeScrollTop = isHome(from.place) ? scrollY : from.homeScrollTop;
        return { place, number: from.number + 1, scrollTop: 0, homeScrollTop };
      });
    }
    return {
      onNavigate(screen) {
        if (isScreenBuilt(screen)) go({ screen });
      },
      onOpenSettings: (tab) => go({ screen: 'settings', tab }),
      onAddClient: () => go({ screen: 'clients', action: 'add-client' }),
      onNavigateToClient: (clientId) => go({ screen: 'clients', clientId }),
    };
  }, []);

  return { visit, navigation };
}

/** The name under which a visit is counted. */
export function usageNameOf(place: Place): string {
  return place.screen === 'settings' && place.tab && place.tab !== 'main' ? `settings.${place.tab}` : place.screen;
}

function isHome({ screen }: Place): boolean {
  return screen === 'dashboard';
}
