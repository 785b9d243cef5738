import type { TabItem } from '@/ui/layout/BottomTabBar';
import type { ScreenId } from './screens';

export type NavItem = TabItem<ScreenId>;

const NAV_ITEMS: readonly NavItem[] = [
  { id: 'dashboard', label: 'Сегодня', icon: 'dashboard' },
  { id: 'calendar', label: 'Календарь', icon: 'calendar' },
  { id: 'clients', label: 'Клиенты', icon: 'clients' },
  { id: 'voice', label: 'Голос', icon: 'voice' },
  { id: 'finance', label: 'Финансы', icon: 'wallet' },
  { id: 'profile', label: 'Профиль', icon: 'profile' },
];

const PROFILE_SCREENS: readonly ScreenId[] = [
  'coachWorkouts',
  'settings',
  'exercises',
  'programs',
  'gymEquipment',
  'partner',
];

export function visibleNavItems(voiceEnabled: boolean): readonly NavItem[] {
  return NAV_ITEMS.filter(({ id }) => id !== 'voice' || voiceEnabled);
}

/** The item that is lit on a screen. The notes have none: they give an id that no item has. */
export function navTabForScreen(screen: ScreenId): ScreenId {
  return PROFILE_SCREENS.includes(screen) ? 'profile' : screen;
}
