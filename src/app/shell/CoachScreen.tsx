import type { LazyPart } from '@/core/loading/lazyPart';
import type { BuiltScreenId } from '@/ui/navigation/screens';
import type { CoachNavigation, Place } from './useCoachNavigation';

export const LAZY_SCREENS: readonly LazyPart<unknown>[] = [];

export const SCREEN_TITLES: Readonly<Record<BuiltScreenId, string>> = {
  dashboard: 'Сегодня',
  clients: 'Клиенты',
  notes: 'Заметки',
  settings: 'Настройки',
};

interface CoachScreenProps {
  readonly place: Place;
  readonly navigation: CoachNavigation;
}

// To wire a screen: const clients = lazyPart(() => import('@/clients/ClientsScreen')); add it to LAZY_SCREENS; and
// <LazyScreen part={clients} title={title}>{({ ClientsScreen }) => <ClientsScreen … />}</LazyScreen>
export function CoachScreen({ place }: CoachScreenProps) {
  switch (place.screen) {
    case 'dashboard':
      return null;
    case 'clients':
      return null;
    case 'notes':
      return null;
    case 'settings':
      return null;
  }
}
