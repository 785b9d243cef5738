/*
 * Draws a full-screen offer to switch on Telegram messages: a picture of a calendar sheet, what
 * the bot writes about, an error if there is one, and two buttons. It keeps no state, so the
 * caller passes busy and error and handles both answers. While busy is true both buttons are
 * disabled and closing the dialog does nothing, so a request under way can't be repeated or
 * dismissed from here.
 */
import { Button } from '@/ui/controls/Button';
import { FullScreenDialog } from '@/ui/dialogs/FullScreenDialog';
import { Icon } from '@/ui/icons/Icon';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { Callout } from '@/ui/notices/Callout';
import './TelegramEnablePrompt.css';

/**
 * Used for the dialog's label and for the visible heading, so the two can't differ.
 */
const TITLE = 'Узнавайте об изменениях сразу';

/**
 * The icon is also the React key of its point, so no two points may share one.
 */
const TELEGRAM_PROMPT_POINTS = [
  { icon: 'calendar', tone: 'primary', text: 'Перенос и отмена занятий' },
  { icon: 'check', tone: 'success', text: 'Ответ на вашу заявку' },
  { icon: 'wallet', tone: 'warning', text: 'Новый план, оплаты и пакеты' },
] as const;

/**
 * The numbers 1 to 28, days that every month has.
 */
const SHEET_DAYS = Array.from({ length: 28 }, (_, index) => index + 1);

interface TelegramEnablePromptProps {
  readonly busy: boolean;
  readonly error: string | null;
  readonly onEnable: () => void;
  /**
   * Closing the dialog counts as this answer too.
   */
  readonly onLater: () => void;
}

export function TelegramEnablePrompt({ busy, error, onEnable, onLater }: TelegramEnablePromptProps) {
  // Today by the device's clock, held to the last cell: the 15th marks 15, while the 29th, 30th
  // and 31st all mark 28, so there is a marked cell on any date. The other cells get undefined,
  // not false, because React would write data-marked="false" and a selector for the bare attribute
  // would match them all.
  const markedDay = Math.min(new Date().getDate(), SHEET_DAYS.length);
  return (
    <FullScreenDialog label={TITLE} testId="client-telegram-prompt" onClose={() => !busy && onLater()}>
      <div className="telegram-prompt">
        <div className="telegram-prompt__picture" aria-hidden="true">
          {SHEET_DAYS.map((day) => (
            <i key={day} data-marked={day === markedDay || undefined} />
          ))}
          <span className="telegram-prompt__badge">
            <svg viewBox="0 0 24 24" width="28" height="28" fill="currentColor" aria-hidden="true">
              <path d="M20.5 4 2.5 11l5 1.9L17 7l-7.3 7.2.3 5.3 2.9-3.2 4.6 3.2z" />
            </svg>
          </span>
        </div>
        <h1>{TITLE}</h1>
        <p className="muted">
          Когда тренер что-то поменяет, бот Kestrova коротко напишет вам в Telegram. Рекламы не будет.
        </p>
        <ul className="telegram-prompt__points stack">
          {TELEGRAM_PROMPT_POINTS.map(({ icon, tone, text }) => (
            <li key={icon} className="row">
              <ProfileRowIcon name={icon} tone={tone} size={18} />
              {text}
            </li>
          ))}
        </ul>
      </div>
      <div className="telegram-prompt__foot stack stack--tight">
        {error && (
          <Callout tone="danger" testId="client-telegram-prompt-error">
            {error}
          </Callout>
        )}
        <Button size="lg" disabled={busy} data-testid="client-telegram-prompt-enable" onClick={() => onEnable()}>
          <Icon name="bell" size={20} />
          {busy ? 'Секунду…' : 'Включить уведомления'}
        </Button>
        <Button
          variant="ghost"
          size="lg"
          disabled={busy}
          data-testid="client-telegram-prompt-later"
          onClick={() => onLater()}
        >
          Не сейчас
        </Button>
        <p className="small muted">Дальше Telegram спросит, можно ли боту писать вам</p>
      </div>
    </FullScreenDialog>
  );
}
