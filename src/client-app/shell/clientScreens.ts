import type { ComponentType } from 'react';
import { MyCoachScreen } from '@/client-app/home/MyCoachScreen';
import type { LazyPart } from '@/core/loading/lazyPart';
import type { IconName } from '@/ui/icons/iconSet';
import type { TabItem } from '@/ui/layout/BottomTabBar';
import type { ClientScreenId, ClientScreenProps } from './places';

type Screen = ComponentType<ClientScreenProps>;

export interface ClientScreenEntry {
  readonly id: ClientScreenId;
  readonly title: string;
  /** Makes it a tab. A screen without one is opened from the profile and leads back there. */
  readonly icon?: IconName;
  /** Only home belongs to the first load: the others are `lazyPart`s. */
  readonly screen: Screen | LazyPart<Screen>;
}

/** The tabs stand in the order of the tab bar. */
export const CLIENT_SCREENS: readonly ClientScreenEntry[] = [
  { id: 'today', title: 'Главная', icon: 'dashboard', screen: MyCoachScreen },
];

export const CLIENT_TABS: readonly TabItem<ClientScreenId>[] = CLIENT_SCREENS.flatMap(({ id, title, icon }) =>
  icon ? [{ id, icon, label: title }] : [],
);

export const LAZY_CLIENT_SCREENS = CLIENT_SCREENS.flatMap(({ screen }) => ('load' in screen ? [screen] : []));

export function findClientScreen(id: ClientScreenId): ClientScreenEntry | undefined {
  return CLIENT_SCREENS.find((entry) => entry.id === id);
}
