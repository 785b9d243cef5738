/** News on a client's card that the coach has not looked at. */

import { formatDateRu, formatMomentRu } from '@/core/dates/dateTexts';
import { compareText } from '@/core/text/compareText';
import { isBodyCompositionDue } from '@/model/body/analyses';
import { unseenClientBodyRecords } from '@/model/body/bodyRecords';
import type { BodyRecord } from '@/model/records/body';
import type { Instant } from '@/model/records/values';
import { recordsOfClient } from './recordsOfClient';
import type { Detector } from './signal';

/**
 * The moment of the change and the notes both sit on the client, so no books are read. Empty or
 * absent notes beside a set moment mean the client has erased them, and the text says "стёр"
 * instead of "изменил".
 */
export const healthUpdated: Detector = (
  { healthNotes, healthNotesClientChangedAt: changedAt },
  _books,
  _today,
  now,
) => {
  if (!changedAt) return null;
  return {
    priority: 'high',
    title: 'Здоровье: правка клиента',
    whyNow: `Клиент ${healthNotes ? 'изменил' : 'стёр'} «Травмы и заболевания» ${formatMomentRu(changedAt, now)}`,
    reason: 'Сведения о здоровье изменил сам клиент',
    nextAction: 'Прочитайте до тренировки',
    detectedAt: inUtc(changedAt),
  };
};

/**
 * Dated by when the record was created, not by the day of the measurement, so an old analysis
 * uploaded today still counts as fresh news. The day of the measurement appears only in the text.
 */
export const analysisUploaded: Detector = ({ id }, { bodyCompositionAnalyses }) => {
  const unseen = latestUnseen(bodyCompositionAnalyses, id, 'анализов');
  if (!unseen) return null;
  return {
    priority: 'medium',
    title: 'Состав тела: новый анализ',
    whyNow: `Клиент загрузил анализ от ${unseen.text}`,
    reason: 'Анализ состава тела загрузил сам клиент',
    nextAction: 'Откройте карту клиента — анализ в разделе «Состав тела»',
    detectedAt: unseen.createdAt,
  };
};

export const measurementAdded: Detector = ({ id }, { bodyMeasurements }) => {
  const unseen = latestUnseen(bodyMeasurements, id, 'замеров');
  if (!unseen) return null;
  return {
    priority: 'medium',
    title: 'Замеры: новый замер',
    whyNow: `Клиент добавил замер от ${unseen.text}`,
    reason: 'Замер добавил сам клиент',
    nextAction: 'Откройте карту клиента — замер в разделе «Замеры»',
    detectedAt: unseen.createdAt,
  };
};

/**
 * Only a client who already has at least one analysis is reminded; one who has never taken any
 * gets no signal, however long he trains. No `detectedAt` is given, as there is no event behind
 * this, only the calendar.
 */
export const analysisDue: Detector = ({ id, name, status }, { bodyCompositionAnalyses }, today) => {
  if (status !== 'active') return null;
  const own = recordsOfClient(bodyCompositionAnalyses, id);
  if (own.length === 0 || !isBodyCompositionDue(own, today)) return null;
  return {
    priority: 'low',
    title: 'Пора анализ состава тела',
    whyNow: 'Начало месяца — анализа состава тела в этом месяце ещё нет',
    reason: `${name} сдаёт анализы состава тела`,
    nextAction: 'Напомнить клиенту или внести анализ',
  };
};

/**
 * Depends on `clientJoinedAt` alone: the signal stands as long as the field is set, and nothing
 * here makes it lapse with time.
 */
export const clientJoined: Detector = ({ clientJoinedAt, gender }, _books, _today, now) => {
  if (!clientJoinedAt) return null;
  return {
    priority: 'high',
    title: 'Новый клиент подключился',
    whyNow: `${gender === 'female' ? 'Подключилась' : 'Подключился'} к вам в приложении ${formatMomentRu(clientJoinedAt, now)}`,
    reason: 'Клиент вошёл по вашему приглашению',
    nextAction: 'Откройте карту клиента — назначьте программу и пакет',
    detectedAt: inUtc(clientJoinedAt),
  };
};

export const clientLeft: Detector = ({ clientLeftAt }, _books, _today, now) => {
  if (!clientLeftAt) return null;
  return {
    priority: 'high',
    title: 'Клиент перешёл к другому тренеру',
    whyNow: `Клиент перешёл к другому тренеру ${formatMomentRu(clientLeftAt, now)}. Его занятия впереди отменены без списания`,
    reason: 'Клиент подключился к другому тренеру',
    nextAction: 'Откройте карту клиента — проверьте остаток пакета и оплату',
    detectedAt: inUtc(clientLeftAt),
  };
};

/**
 * Picks the unseen record that was created last and counts the rest into the same text. With three
 * unseen analyses the text is the measuring day of the latest followed by " · новых анализов: 3",
 * the latest included in the count. A single one gets no tail. `plural` stands after a colon, so
 * one form suits each number.
 */
function latestUnseen(records: readonly BodyRecord[], clientId: string, plural: string) {
  const unseen = unseenClientBodyRecords(recordsOfClient(records, clientId), clientId);
  // Newest by creation, which need not be the newest by `measuredOn`. An empty list leaves
  // `latest` undefined, and the callers turn the null into no signal.
  const [latest] = unseen.toSorted((a, b) => compareText(b.createdAt, a.createdAt));
  if (!latest) return null;
  const more = unseen.length > 1 ? ` · новых ${plural}: ${unseen.length}` : '';
  return { text: formatDateRu(latest.measuredOn) + more, createdAt: inUtc(latest.createdAt) };
}

/** Signals are ordered by this text. What is no instant stays as it is. */
function inUtc(instant: Instant): Instant {
  // `toJSON` gives null for an invalid date where `toISOString` would throw, which is what lets
  // the fallback work. "2026-03-05T10:00:00+03:00" becomes "2026-03-05T07:00:00.000Z", so texts
  // written with different offsets compare in order of time.
  return new Date(instant).toJSON() ?? instant;
}
