import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { readAppearance } from './appearanceOverrides';
import { applyAppearance } from './applyAppearance';
import { applyHoliday, isHolidayOn } from './holiday';
import { applyTheme, isDarkTheme, readTheme } from './themes';

/** Puts on this device's theme, own colours and holiday decorations, before the first screen is drawn. */
export function applyStoredLook(storage = createBrowserStorage()): void {
  const theme = readTheme(storage);
  applyTheme(theme);
  applyAppearance(readAppearance(storage), isDarkTheme(theme));
  applyHoliday(isHolidayOn(storage));
}
