/** The places of the coach's application, and which of them exist. Nothing may lead to one that doesn't. */
import { isOneOf } from '@/core/narrow';

export type ScreenId =
  | 'dashboard'
  | 'calendar'
  | 'clients'
  | 'exercises'
  | 'programs'
  | 'gymEquipment'
  | 'notes'
  | 'finance'
  | 'voice'
  | 'settings'
  | 'profile'
  | 'coachWorkouts'
  | 'partner';

export type SettingsTab =
  'main' | 'services' | 'availability' | 'rewards' | 'notifications' | 'appearance' | 'regulation';

/** A screen added here appears in the navigation, and the compiler asks the shell how to draw it. */
const BUILT_SCREENS = ['dashboard', 'clients', 'notes', 'settings'] as const satisfies readonly ScreenId[];

export type BuiltScreenId = (typeof BUILT_SCREENS)[number];

export const VOICE_SCREEN_ENABLED = false;

export function isScreenBuilt(screen: string): screen is BuiltScreenId {
  return isOneOf(BUILT_SCREENS, screen);
}
