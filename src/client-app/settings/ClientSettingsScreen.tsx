/*
 * Lays out the client's settings page, passing the client's id to the switches that are kept per
 * client. The coach's regulation decides whether the row on training in pairs is shown and which
 * bonus it names. The rows defined here cover what needs no shared component: a reminder read and
 * saved on the spot, two legal pages, and the deletion of the account, which ends in a local
 * sign-out.
 */
import { useState } from 'react';
import { loadBodyCompReminder, saveBodyCompReminder } from '@/client-app/home/homeMemory';
import type { ClientScreenProps } from '@/client-app/shell/places';
import { SubPage } from '@/client-app/shell/SubPage';
import { useAuthActions, useAuthSessionRef } from '@/core/auth/authContext';
import { openExternalLink } from '@/core/telegram/telegramLinks';
import { InstallAppRow } from '@/help/firstSteps/InstallAppRow';
import { TelegramNoticesRow } from '@/help/telegram/TelegramNoticesRow';
import { deleteMyAccount } from '@/persistence/account/deleteMyAccount';
import { AppearanceCustomizer } from '@/settings/appearance/AppearanceCustomizer';
import { HolidayToggleRow } from '@/settings/appearance/HolidayToggleRow';
import { ErasingRow } from '@/settings/data/ErasingRow';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { LinkRow } from '@/ui/layout/LinkRow';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { isDarkTheme, readTheme } from '@/ui/theme/themes';
import { ClientReminderToggle, PairTrainingOptIn } from './CardSwitchRows';

/**
 * The consent to train in pairs appears only when `sharedSlots` is exactly `true`; an absent value
 * hides it. An absent `pairBonusPercent` becomes 0, for which `PairTrainingOptIn` leaves out its
 * text about the bonus.
 */
export function ClientSettingsScreen({ data: { client, regulation }, navigation }: ClientScreenProps) {
  return (
    <SubPage title="Настройки" testId="client-settings" onBack={() => navigation.go('profile')}>
      <TelegramNoticesRow />
      <Card variant="flat-list">
        <ClientReminderToggle clientId={client.id} kind="training" />
        <ClientReminderToggle clientId={client.id} kind="rebook" />
      </Card>
      {regulation.sharedSlots === true && (
        <PairTrainingOptIn clientId={client.id} bonusPercent={regulation.pairBonusPercent ?? 0} />
      )}
      <BodyCompReminderToggle clientId={client.id} />
      <InstallAppRow />
      <HolidayToggleRow />
      <AppearanceCustomizer themeIsDark={isDarkTheme(readTheme())} />
      <LegalLinksRows />
      <DeleteAccountRow />
      <Button variant="ghost" data-testid="sign-out" onClick={() => navigation.signOut()}>
        Выйти
      </Button>
    </SubPage>
  );
}

/**
 * Unlike the switches in `CardSwitchRows`, this one has its value at the first render, so it needs
 * no placeholder and shows no error.
 */
function BodyCompReminderToggle({ clientId }: { readonly clientId: string }) {
  // The initialiser runs once per mount, so the stored value is not read again at each render.
  const [on, setOn] = useState(() => loadBodyCompReminder(clientId));
  return (
    <Card variant="flat-list">
      <SwitchRow
        leading={<ProfileRowIcon name="chart" tone="primary" size={18} />}
        title="Напоминание об анализе"
        note="Плашка на главной, пока в этом месяце нет анализа"
        on={on}
        data-testid="client-bodycomp-reminder-row"
        switchTestId="client-bodycomp-reminder-toggle"
        onChange={(next) => {
          // Both are needed: the save keeps the choice for the next mount, while the state moves
          // the switch now, as nothing here listens to the stored value.
          saveBodyCompReminder(clientId, next);
          setOn(next);
        }}
      />
    </Card>
  );
}

/**
 * Both pages are opened through `openExternalLink` and not through `navigation`: they are
 * standalone HTML pages and have no entry among the client's screens.
 */
function LegalLinksRows() {
  return (
    <Card variant="flat-list">
      <LinkRow
        whole
        icon="notes"
        tone="neutral"
        title="Согласие на обработку персональных данных"
        note="Что вы разрешили при регистрации"
        testId="legal-consent-row"
        onClick={() => openExternalLink('/consent.html')}
      />
      <LinkRow
        whole
        icon="shield"
        tone="neutral"
        title="Политика конфиденциальности"
        note="Какие данные есть в приложении и где они хранятся"
        testId="legal-privacy-row"
        onClick={() => openExternalLink('/privacy.html')}
      />
    </Card>
  );
}

/**
 * The sign-out follows only a deletion that resolved. When `deleteMyAccount` rejects,
 * `signOutLocally` is skipped, the client stays signed in, and the rejection reaches `ErasingRow`
 * through the returned promise. The deletion gets the session ref itself, whereas the user id is
 * read from it at the moment `erase` is called.
 */
function DeleteAccountRow() {
  const auth = useAuthSessionRef();
  // The server has no session left to end.
  const { signOutLocally } = useAuthActions();
  return (
    <Card variant="flat-list">
      <ErasingRow
        title="Удалить аккаунт"
        note="Почта, пароль и вход в приложение"
        icon="trash"
        testId="client-delete-account-btn"
        message="Вход в приложение будет удалён: почта, пароль и связь с вашим тренером."
        warning="У тренера останутся ваши тренировки, платежи, замеры, анализы и фото тела. Свои записи можно сначала удалить в «Данных тела». Вернуться можно будет только по новому приглашению."
        confirmLabel="Удалить аккаунт"
        runningLabel="Удаляю…"
        failureLead="Не удалось удалить аккаунт"
        erase={() => deleteMyAccount(auth, auth.current.userId).then(signOutLocally)}
      />
    </Card>
  );
}
