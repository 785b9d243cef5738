/*
 * Shows one group of samples at a time under a choice of themes and extra looks. The tab picks the
 * component to render, while the theme and the extra feed a single effect that applies them to the
 * page. Changing the tab unmounts the previous samples, so their state starts over, but the chosen
 * look stays.
 */
import { useLayoutEffect, useState } from 'react';
import { Chip } from '@/ui/controls/Chip';
import { BottomTabBar } from '@/ui/layout/BottomTabBar';
import { Page } from '@/ui/layout/Page';
import type { AppearanceOverrides } from '@/ui/theme/appearanceOverrides';
import { applyAppearance } from '@/ui/theme/applyAppearance';
import { applyHoliday } from '@/ui/theme/holiday';
import { applyTheme, isDarkTheme, readTheme, THEME_IDS } from '@/ui/theme/themes';
import { ChartSamples } from './ChartSamples';
import { ControlSamples } from './ControlSamples';
import { FormSamples } from './FormSamples';
import { HomeSample } from './HomeSample';
import { IconSamples } from './IconSamples';
import { OverlaySamples } from './OverlaySamples';
import './KitPage.css';

const TABS = [
  { id: 'home', icon: 'dashboard', label: 'Главная', Samples: HomeSample },
  { id: 'controls', icon: 'settings', label: 'Кнопки', Samples: ControlSamples },
  { id: 'forms', icon: 'edit', label: 'Формы', Samples: FormSamples },
  { id: 'overlays', icon: 'message', label: 'Окна', Samples: OverlaySamples },
  { id: 'charts', icon: 'chart', label: 'Графики', Samples: ChartSamples },
  { id: 'icons', icon: 'own', label: 'Значки', Samples: IconSamples },
] as const;

interface Extra {
  readonly label: string;
  readonly overrides?: AppearanceOverrides;
  readonly date?: Date;
}

/**
 * Months count from zero, so 0 is January and 9 is October. The entries are compared by identity,
 * which works because they are created once, outside the component.
 */
const EXTRAS: readonly Extra[] = [
  { label: 'Новый год', date: new Date(2030, 0, 1) },
  { label: 'Хэллоуин', date: new Date(2030, 9, 31) },
  { label: 'Стекло на фоне', overrides: { accent: '#f97316', blocks: 'glass', background: 'dusk', font: 'unbounded' } },
  { label: 'Светлые блоки', overrides: { accent: '#c2306f', surface: '#fde8ef', ring: '#a855f7', font: 'lora' } },
];

/** Nothing chosen here is stored. */
export function KitPage() {
  const [tab, setTab] = useState<string>('home');
  const [theme, setTheme] = useState(readTheme);
  // At most one extra is on; pressing the active one again sets null.
  const [extra, setExtra] = useState<Extra | null>(null);

  // A layout effect runs before the browser paints, so the new look doesn't appear a frame late.
  // All three calls are made on every change, so dropping an extra passes empty overrides and a
  // false holiday flag.
  useLayoutEffect(() => {
    applyTheme(theme);
    applyAppearance(extra?.overrides ?? {}, isDarkTheme(theme));
    applyHoliday(extra?.date !== undefined, extra?.date);
  }, [theme, extra]);

  // The tab is held as a plain string, so the lookup may find nothing as far as the types know;
  // the first tab then stands in.
  const { Samples } = TABS.find(({ id }) => id === tab) ?? TABS[0];
  return (
    <Page>
      <div className="chip-row">
        {THEME_IDS.map((id) => (
          <Chip key={id} size="sm" active={id === theme} onClick={() => setTheme(id)}>
            {id}
          </Chip>
        ))}
        {EXTRAS.map((one) => (
          <Chip key={one.label} size="sm" active={one === extra} onClick={() => setExtra(one === extra ? null : one)}>
            {one.label}
          </Chip>
        ))}
      </div>
      <Samples />
      <BottomTabBar variant="client" items={TABS} activeId={tab} onSelect={setTab} testIdPrefix="kit-tab" />
    </Page>
  );
}
