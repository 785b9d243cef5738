import { createContext, useContext } from 'react';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import type { ScreenId, SettingsTab } from './screens';

export interface CoachNavigation {
  readonly onNavigate: (screen: ScreenId) => void;
  readonly onOpenSettings: (tab: SettingsTab) => void;
  /** A screen's id, or "settings:" and a tab. */
  readonly onGo: (target: string) => void;
  readonly onAddClient: () => void;
  readonly onNavigateToClient: (clientId: string) => void;
  /** With a time: to the session that begins then. */
  readonly onNavigateToCalendar: (date?: LocalDate, time?: TimeOfDay) => void;
  /** Shows home, which starts that session's workout and then calls `onAutoStartHandled`. */
  readonly onStartWorkoutSession: (sessionId: string) => void;
  readonly onAutoStartHandled: () => void;
  /** From a sub-screen of the profile, or from the notes. */
  readonly onBack: () => void;
}

export const CoachNavigationContext = createContext<CoachNavigation | null>(null);

/** The ways to the coach's other screens, from any depth. The same object as long as the shell is open. */
export function useCoachNavigation(): CoachNavigation {
  const navigation = useContext(CoachNavigationContext);
  if (!navigation) throw new Error('useCoachNavigation must be used inside CoachShell');
  return navigation;
}
