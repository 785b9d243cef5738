/*
 * Pins down the Russian words that the coach reads when something was not saved or the data is
 * from an offline copy. Errors are given as plain fields or as thrown objects, and the texts are
 * compared whole where they are short and by a telling part where they are long.
 */
import { expect, test } from 'vitest';
import { UpdateNotConfirmedError } from '@/core/rest/restErrors';
import { offlineSinceLabel } from './offlineSinceLabel';
import {
  saveFailureMessage,
  saveFailureShortLabel,
  saveFailureSummary,
  workoutSaveFailureMessage,
} from './saveFailureTexts';

test.each([
  [{ httpStatus: 409, pgCode: '23P01' }, 'время уже занято', 'тренировки · время занято · HTTP 409 · 23P01'],
  [{ step: 'unknown', kind: 'invalid-id' }, 'запись с неверным id', 'неверный id'],
  [{ httpStatus: 403, pgCode: '42501' }, 'сервер отклонил запись', 'тренировки · нет доступа · HTTP 403 · 42501'],
  [{ httpStatus: 401 }, 'сессия истекла', 'тренировки · нет доступа · HTTP 401'],
  [
    { httpStatus: 400, pgCode: '23503' },
    'конфликт данных',
    'тренировки · связанная запись отсутствует · HTTP 400 · 23503',
  ],
  [{ httpStatus: 400 }, 'Не сохранено. Проверьте интернет', 'тренировки · HTTP 400'],
  [{ step: 'newStep', httpStatus: 503 }, 'сбой на стороне сервера', 'newStep · сбой сервера · HTTP 503'],
  [{}, 'нет связи с сервером', 'тренировки · нет сети'],
])('the words for %j', (fields, message, summary) => {
  // A row may replace the step: one without words of its own, such as newStep, appears as it is,
  // and unknown is left out of the summary.
  const error = { step: 'upsertSessions', ...fields };
  expect(saveFailureMessage(error)).toContain(message);
  expect(saveFailureSummary(error)).toBe(summary);
});

test('the short label names a reason only when there is one', () => {
  // A 404 has a status but no short reason, while an error without any status reads as no network.
  const errors = [null, { step: 'x', httpStatus: 404 }, { step: 'x' }];
  expect(errors.map(saveFailureShortLabel)).toEqual(['Не сохранено', 'Не сохранено', 'Не сохранено · нет сети']);
});

test('the age of the offline copy is told in local time, with the day when that is not today', () => {
  // Month 2 is March. That 08:05 UTC reads as 09:05 relies on the tests running in a zone one hour
  // ahead of UTC.
  const label = (compact: boolean, day: number) =>
    offlineSinceLabel('2026-03-05T08:05:00Z', compact, new Date(2026, 2, day));
  expect([label(false, 5), label(true, 5)]).toEqual(['Нет сети — данные на 09:05', 'Нет сети · 09:05']);
  expect(label(false, 26)).toBe('Нет сети — данные на 5 марта, 09:05');
});

test.each([
  [new UpdateNotConfirmedError(true), 'тренировка удалена'],
  [new UpdateNotConfirmedError(false), 'Не удалось подтвердить'],
  [new TypeError('Failed to fetch'), 'проверьте связь'],
])('a workout that was not saved: %s', (error, words) => {
  expect(workoutSaveFailureMessage(error)).toContain(words);
});
