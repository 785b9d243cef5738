import type { ComponentType } from 'react';
import { ClientHomeDashboard } from '@/client-app/home/ClientHomeDashboard';
import { type LazyPart, lazyPart } from '@/core/loading/lazyPart';
import type { IconName } from '@/ui/icons/iconSet';
import type { TabItem } from '@/ui/layout/BottomTabBar';
import type { ClientScreenId, ClientScreenProps, ClientTabId } from './places';

type Screen = ComponentType<ClientScreenProps>;

export interface ClientScreenEntry {
  readonly id: ClientScreenId;
  readonly title: string;
  /** Makes it a tab. */
  readonly icon?: IconName;
  /** Of a screen that is no tab: the tab that stays marked while it is open. */
  readonly under?: ClientTabId;
  /** Only home belongs to the first load: the others are `lazyPart`s. */
  readonly screen: Screen | LazyPart<Screen>;
}

/** The tabs stand in the order of the tab bar. */
const CLIENT_SCREENS: readonly ClientScreenEntry[] = [
  { id: 'today', title: 'Главная', icon: 'dashboard', screen: ClientHomeDashboard },
  {
    id: 'schedule',
    title: 'Расписание',
    icon: 'calendar',
    screen: lazyPart(async () => (await import('@/client-app/schedule/ClientSchedulePage')).ClientSchedulePage),
  },
  {
    id: 'workouts',
    title: 'Тренировки',
    icon: 'dumbbell',
    screen: lazyPart(async () => (await import('@/client-app/workouts/ClientWorkoutsTab')).ClientWorkoutsTab),
  },
  {
    id: 'progress',
    title: 'Прогресс',
    icon: 'trend',
    screen: lazyPart(async () => (await import('@/client-app/progress/ClientProgressTab')).ClientProgressTab),
  },
  {
    id: 'balance',
    title: 'Баланс',
    icon: 'swap',
    screen: lazyPart(async () => (await import('@/client-app/balance/ClientBalanceTab')).ClientBalanceTab),
  },
  {
    id: 'profile',
    title: 'Профиль',
    icon: 'profile',
    screen: lazyPart(async () => (await import('@/client-app/profile/ClientProfileTab')).ClientProfileTab),
  },
  {
    id: 'plan',
    title: 'Тренировка',
    under: 'today',
    screen: lazyPart(async () => (await import('@/client-app/workouts/plan/PlanFromHome')).PlanFromHome),
  },
  {
    id: 'ward',
    title: 'Семья',
    under: 'profile',
    screen: lazyPart(async () => (await import('@/client-app/ward/WardScreen')).WardScreen),
  },
  {
    id: 'regulation',
    title: 'Регламент',
    under: 'profile',
    screen: lazyPart(async () => (await import('@/client-app/regulation/ClientRegulationView')).ClientRegulationView),
  },
  {
    id: 'settings',
    title: 'Настройки',
    under: 'profile',
    screen: lazyPart(async () => (await import('@/client-app/settings/ClientSettingsScreen')).ClientSettingsScreen),
  },
  {
    id: 'body',
    title: 'Данные тела',
    under: 'profile',
    screen: lazyPart(async () => (await import('@/client-app/body/ClientBodyDataScreen')).ClientBodyDataScreen),
  },
  {
    id: 'export',
    title: 'Мои данные в Excel',
    under: 'profile',
    screen: lazyPart(async () => (await import('@/client-app/profile/ClientExportScreen')).ClientExportScreen),
  },
  {
    id: 'friends',
    title: 'Пригласить друга',
    under: 'profile',
    screen: lazyPart(async () => (await import('@/client-app/profile/InviteFriendScreen')).InviteFriendScreen),
  },
];

export const CLIENT_TABS: readonly TabItem<ClientScreenId>[] = CLIENT_SCREENS.flatMap(({ id, title, icon }) =>
  icon ? [{ id, icon, label: title }] : [],
);

export const LAZY_CLIENT_SCREENS = CLIENT_SCREENS.flatMap(({ screen }) => ('load' in screen ? [screen] : []));

export function findClientScreen(id: ClientScreenId): ClientScreenEntry | undefined {
  return CLIENT_SCREENS.find((entry) => entry.id === id);
}
