/*
 * Maps each screen id to a record with its title and a function that draws it for a given place.
 * The records made by lazyScreen also carry the part that stands for their separately imported
 * script. Drawing picks from the place just the fields its screen opens on and passes them as
 * initial props. The table is built once, when the module loads, so the calendar and voice choices
 * hold until the page is loaded again.
 */
import type { ReactNode } from 'react';
import { type LazyPart, lazyPart } from '@/core/loading/lazyPart';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { isSwitchOn } from '@/core/storage/storedValues';
import { CoachDashboard } from '@/dashboard/CoachDashboard';
import { LazyScreen } from '@/ui/layout/LazyScreen';
import { type ScreenId, VOICE_SCREEN_ENABLED } from '@/ui/navigation/screens';
import type { Place } from './useVisit';

/** Off, it brings the calendar as lists in place of the grid. */
const CALENDAR_GRID_SWITCH = 'kestrova:feature:calendar-v2';

interface Screen {
  readonly title: string;
  /** Absent for what belongs to the first screen's script. */
  readonly part?: LazyPart<unknown>;
  /**
   * Gets the whole place, whatever screen it was made for. Fields that this screen does not use
   * are simply left unread, as the list calendar does with the time.
   */
  readonly draw: (place: Place) => ReactNode;
}

/**
 * Shared by two entries: with the voice screen disabled, its id leads to this same record, title
 * included, so the table has a record for that id too.
 */
const HOME: Screen = {
  title: 'Сегодня',
  draw: ({ autoStartSessionId }) => <CoachDashboard autoStartSessionId={autoStartSessionId} />,
};

/** Every screen of the coach. A screen reaches the others through `useCoachNavigation`. */
export const SCREENS: Readonly<Record<ScreenId, Screen>> = {
  dashboard: HOME,

  // No screen writes the switch, so it is read once.
  calendar: isSwitchOn(createBrowserStorage(), CALENDAR_GRID_SWITCH)
    ? lazyScreen(
        'Календарь',
        () => import('@/schedule/calendar/CalendarPageV2'),
        ({ CalendarPageV2 }, { date, time }) => <CalendarPageV2 initialDate={date} initialTime={time} />,
        'Загрузка календаря…',
      )
    : lazyScreen(
        'Календарь',
        () => import('@/schedule/list/CalendarPage'),
        ({ CalendarPage }, { date }) => <CalendarPage initialDate={date} />,
        'Загрузка календаря…',
      ),

  clients: lazyScreen(
    'Клиенты',
    () => import('@/clients/ClientsScreen'),
    ({ ClientsScreen }, { clientId, action }) => <ClientsScreen initialClientId={clientId} initialAction={action} />,
  ),

  voice: VOICE_SCREEN_ENABLED
    ? lazyScreen(
        'Голос',
        () => import('@/workouts/voice/VoicePage'),
        ({ VoicePage }) => <VoicePage />,
      )
    : HOME,

  exercises: lazyScreen(
    'Упражнения',
    () => import('@/exercises/library/ExerciseLibraryPage'),
    ({ ExerciseLibraryPage }) => <ExerciseLibraryPage />,
  ),

  programs: lazyScreen(
    'Программы',
    () => import('@/programs/ProgramsPage'),
    ({ ProgramsPage }) => <ProgramsPage />,
  ),

  gymEquipment: lazyScreen(
    'Оборудование зала',
    () => import('@/exercises/library/GymEquipmentPage'),
    ({ GymEquipmentPage }) => <GymEquipmentPage />,
  ),

  finance: lazyScreen(
    'Финансы',
    () => import('@/money/finance/FinanceScreen'),
    ({ FinanceScreen }) => <FinanceScreen />,
  ),

  notes: lazyScreen(
    'Заметки и задачи',
    () => import('@/clients/notes/NotesScreen'),
    ({ NotesScreen }) => <NotesScreen />,
  ),

  profile: lazyScreen(
    'Профиль',
    () => import('@/settings/profile/CoachProfilePage'),
    ({ CoachProfilePage }) => <CoachProfilePage />,
  ),

  coachWorkouts: lazyScreen(
    'Мои тренировки',
    () => import('@/schedule/coachWorkouts/CoachWorkoutsPage'),
    ({ CoachWorkoutsPage }) => <CoachWorkoutsPage />,
  ),

  partner: lazyScreen(
    'Партнёр по работе',
    () => import('@/schedule/partner/PartnerPanel'),
    ({ PartnerPanel }) => <PartnerPanel />,
  ),

  settings: lazyScreen(
    'Настройки',
    () => import('@/settings/SettingsPage'),
    ({ SettingsPage }, { tab }) => <SettingsPage initialTab={tab} />,
  ),
};

/**
 * Has to stay a function declaration: the table above calls it while the module is still being
 * evaluated, and a const arrow function down here would not be initialised yet.
 */
function lazyScreen<Module>(
  title: string,
  importScreen: () => Promise<Module>,
  draw: (module: Module, place: Place) => ReactNode,
  loadingText?: string,
): Screen {
  // Made once for each table entry, outside draw, so repeated drawings share one part, the same
  // one that the record exposes.
  const part = lazyPart(importScreen);
  return {
    title,
    part,
    draw: (place) => (
      <LazyScreen part={part} title={title} loadingText={loadingText}>
        {(module) => draw(module, place)}
      </LazyScreen>
    ),
  };
}
