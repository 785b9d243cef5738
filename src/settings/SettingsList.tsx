import { type ReactNode, useState } from 'react';
import { APP_REVISION, APP_VERSION, BUILD_ENV, BUILD_TIME, versionLabel } from '@/core/config/buildSettings';
import { describeBuild } from '@/help/feedback/buildLabel';
import { FeedbackSheet } from '@/help/feedback/FeedbackSheet';
import { servicesSummary } from '@/model/services/priceList';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import type { IconName } from '@/ui/icons/iconSet';
import { SectionTitle } from '@/ui/layout/Page';
import { ProfileRowIcon, type RowIconTone } from '@/ui/layout/ProfileRowIcon';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import type { SettingsTab } from '@/ui/navigation/screens';
import { hintsEnabled, setHintsEnabled } from '@/ui/notices/hintsSwitch';
import { readTheme } from '@/ui/theme/themes';
import { AboutTiles } from './about/AboutTiles';
import { UsageSwitchCard } from './about/UsageSwitchCard';
import { THEME_STYLE_LABELS } from './appearance/ThemeList';
import { DataAccountSection } from './data/DataAccountSection';
import { ResetSettingsRow } from './data/ResetSettingsRow';
import { SignOutRow } from './data/SignOutRow';

const VERSION = versionLabel(APP_VERSION, BUILD_ENV, describeBuild(APP_REVISION, BUILD_TIME).builtAtLabel ?? '');

interface SettingsListProps {
  readonly onOpenTab: (tab: SettingsTab) => void;
}

export function SettingsList({ onOpenTab }: SettingsListProps) {
  const { onNavigate } = useCoachNavigation();
  const { usage } = useAppActions();
  const services = useAppSelector((state) => servicesSummary(state.services, state.serviceVariants));
  return (
    <div className="page-columns">
      <div className="stack">
        <SectionTitle>Моя работа</SectionTitle>
        <Card variant="flat-list">
          <LinkRow
            title="Услуги и пакеты"
            note={services ?? <span className="profile-row-warn">Нет услуг — добавьте прайс</span>}
            icon="package"
            tone={services ? 'primary' : 'warning'}
            testId="profile-services-row"
            onClick={() => onOpenTab('services')}
          />
          {/* Home leads there only while its block is shown. */}
          <LinkRow
            title="Заметки и задачи"
            note="Общие и о клиентах"
            icon="notes"
            tone="info"
            testId="settings-notes-row"
            onClick={() => onNavigate('notes')}
          />
        </Card>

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
          <HintsRow />
          <FeedbackRow />
        </Card>
      </div>

      <div className="stack">
        <SectionTitle>Аккаунт</SectionTitle>
        <Card variant="flat-list">
          <DataAccountSection>
            <ResetSettingsRow />
          </DataAccountSection>
        </Card>
        <Card variant="flat-list">
          <SignOutRow />
        </Card>

        <SectionTitle>О приложении</SectionTitle>
        <AboutTiles />
        {usage && <UsageSwitchCard />}
        <p className="settings-version" data-testid="settings-build-version">
          Kestrova · {VERSION}
        </p>
      </div>
    </div>
  );
}

function HintsRow() {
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
        setOn(next);
        setHintsEnabled(next);
      }}
    />
  );
}

function FeedbackRow() {
  const [open, setOpen] = useState(false);
  return (
    <>
      <LinkRow
        title="Обратная связь"
        note="Написать разработчику"
        icon="message"
        tone="primary"
        testId="profile-feedback-btn"
        onClick={() => setOpen(true)}
      />
      <FeedbackSheet open={open} role="coach" onClose={() => setOpen(false)} />
    </>
  );
}

interface LinkRowProps {
  readonly title: string;
  readonly note: ReactNode;
  readonly value?: string;
  readonly icon: IconName;
  readonly tone: RowIconTone;
  readonly testId: string;
  readonly onClick: () => void;
}

function LinkRow({ title, note, value, icon, tone, testId, onClick }: LinkRowProps) {
  return (
    <ListRow
      leading={<ProfileRowIcon name={icon} tone={tone} />}
      trailing={
        <>
          {value}
          <RowChevron />
        </>
      }
      data-testid={testId}
      onClick={onClick}
    >
      <RowText title={title} note={note} />
    </ListRow>
  );
}
