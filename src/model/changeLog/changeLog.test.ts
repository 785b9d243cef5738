import { expect, test } from 'vitest';
import { changeLogEntryText } from './changeLogEntryText';
import { appVersionLine, formatJournalTime, journalDeviceLabel } from './changeLogItems';
import type { JournalRow } from './journalValues';

const plain = (text: string) => text.replaceAll('\u00a0', ' ');
const session = { date: '2026-03-05', time: '10:00:00', status: 'planned' };
const payment = { amount: 1000, method: 'cash' };
const request = { kind: 'book', requested_date: '2026-05-09', requested_time: '18:00', status: 'pending' };

test.each<[string, JournalRow, JournalRow, string]>([
  ['sessions', null, session, 'Новая тренировка: 5 мар, 10:00'],
  ['sessions', null, { status: 'no_show', date: '2026-13-40' }, 'Новая тренировка · неявка'],
  ['sessions', session, null, 'Удалена тренировка: 5 мар, 10:00'],
  ['sessions', null, { ...session, time: '00:00', from_notebook: true }, 'Новая тренировка: 5 мар'],
  [
    'sessions',
    session,
    { time: '12:00', status: 'done' },
    'Тренировка 5 мар, 10:00: перенесена на 5 мар, 12:00; проведена',
  ],
  ['sessions', session, { duration_hours: 2, comment: null }, 'Тренировка 5 мар, 10:00: изменена'],
  ['sessions', {}, { status: 'constructor', day_id: 'x' }, 'Тренировка: constructor; изменена программа'],
  ['payments', null, { ...payment, amount: '1000' }, 'Оплата 1 000 ₽, наличные'],
  ['payments', payment, { amount: 1500 }, 'Оплата: 1 000 ₽ → 1 500 ₽'],
  [
    'payments',
    payment,
    { method: 'transfer', paid_at: '2026-03-05' },
    'Оплата 1 000 ₽: способ: наличные → перевод; дата: ? → 5 мар',
  ],
  ['payments', { kind: 'forgiven' }, null, 'Удалена запись: долг прощён'],
  ['active_contracts', null, { variant_name: 'Пакет 10 занятий' }, 'Оформлен «Пакет 10 занятий»'],
  [
    'active_contracts',
    { variant_name: 'Блок 8', sessions_left: 2, expiry_date: '2026-04-01' },
    { sessions_left: 0.5, expiry_date: null },
    'Пакет «Блок 8»: остаток 2 → 0,5; срок до —',
  ],
  ['contract_events', null, { type: 'session_deducted', delta: 1.5 }, 'Списано 1,5 занятия'],
  ['contract_events', null, { type: 'manual_adjustment', delta: -2 }, 'Остаток пакета исправлен вручную: −2'],
  [
    'contract_events',
    { type: 'manual_adjustment', delta: 0 },
    null,
    'Удалено событие: остаток пакета исправлен вручную',
  ],
  ['clients', null, { sessions_left: 0 }, 'Карточка клиента заведена'],
  [
    'clients',
    { status: 'active', sessions_left: 1 },
    { status: 'paused', sessions_left: 0 },
    'Остаток занятий: 1 → 0; Клиент: активен → на паузе',
  ],
  [
    'booking_requests',
    request,
    { status: 'countered', counter_date: '2026-05-10', counter_time: '09:00' },
    'Заявка на запись: 9 мая, 18:00: предложено другое время: 10 мая, 09:00',
  ],
  ['booking_requests', { kind: 'cancel' }, null, 'Удалена заявка на отмену тренировки'],
  ['notes', {}, {}, 'Изменена запись'],
])('%s: %j, %j reads «%s»', (table, before, edit, text) => {
  const op = before && edit ? 'update' : edit ? 'insert' : 'delete';
  expect(plain(changeLogEntryText({ table, op, before, after: edit && { ...before, ...edit } }))).toBe(text);
});

test('the time of a change is local', () => {
  expect(plain(formatJournalTime('2026-03-04T23:30:00.123456+00:00'))).toBe('5 мар, 00:30');
  expect(formatJournalTime('вчера')).toBe('вчера');
});

test('the device is named by its id, else by its browser', () => {
  const userAgent = 'Mozilla/5.0 (Linux; Android 14)';
  expect(journalDeviceLabel({ thisDevice: false, userAgent })).toBe('другое устройство');
  expect(journalDeviceLabel({ thisDevice: null, userAgent })).toBe('Android');
  expect(appVersionLine(null, userAgent)).toBe('Android · версия неизвестна');
  const app = { version: '14.5', commit: '3f9a1c7aa', platform: 'web', env: 'production', deviceId: '8c1f0000' };
  expect(appVersionLine(app, null)).toBe('браузер · версия 14.5 (3f9a1c7) · устройство 8c1f');
});
