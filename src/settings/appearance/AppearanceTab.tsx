/*
 * Keeps the chosen theme for the appearance page: a pick in the list is applied to the page,
 * stored, and then passed down again, so that the customizer learns whether the new theme is dark.
 */
import { useState } from 'react';
import { applyTheme, isDarkTheme, readTheme, storeTheme, type ThemeId } from '@/ui/theme/themes';
import { AppearanceCustomizer } from './AppearanceCustomizer';
import { HolidayToggleRow } from './HolidayToggleRow';
import { ThemeList } from './ThemeList';

export function AppearanceTab() {
  // The initializer reads the stored theme on mount, not on each render.
  const [theme, setTheme] = useState(() => readTheme());

  function select(next: ThemeId) {
    applyTheme(next);
    storeTheme(next);
    setTheme(next);
  }

  return (
    <div className="page-columns">
      <div className="stack">
        <ThemeList current={theme} onSelect={select} />
        <HolidayToggleRow />
      </div>
      <AppearanceCustomizer themeIsDark={isDarkTheme(theme)} withRing />
    </div>
  );
}
