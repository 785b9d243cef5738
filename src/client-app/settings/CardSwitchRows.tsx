/*
 * Draws switches whose state lives on the server: two Telegram reminders and the consent to train
 * in pairs. The two exported components only choose the setting and its texts, and `CardSwitchRow`
 * does the work for both. It reads the stored value, shows a placeholder until that arrives, and
 * after a successful save lets the saved value override the one it read.
 */
import { useCallback, useState } from 'react';
import { useClientWrite } from '@/client-app/data/useClientWrite';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { useLoaded } from '@/core/loading/useLoaded';
import { type CardSwitch, JOIN_OPEN, REBOOK_REMINDER, TRAINING_REMINDER } from '@/persistence/client/mySwitches';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { PairTag } from '@/ui/controls/PairTag';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import type { IconName } from '@/ui/icons/iconSet';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { SkeletonBlock } from '@/ui/layout/SkeletonBlock';
import './CardSwitchRows.css';

interface CardSwitchRowProps {
  readonly clientId: string;
  /**
   * Brings its own `read` and `write`, so the row needs no knowledge of which setting it shows.
   */
  readonly setting: CardSwitch;
  readonly icon: IconName;
  readonly title: string;
  readonly note: string;
  /**
   * Shown when the stored state can't be read. A failed save has a text of its own.
   */
  readonly readFailure: string;
  /**
   * A stem: the row, the switch and the error line add `-row`, `-toggle` and `-error` to it.
   */
  readonly testId: string;
}

/**
 * The keys are the values of `kind`. `as const` keeps the icon names as literals; widened to
 * `string`, they would not fit `IconName`.
 */
const CLIENT_REMINDER_SETTINGS = {
  training: {
    setting: TRAINING_REMINDER,
    icon: 'calendarClock',
    title: 'Напоминание о тренировке',
    note: 'В Telegram за сутки — и до какого часа отмена бесплатна',
    testId: 'client-training-reminder',
  },
  rebook: {
    setting: REBOOK_REMINDER,
    icon: 'calendarPlus',
    title: 'Напоминать записаться',
    note: 'В Telegram после тренировки, если следующей записи нет, — с вашим привычным временем',
    testId: 'client-rebook-reminder',
  },
} as const;

export function ClientReminderToggle(props: { readonly clientId: string; readonly kind: 'training' | 'rebook' }) {
  return (
    <CardSwitchRow
      {...CLIENT_REMINDER_SETTINGS[props.kind]}
      clientId={props.clientId}
      readFailure="Не удалось проверить напоминание. Откройте настройки ещё раз"
    />
  );
}

/**
 * With a `bonusPercent` of 10 the card is marked as selected and a green tag promises 10% under
 * the switch. With 0 only the switch is left. The comparison `> 0` also matters for the output: a
 * bare `bonusPercent &&` would make React print the 0.
 */
export function PairTrainingOptIn({ clientId, bonusPercent }: { readonly clientId: string; bonusPercent: number }) {
  return (
    <Card variant="flat-list" selected={bonusPercent > 0}>
      <CardSwitchRow
        clientId={clientId}
        setting={JOIN_OPEN}
        icon="clients"
        title="Тренировки вдвоём"
        note="Другие клиенты тренера могут проситься к вам на тренировку"
        readFailure="Не удалось проверить настройку. Откройте настройки ещё раз"
        testId="client-join-open"
      />
      {bonusPercent > 0 && (
        <div className="card-switch__more stack stack--tight" data-testid="client-join-open-bonus">
          <div className="row row--wrap">
            <PairTag tone="green" icon="wallet">
              бонус {bonusPercent}% за каждую
            </PairTag>
            <PairTag tone="pink" icon="heart">
              вы решаете «да» или «нет»
            </PairTag>
          </div>
          <p className="small muted">
            Выключите — к вам не будут проситься и вопросы перестанут приходить. Бонус за тренировки вдвоём к вам тогда
            не начисляется.
          </p>
        </div>
      )}
    </Card>
  );
}

/** A switch that the server keeps. It is shown only once its state is known, and moves only when the server agrees. */
function CardSwitchRow({ clientId, setting, icon, title, note, readFailure, testId }: CardSwitchRowProps) {
  const auth = useAuthSessionRef();
  const write = useClientWrite();
  // `useCallback` keeps the loader the same function between renders, as long as the setting and
  // the client stay the same.
  const stored = useLoaded(useCallback(() => setting.read(clientId, auth.current), [setting, clientId, auth]));
  // Undefined until the first successful save; from then on the last value that was saved.
  const [written, setWritten] = useState<boolean>();
  // `??` and not `||`, because a saved `false` must win. When the server had `true` and the client
  // switches off, `written` is `false` and so is `on`; with `||` the switch would jump back to
  // `true`.
  const on = written ?? stored.value;
  const error = stored.failed ? readFailure : write.error;
  // Shared by the placeholder and the switch, so the icon and the row's test id stay the same when
  // one replaces the other.
  const row = {
    leading: <ProfileRowIcon name={icon} tone="info" size={18} />,
    'data-testid': `${testId}-row`,
  };

  // `setWritten` waits for the write to resolve. A rejected write leaves `on` as it was, so there
  // is nothing to roll back.
  const change = (next: boolean) =>
    write.run({
      failureText: 'Не удалось сохранить. Проверьте интернет и попробуйте ещё раз',
      send: (session) => setting.write(clientId, next, session).then(() => setWritten(next)),
    });

  // There are three states. While loading, the row has a skeleton in place of the switch; after a
  // failed read it has neither, only the error below; once the value is known, the switch appears.
  // An unknown state can't be toggled.
  return (
    <>
      {on === undefined ? (
        <ListRow {...row} whole trailing={!stored.failed && <SkeletonBlock width={70} height={30} radius={15} />}>
          <RowText title={title} note={note} />
        </ListRow>
      ) : (
        <SwitchRow {...row} title={title} note={note} on={on} switchTestId={`${testId}-toggle`} onChange={change} />
      )}
      {error && (
        <p className="card-switch__more error-text" role="alert" data-testid={`${testId}-error`}>
          {error}
        </p>
      )}
    </>
  );
}
