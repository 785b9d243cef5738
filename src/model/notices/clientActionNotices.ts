/** The lines by which the coach hears that a client has paid, bought, agreed or written. */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { cutText } from '@/core/text/cutText';
import { formatRubleAmount } from '@/model/money/amounts';
import type { WorkoutMessage } from '@/model/records/message';
import type { Session } from '@/model/records/session';
import type { LocalDate, Money, TimeOfDay } from '@/model/records/values';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';

/**
 * The limit covers the quoted chat text only, since `cutText` gets the body alone; the session
 * time and the exercise name come on top.
 */
const CHAT_NOTICE_QUOTE_MAX = 120;

export function pairJoinAgreedNoticeLine(requesterName: string | null, date: LocalDate, time: TimeOfDay): string {
  // `||` is needed here, not `??`: a name of spaces only trims to an empty string, which must fall
  // back to the general words just as null does.
  const who = requesterName?.trim() || 'другой клиент';
  return `🤝 Вдвоём ${formatSessionWhen({ date, time })}: согласие на просьбу — ${who}. Заявка ждёт вас`;
}

export function paymentClaimNoticeLine(amount: Money, paidOn: LocalDate): string {
  return `Сообщает об оплате: ${formatRubleAmount(amount)} от ${formatDayMonth(paidOn)}`;
}

export function packagePurchaseNoticeLine(name: string, price: Money): string {
  return `🛒 Покупает пакет «${name}» за ${formatRubleAmount(price)} — подтвердите в приложении`;
}

export function programPurchaseNoticeLine(name: string, price: Money): string {
  // Unlike the package line, this one asks for no confirmation: it says that the client has the
  // program and the price is charged, so it fits only a completed purchase.
  return `🛒 Покупка программы «${name}» за ${formatRubleAmount(price)} — она уже у клиента, цена списана со счёта`;
}

export function chatMessageNoticeLine(
  { body, exercise }: Pick<WorkoutMessage, 'body' | 'exercise'>,
  session: Pick<Session, 'date' | 'time'>,
): string {
  // Without an exercise this is empty, and the bracket closes right after the session time.
  const about = exercise ? `, про «${exercise.name}»` : '';
  return `Сообщение (тренировка ${formatSessionWhen(session)}${about}): «${cutText(body, CHAT_NOTICE_QUOTE_MAX)}»`;
}
