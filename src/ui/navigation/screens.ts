/*
 * Lists the ids of screens and settings tabs as constant arrays, derives the union types from
 * them, and turns a build setting into the voice switch.
 */
import { readBuildSetting } from '@/core/config/buildSettings';

/** The places of the coach's application. */
export const SCREEN_IDS = [
  'dashboard',
  'calendar',
  'clients',
  'exercises',
  'programs',
  'gymEquipment',
  'notes',
  'finance',
  'voice',
  'settings',
  'profile',
  'coachWorkouts',
  'partner',
] as const;

export type ScreenId = (typeof SCREEN_IDS)[number];

export const SETTINGS_TABS = [
  'main',
  'services',
  'availability',
  'rewards',
  'notifications',
  'appearance',
  'regulation',
] as const;

export type SettingsTab = (typeof SETTINGS_TABS)[number];

/**
 * Compared with the exact text, so "TRUE" or "1" would not count as on.
 */
export const VOICE_SCREEN_ENABLED = readBuildSetting('VITE_VOICE_SCREEN') === 'true';
