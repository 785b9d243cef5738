import { isOneOf } from '@/core/narrow';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { readText, storeText } from '@/core/storage/storedValues';

export const THEME_IDS = ['midnight', 'liquid-glass', 'soft-mint'] as const;
export type ThemeId = (typeof THEME_IDS)[number];

/** The start page reads this key too, before the first paint. */
export const THEME_STORAGE_KEY = 'kestrova:theme:v2';

/** The colour of the browser's own bars. */
const THEME_TINTS: Readonly<Record<ThemeId, string>> = {
  midnight: '#0a0f1d',
  'liquid-glass': '#e8eef7',
  'soft-mint': '#eceae4',
};

export function isDarkTheme(theme: ThemeId): boolean {
  return theme === 'midnight';
}

export function readTheme(storage = createBrowserStorage()): ThemeId {
  const stored = readText(storage, THEME_STORAGE_KEY);
  return isOneOf(THEME_IDS, stored) ? stored : 'midnight';
}

export function storeTheme(theme: ThemeId, storage = createBrowserStorage()): void {
  storeText(storage, THEME_STORAGE_KEY, theme);
}

/** Dresses the whole page, or only the given element, as a preview does. */
export function applyTheme(theme: ThemeId, element?: Element): void {
  (element ?? document.documentElement).setAttribute('data-theme', theme);
  if (!element) document.querySelector('meta[name="theme-color"]')?.setAttribute('content', THEME_TINTS[theme]);
}
