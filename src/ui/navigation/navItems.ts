import type { TabItem } from '@/ui/layout/BottomTabBar';
import type { ScreenId } from './screens';

export type NavItem = TabItem<ScreenId>;

export const NAV_ITEMS: readonly NavItem[] = [
  { id: 'dashboard', label: 'Сегодня', icon: 'dashboard' },
  { id: 'calendar', label: 'Календарь', icon: 'calendar' },
  { id: 'clients', label: 'Клиенты', icon: 'clients' },
  { id: 'voice', label: 'Голос', icon: 'voice' },
  { id: 'finance', label: 'Финансы', icon: 'wallet' },
  { id: 'profile', label: 'Профиль', icon: 'profile' },
];

/** The settings are reached through the profile. Without one they take its place. */
const SETTINGS_ITEM: NavItem = { id: 'settings', label: 'Настройки', icon: 'settings' };

const PROFILE_SCREENS: readonly ScreenId[] = [
  'coachWorkouts',
  'settings',
  'exercises',
  'programs',
  'gymEquipment',
  'partner',
];

type IsBuilt = (screen: ScreenId) => boolean;

export function visibleNavItems(voiceEnabled: boolean, isBuilt: IsBuilt): readonly NavItem[] {
  const items = NAV_ITEMS.filter(({ id }) => isBuilt(id) && (id !== 'voice' || voiceEnabled));
  return isBuilt('profile') ? items : [...items, SETTINGS_ITEM];
}

/** The item that is lit on a screen. The notes have none: they give an id that no item has. */
export function navTabForScreen(screen: ScreenId, isBuilt: IsBuilt): ScreenId {
  if (!PROFILE_SCREENS.includes(screen)) return screen;
  return isBuilt('profile') ? 'profile' : SETTINGS_ITEM.id;
}
