/*
 * Shows the state of the Telegram messages as one row and gives a tap the action that fits it:
 * retry, switch off, open the bot, open the prompt or switch on. The inner function face turns the
 * link state into a title, a note and an action, and the order of its checks matters. A coach
 * switches on with the tap itself, while a client first sees TelegramEnablePrompt, which shares
 * busy and error with the row.
 */
import { useState } from 'react';
import { openExternalLink, TELEGRAM_BOT_LINK } from '@/core/telegram/telegramLinks';
import { isTelegramMiniApp } from '@/core/telegram/webApp';
import { useTelegramLinkState } from '@/persistence/services/useTelegramLink';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { SwitchMark } from '@/ui/controls/SwitchRow';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { Callout } from '@/ui/notices/Callout';
import { TelegramEnablePrompt } from './TelegramEnablePrompt';

const TELEGRAM_NOTICES_TITLE = 'Уведомления в Telegram';

interface RowFace {
  /**
   * When left out, TELEGRAM_NOTICES_TITLE is used.
   */
  readonly title?: string;
  readonly note: string;
  /**
   * Absent while the row waits, and then it has no chevron either.
   */
  readonly onClick?: () => void;
}

/** A card that switches the bot's messages on and off. They can be switched on only inside Telegram. */
export function TelegramNoticesRow({ coach = false }: { readonly coach?: boolean }) {
  const { status, error, retry, enable, disable } = useTelegramLinkState();
  const [prompting, setPrompting] = useState(false);
  // Once the status is on, the prompt goes without prompting being cleared. The error is drawn in
  // one place at a time: in the prompt while it is shown, otherwise under the card.
  const promptShown = prompting && status !== 'on';

  function face(): RowFace {
    if (status === 'loading') return { note: 'Проверяю…' };
    // With the prompt up, busy is shown there, and the row behind it falls through to its usual
    // face.
    if (status === 'busy' && !prompting) return { note: 'Секунду…' };
    if (status === 'load-error') return { note: 'Не удалось проверить — нажмите, чтобы повторить', onClick: retry };
    if (status === 'on') {
      const switchOff = () => {
        // It may still be true from switching on; left so, the prompt would come back as soon as
        // the status is no longer on.
        setPrompting(false);
        void disable();
      };
      return { note: 'Включены · нажмите, чтобы выключить', onClick: switchOff };
    }
    if (!isTelegramMiniApp()) {
      const place = coach ? '«Настройки» → «Уведомления»' : '«Профиль» → «Настройки»';
      return {
        note: `Откройте Kestrova в Telegram и включите их там, в ${place}`,
        onClick: () => openExternalLink(TELEGRAM_BOT_LINK),
      };
    }
    return {
      title: 'Включить уведомления в Telegram',
      note: coach
        ? 'Бот напишет, когда клиент запишется, отменит, сообщит об оплате или напишет в чате'
        : 'Бот напишет, когда тренер перенесёт тренировку или что-то изменит',
      onClick: coach ? enable : () => setPrompting(true),
    };
  }

  const { title = TELEGRAM_NOTICES_TITLE, note, onClick } = face();
  return (
    <>
      <Card variant="flat-list">
        <ListRow
          whole
          leading={!coach && <ProfileRowIcon name="bell" tone="info" size={18} />}
          trailing={status === 'on' ? <SwitchMark on /> : onClick && <RowChevron />}
          data-testid="client-telegram-notices"
          onClick={onClick}
        >
          <RowText title={title} note={note} />
        </ListRow>
      </Card>
      {error && !promptShown && (
        <Callout tone="danger" testId="client-telegram-notices-error">
          {error}
        </Callout>
      )}
      {promptShown && (
        <TelegramEnablePrompt
          busy={status === 'busy'}
          error={error}
          onEnable={enable}
          onLater={() => setPrompting(false)}
        />
      )}
    </>
  );
}
