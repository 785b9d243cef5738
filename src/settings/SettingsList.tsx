/*
 * Draws the main settings list: rows that open a tab through `onOpenTab`, a switch for hints,
 * account data, and the tiles and version of the app. Opening a tab is left to the parent, so the
 * list holds no navigation state. The usage card and the admin tools appear on conditions read
 * from the app actions and from a loaded admin flag.
 */
import { useCallback, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { APP_REVISION, APP_VERSION, BUILD_ENV, BUILD_TIME, versionLabel } from '@/core/config/buildSettings';
import { useLoaded } from '@/core/loading/useLoaded';
import { describeBuild } from '@/help/feedback/buildLabel';
import { fetchIsAdmin } from '@/persistence/account/coachRow';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Card } from '@/ui/controls/Card';
import { phrase } from '@/ui/controls/Phrase';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { LinkRow } from '@/ui/layout/LinkRow';
import { lazyBlock } from '@/ui/layout/lazyBlock';
import { SectionTitle } from '@/ui/layout/Page';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import type { SettingsTab } from '@/ui/navigation/screens';
import { hintsEnabled, setHintsEnabled } from '@/ui/notices/hintsSwitch';
import { readTheme } from '@/ui/theme/themes';
import { AboutTiles } from './about/AboutTiles';
import { UsageSwitchCard } from './about/UsageSwitchCard';
import { THEME_STYLE_LABELS } from './appearance/ThemeList';
import { DataAccountSection } from './data/DataAccountSection';
import { ResetSettingsRow } from './data/ResetSettingsRow';
import './SettingsPage.css';

/**
 * Loaded on demand, so the admin code is fetched when the block is first rendered, which needs a
 * truthy `isAdmin`.
 */
const AdminTools = lazyBlock(async () => (await import('./admin/AdminTools')).AdminTools);

/**
 * Built once when the module loads, as its inputs are build settings that don't change while the
 * app runs.
 */
const VERSION = versionLabel(APP_VERSION, BUILD_ENV, describeBuild(APP_REVISION, BUILD_TIME).builtAtLabel ?? '');

export function SettingsList({ onOpenTab }: { readonly onOpenTab: (tab: SettingsTab) => void }) {
  const { usage } = useAppActions();
  const auth = useAuthSessionRef();
  // The callback is memoized so that the loader keeps its identity between renders. It reads the
  // user id from the ref when it runs, not when it is created. Until the load gives a truthy
  // value, the admin tools stay hidden.
  const isAdmin = useLoaded(useCallback(() => fetchIsAdmin(auth, auth.current.userId), [auth])).value;
  const rewardsEnabled = useAppSelector((state) => state.regulation.rewardsEnabled);
  // The theme label is read during render, without a subscription. The settings page replaces this
  // list while a tab is open, so coming back from the appearance tab mounts it again and reads the
  // current theme.
  return (
    <div className="page-columns">
      <div className="stack">
        <SectionTitle>Приложение</SectionTitle>
        <Card variant="flat-list">
          <LinkRow
            title="Внешний вид"
            note="Тема, цвета, фон и шрифт"
            value={THEME_STYLE_LABELS[readTheme()].label}
            icon="appearance"
            tone="primary"
            testId="settings-appearance-row"
            onClick={() => onOpenTab('appearance')}
          />
          <LinkRow
            title="Уведомления"
            note="Что показывать на главной и в колокольчике"
            icon="bell"
            tone="info"
            testId="settings-nav-notifications"
            onClick={() => onOpenTab('notifications')}
          />
          <LinkRow
            title="Баллы и награды"
            note="Подарочные тренировки и скидки постоянным клиентам"
            value={rewardsEnabled ? 'Вкл' : 'Выкл'}
            icon="trophy"
            tone="warning"
            testId="settings-nav-rewards"
            onClick={() => onOpenTab('rewards')}
          />
          <HintsRow />
        </Card>
        <Card variant="flat-list">
          <DataAccountSection>
            <ResetSettingsRow />
          </DataAccountSection>
        </Card>
      </div>

      <div className="stack">
        <SectionTitle>О приложении</SectionTitle>
        <AboutTiles />
        {usage && <UsageSwitchCard />}
        {isAdmin && <AdminTools />}
        <p className="settings-version" data-testid="settings-build-version">
          {phrase(`Kestrova · ${VERSION}`)}
        </p>
      </div>
    </div>
  );
}

function HintsRow() {
  // The function itself is passed, so the stored setting is read once on mount. After that the
  // switch follows this local state.
  const [on, setOn] = useState(hintsEnabled);
  return (
    <SwitchRow
      title="Пояснения к действиям"
      note="Иконка «i» рядом с действием: нажмёте — скажет, что произойдёт"
      leading={<ProfileRowIcon name="info" tone="neutral" />}
      on={on}
      data-testid="settings-hints-row"
      switchTestId="settings-hints-toggle"
      onChange={(next) => {
        // Both writes are needed: the state moves the switch, and `setHintsEnabled` changes the
        // setting outside this component.
        setOn(next);
        setHintsEnabled(next);
      }}
    />
  );
}
