/*
 * Holds the table of the client's screens, from which the tab bar and the list of parts to preload
 * are derived. The shell looks up an entry by the screen id of the current place and renders its
 * component or lazy part. A new screen needs its id in `ClientScreenId` and an entry here; the
 * `Record` type makes the compiler ask for the entry. The two derived lists then follow by
 * themselves.
 */
import type { ComponentType } from 'react';
import { ClientHomeDashboard } from '@/client-app/home/ClientHomeDashboard';
import { type LazyPart, lazyPart } from '@/core/loading/lazyPart';
import type { IconName } from '@/ui/icons/iconSet';
import type { TabItem } from '@/ui/layout/BottomTabBar';
import type { ClientScreenId, ClientScreenProps, ClientTabId } from './places';

type Screen = ComponentType<ClientScreenProps>;

export interface ClientScreenEntry {
  /**
   * Serves as the tab's label, the accessible name of the main area and the title given to
   * `LazyScreen`.
   */
  readonly title: string;
  /** Makes it a tab. */
  readonly icon?: IconName;
  /** Of a screen that is no tab: the tab that stays marked while it is open. */
  readonly under?: ClientTabId;
  /** Only home belongs to the first load: the others are `lazyPart`s. */
  readonly screen: Screen | LazyPart<Screen>;
}

/** The tabs stand in the order of the tab bar. */
export const CLIENT_SCREENS: Readonly<Record<ClientScreenId, ClientScreenEntry>> = {
  today: { title: 'Главная', icon: 'dashboard', screen: ClientHomeDashboard },
  schedule: {
    title: 'Расписание',
    icon: 'calendar',
    screen: lazyPart(async () => (await import('@/client-app/schedule/ClientSchedulePage')).ClientSchedulePage),
  },
  workouts: {
    title: 'Тренировки',
    icon: 'dumbbell',
    screen: lazyPart(async () => (await import('@/client-app/workouts/ClientWorkoutsTab')).ClientWorkoutsTab),
  },
  progress: {
    title: 'Прогресс',
    icon: 'trend',
    screen: lazyPart(async () => (await import('@/client-app/progress/ClientProgressTab')).ClientProgressTab),
  },
  balance: {
    title: 'Баланс',
    icon: 'swap',
    screen: lazyPart(async () => (await import('@/client-app/balance/ClientBalanceTab')).ClientBalanceTab),
  },
  profile: {
    title: 'Профиль',
    icon: 'profile',
    screen: lazyPart(async () => (await import('@/client-app/profile/ClientProfileTab')).ClientProfileTab),
  },
  plan: {
    title: 'Тренировка',
    under: 'today',
    screen: lazyPart(async () => (await import('@/client-app/workouts/plan/PlanFromHome')).PlanFromHome),
  },
  ward: {
    title: 'Семья',
    under: 'profile',
    screen: lazyPart(async () => (await import('@/client-app/ward/WardScreen')).WardScreen),
  },
  regulation: {
    title: 'Регламент',
    under: 'profile',
    screen: lazyPart(async () => (await import('@/client-app/regulation/ClientRegulationView')).ClientRegulationView),
  },
  settings: {
    title: 'Настройки',
    under: 'profile',
    screen: lazyPart(async () => (await import('@/client-app/settings/ClientSettingsScreen')).ClientSettingsScreen),
  },
  body: {
    title: 'Данные тела',
    under: 'profile',
    screen: lazyPart(async () => (await import('@/client-app/body/ClientBodyDataScreen')).ClientBodyDataScreen),
  },
  export: {
    title: 'Мои данные в Excel',
    under: 'profile',
    screen: lazyPart(async () => (await import('@/client-app/profile/ClientExportScreen')).ClientExportScreen),
  },
  friends: {
    title: 'Пригласить друга',
    under: 'profile',
    screen: lazyPart(async () => (await import('@/client-app/profile/InviteFriendScreen')).InviteFriendScreen),
  },
};

/**
 * `Object.keys` returns plain strings; the filter drops none of them and is there to narrow the
 * type without a cast. Keys like these come in the order they were written, which is what gives
 * the tabs their order.
 */
const SCREEN_IDS = Object.keys(CLIENT_SCREENS).filter((id): id is ClientScreenId => id in CLIENT_SCREENS);

/**
 * An entry without an icon yields an empty array, which `flatMap` removes: of the 13 screens, the
 * 6 with an icon become tabs. An icon added to a sub-screen would put it in the bar.
 */
export const CLIENT_TABS: readonly TabItem<ClientScreenId>[] = SCREEN_IDS.flatMap((id) => {
  const { title, icon } = CLIENT_SCREENS[id];
  return icon ? [{ id, icon, label: title }] : [];
});

/**
 * Uses the same `load` test as the shell does when it renders. `today` is a plain component and
 * falls out, which leaves the 12 others to be preloaded.
 */
export const LAZY_CLIENT_SCREENS = Object.values(CLIENT_SCREENS).flatMap(({ screen }) =>
  'load' in screen ? [screen] : [],
);
