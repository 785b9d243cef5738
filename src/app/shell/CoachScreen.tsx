/*
 * Turns a place in the coach's app into the screen drawn for it. The dashboard is imported
 * directly, while clients, notes and settings each come through a lazy part that is handed to
 * LazyScreen with the screen's title. Those same parts are exported as a list, so code that
 * preloads from the list works on the very objects that the switch draws from.
 */
import { type LazyPart, lazyPart } from '@/core/loading/lazyPart';
import { CoachDashboard } from '@/dashboard/CoachDashboard';
import { LazyScreen } from '@/ui/layout/LazyScreen';
import type { BuiltScreenId } from '@/ui/navigation/screens';
import type { CoachNavigation, Place } from './useCoachNavigation';

const notes = lazyPart(() => import('@/clients/notes/NotesScreen'));

const clients = lazyPart(() => import('@/clients/ClientsScreen'));
const settings = lazyPart(() => import('@/settings/SettingsPage'));

export const LAZY_SCREENS: readonly LazyPart<unknown>[] = [clients, notes, settings];

/**
 * The Record type demands a title for each BuiltScreenId, so an id added there does not compile
 * until it is named here.
 */
export const SCREEN_TITLES: Readonly<Record<BuiltScreenId, string>> = {
  dashboard: 'Сегодня',
  clients: 'Клиенты',
  notes: 'Заметки и задачи',
  settings: 'Настройки',
};

interface CoachScreenProps {
  readonly place: Place;
  readonly navigation: CoachNavigation;
}

/**
 * Passes on just what a screen takes from the place: clientId and action for clients, tab for
 * settings.
 */
export function CoachScreen({ place, navigation }: CoachScreenProps) {
  switch (place.screen) {
    case 'dashboard':
      return (
        <CoachDashboard
          onNavigate={navigation.onNavigate}
          onNavigateToClient={navigation.onNavigateToClient}
          onAddClient={navigation.onAddClient}
          onOpenSettings={navigation.onOpenSettings}
        />
      );
    case 'clients':
      return (
        <LazyScreen part={clients} title={SCREEN_TITLES.clients}>
          {({ ClientsScreen }) => <ClientsScreen initialClientId={place.clientId} initialAction={place.action} />}
        </LazyScreen>
      );
    case 'notes':
      return (
        <LazyScreen part={notes} title={SCREEN_TITLES.notes}>
          {({ NotesScreen }) => <NotesScreen />}
        </LazyScreen>
      );
    case 'settings':
      return (
        <LazyScreen part={settings} title={SCREEN_TITLES.settings}>
          {({ SettingsPage }) => (
            <SettingsPage initialTab={place.tab} onOpenNotes={() => navigation.onNavigate('notes')} />
          )}
        </LazyScreen>
      );
  }
}
