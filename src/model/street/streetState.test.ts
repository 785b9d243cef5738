/*
 * Checks how a client's sessions build a street piece by piece: what adds pieces, what cracks and
 * repairs them, when the street freezes and where it ends. Days are given as offsets from a
 * Monday, so 0 to 6 is the first week and 7 starts the second.
 */
import { expect, it } from 'vitest';
import { addDays } from '@/core/dates/localDate';
import type { Session } from '@/model/records/session';
import { buildStreetState, type StreetInput } from './streetState';

/** Sessions by their day, counted from Monday, 2 March. */
function street(days: Readonly<Record<number, Session['status']>>, today: number, more: Partial<StreetInput> = {}) {
  const date = (day: number) => addDays('2026-03-02', day);
  const sessions = Object.entries(days).map(([id, status]) => ({
    id,
    clientId: 'c1',
    status,
    date: date(Number(id)),
    time: '10:00',
  }));
  // Sessions are handed over latest first, so the expected events also show that the input order
  // does not matter. A case can replace any of these fields through the last argument.
  return buildStreetState({
    sessions: sessions.toReversed(),
    contractEvents: [],
    clientStatus: 'active',
    today: date(today),
    ...more,
  });
}

// The clean first week adds pieces 2 and 3 as its bonus, so day 8 places piece 4. The second miss
// in a row cracks nothing more, and day 14 repairs without placing. Day 20 lies after today and is
// not counted.
it('a clean week brings two pieces more, a miss cracks the last one, and the next session repairs it', () => {
  const state = street({ 0: 'done', 2: 'solo', 8: 'done', 10: 'no_show', 11: 'no_show', 14: 'done', 20: 'done' }, 15);
  expect(state.events.map(({ kind, piece }) => `${kind} ${piece}`)).toEqual([
    'piece 0',
    'piece 1',
    'bonus 2',
    'piece 4',
    'crack 4',
    'repair 4',
  ]);
  expect(state).toMatchObject({ placed: 5, cracked: null, streak: 1, frozen: false, week: { held: 1, missed: false } });
});

// The three runs have no charge, a charge, and a charge that was reversed; only the second cracks
// piece 0.
it('a cancellation is a miss only while it is charged', () => {
  const charge = { type: 'session_deducted', sessionId: '1' } as const;
  const crackedBy = (...contractEvents: StreetInput['contractEvents']) =>
    street({ 0: 'done', 1: 'cancelled' }, 2, { contractEvents }).cracked;
  expect([
    crackedBy(),
    crackedBy(charge),
    crackedBy(charge, { ...charge, type: 'session_deduction_reversed' }),
  ]).toEqual([null, 0, null]);
});

it.each([
  [6, 'active', false],
  [7, 'active', true],
  [7, 'paused', false],
])('%d days after the last session of a client who is %s, frozen: %s', (today, clientStatus, frozen) => {
  expect(street({ 0: 'done' }, today, { clientStatus }).frozen).toBe(frozen);
});

// The two copied sessions bring 2 pieces and a bonus of 2, and the own session makes it 5. The
// streak counts only the own week.
it('what was copied from a former coach builds, and is no part of the streak', () => {
  const held = { clientId: 'c1', time: '10:00', status: 'done' } as const;
  const copied = ['2026-02-23', '2026-02-25'].map(
    (date) => ({ ...held, id: date, date, fromPastCoach: true }) as const,
  );
  const sessions = [...copied, { ...held, id: 'own', date: '2026-03-02' }];
  expect(street({}, 0, { sessions })).toMatchObject({ placed: 5, streak: 1 });
});

// Each week brings 3 pieces, so 99 weeks place 297 and the next session places the last, number
// 297 counted from 0. The bonus and the session after it add nothing, yet the streak goes on to
// 101.
it('nothing is placed on a finished street', () => {
  const everyWeek = Object.fromEntries(Array.from({ length: 101 }, (_, week) => [7 * week, 'done'] as const));
  const { placed, streak, events } = street(everyWeek, 707);
  expect([placed, streak, events.at(-1)]).toMatchObject([298, 101, { kind: 'piece', piece: 297 }]);
});
