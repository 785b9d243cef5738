/*
 * Checks how sessions, events and a partner's entries become blocks of the day grid, and at which
 * minute the grid begins and opens. Positions are minutes from midnight, so 360 is 06:00 and 1440
 * is the end of the day.
 */
import { expect, it } from 'vitest';
import { minutesToTime } from '@/core/dates/timeOfDay';
import type { PartnerScheduleItem } from '@/model/records/partner';
import type { Session } from '@/model/records/session';
import { byId } from '@/model/slices/sliceIndex';
import { aClient, aSession } from '@/model/testing/samples';
import {
  calendarItemLabel,
  firstEntryMinutes,
  firstScrollMinutes,
  gridStartMinutes,
  partnerColumnItems,
  sessionCalendarItems,
} from './calendarItems';

/**
 * Just one client is known, so sessions of the others fall back to «Клиент».
 */
const clients = byId([aClient()]);

it('marks two clients at one time as a pair, hides imported history, and drags only what is planned', () => {
  // Seven sessions go in and six come out. At ten, the planned and the solo one form a pair, and
  // the cancelled one does not join it. At noon there is no pair: two sessions belong to the same
  // client, one is cancelled, and the one from the notebook is hidden.
  const items = sessionCalendarItems(
    [
      aSession(),
      aSession({ clientId: 'c2', status: 'solo' }),
      aSession({ clientId: 'c3', status: 'cancelled' }),
      aSession({ time: '12:00', durationHours: 1.5 }),
      aSession({ time: '12:00', status: 'no_show' }),
      aSession({ time: '12:00', clientId: 'c2', status: 'cancelled' }),
      aSession({ time: '12:00', clientId: 'c3', fromNotebook: true }),
    ],
    clients,
  );
  expect(items.map((item) => [calendarItemLabel(item), item.draggable])).toEqual([
    ['Анна Смирнова, 10:00, Запланирована, вдвоём', true],
    ['Клиент, 10:00, Самостоятельно, вдвоём', false],
    ['Клиент, 10:00, Отменена', false],
    ['Анна Смирнова, 12:00–13:30, Запланирована', true],
    ['Анна Смирнова, 12:00, Не пришёл', false],
    ['Клиент, 12:00, Отменена', false],
  ]);
});

it('keeps a late session in its own column, and begins the grid early enough for an early one', () => {
  const late = sessionCalendarItems([aSession({ time: '23:30', durationHours: 2 })], clients);
  // 23:30 is minute 1410, and two hours more would give 1530. The block is cut at 1440, while the
  // label still tells the real end.
  expect(late).toMatchObject([{ end: 1440, timeLabel: '23:30–01:30' }]);
  expect(gridStartMinutes(late)).toBe(360);
  // 04:30 is minute 270, which goes down to the full hour, 240.
  expect(gridStartMinutes(sessionCalendarItems([aSession({ time: '04:30' })], clients))).toBe(240);
});

// At 14:25 the result is 780 + 25, or 13:25. At 06:40 the previous hour lies above the grid, so it
// opens at its very start. At 03:10 the grid's start differs from the current hour, and the ten
// minutes are still added.
it.each([
  ['14:25', 360, '13:25'],
  ['07:05', 360, '06:05'],
  ['06:40', 360, '06:00'],
  ['03:10', 360, '06:10'],
  ['05:20', 300, '05:00'],
])('at %s a grid from minute %i opens at %s', (now, gridStart, expected) => {
  expect(minutesToTime(firstScrollMinutes(new Date(`2026-03-05T${now}`), gridStart))).toBe(expected);
});

// The first row lists the later session first, so the minimum is tested too: 720 - 30 = 690. A
// cancelled session counts when nothing else stands that day.
it.each<[string, Partial<Session>[], number | null]>([
  ['half an hour above its first session', [{ time: '17:00' }, { time: '12:00' }], 690],
  ['no higher than the grid begins', [{ time: '06:00' }], 360],
  ['below what was cancelled', [{ time: '08:00', status: 'cancelled' }, { time: '19:00' }], 1110],
  ['at a cancelled session, when there is no other', [{ time: '08:00', status: 'cancelled' }], 450],
  ['anywhere, when it is empty', [], null],
])('another day opens %s', (_, sessions, expected) => {
  expect(firstEntryMinutes(sessionCalendarItems(sessions.map(aSession), clients), 360)).toBe(expected);
});

// A session without a length is drawn as an hour and labelled by its start, but an event of an
// hour shows its range. Leave fills the grid from 360 to 1440.
it.each<[Partial<PartnerScheduleItem>, string, string, number, number]>([
  [{}, 'Занято', '10:00', 600, 660],
  [{ durationMin: 90, clientName: 'Вера' }, 'Вера', '10:00–11:30', 600, 690],
  [{ kind: 'event', durationMin: 60 }, 'Недоступно', '10:00–11:00', 600, 660],
  [{ kind: 'leave', time: null }, 'Не работает', 'весь день', 360, 1440],
])("draws the partner's %o of the day", (fields, title, timeLabel, start, end) => {
  const usual = { date: '2026-03-31', time: '10:00', durationMin: null, clientName: null, title: null, shared: false };
  const item: PartnerScheduleItem = { kind: 'session', ...usual, ...fields };
  // The copy dated a day later must be dropped: an array in `toMatchObject` has to match in length
  // too.
  expect(partnerColumnItems([item, { ...item, date: '2026-04-01' }], '2026-03-31')).toMatchObject([
    { title, timeLabel, start, end, draggable: false },
  ]);
});
