/*
 * Composes the Russian sentences that tell a client about his requests: why he cannot make one,
 * where one stands and what remains after a refusal. The time shown comes from the helpers for
 * offered and agreed times, so it follows the status instead of always repeating what was asked.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { formatSessionTimeRange } from '@/model/money/sessionUnits';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';
import { MAX_OPEN_REQUESTS } from './newRequests';
import { BOOKING_KIND_LABELS, bookingStatusText } from './requestLabels';
import { agreedRequestTime, offeredRequestTime } from './requestStatus';

/**
 * The number comes from the limit itself, so the two cannot drift apart.
 */
export const REQUEST_LIMIT_TEXT = `Заявок без ответа уже ${MAX_OPEN_REQUESTS} — дождитесь решения тренера или отзовите одну.`;

export function noPrepaidUnitsText(canBuy: boolean): string {
  const way = canBuy ? 'купите новый пакет в «Балансе»' : 'попросите у тренера новый пакет';
  return `В пакете не хватает занятий на этот день. Чтобы записаться, ${way}.`;
}

export function cancellationRuleText(windowHours: number): string {
  return `До тренировки меньше ${windowHours} ч: об отмене или переносе напишите тренеру.`;
}

/** Empty without an offer. */
export function counterOfferText(request: BookingRequest): string {
  const offer = offeredRequestTime(request);
  return offer ? `Тренер предлагает: ${formatSessionWhen(offer)}` : '';
}

/** «на 5 марта · 10:00 — ждёт подтверждения» */
export function clientRequestStatusLine(request: BookingRequest): string {
  // A cancellation asks for no new time, so its line begins with the dash.
  const when = request.kind === 'cancel' ? null : agreedRequestTime(request);
  return `${when ? `на ${formatSessionWhen(when)} ` : ''}— ${bookingStatusText(request.status)}`;
}

export function clientRequestLine(request: BookingRequest): string {
  // An open offer replaces the whole line, without the label of the kind.
  if (request.status === 'countered') return counterOfferText(request);
  return `${BOOKING_KIND_LABELS[request.kind]} ${clientRequestStatusLine(request)}`;
}

/** Follows the label of the kind, after a move or a cancellation was refused. */
export function bookingDeclinedText(
  request: BookingRequest,
  session: Pick<Session, 'date' | 'time' | 'durationHours'>,
): string {
  const stands = `${formatDayMonth(session.date)} · ${formatSessionTimeRange(session)}`;
  if (request.kind === 'cancel') return `— тренер отклонил, тренировка ${stands} в силе`;
  // If the coach had made an offer, its time is named instead of the one first asked for.
  const asked = offeredRequestTime(request) ?? request;
  const askedText = asked.date === session.date ? asked.time : formatSessionWhen(asked);
  // Without a date or a time the part with «на» is left out, which avoids a half-empty phrase.
  return `${asked.date && asked.time ? `на ${askedText} ` : ''}— тренер отклонил, тренировка остаётся ${stands}`;
}
