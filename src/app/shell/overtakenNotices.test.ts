/*
 * Pins the wording for edits that gave way to what was done on other devices. A table runs
 * overtakenNotices over one shared state, and a separate test runs doubleBooking over sessions of
 * two clients. In the shared state Anna has a program and two sessions, of which only the one at
 * 10:00 holds a set recorded by the client.
 */
import { expect, test } from 'vitest';
import { aClient, anExercise, aProgram, aSession, aSet, aState } from '@/model/testing/samples';
import { doubleBooking, overtakenNotices } from './overtakenNotices';

const anna = aClient({ id: 'c1', name: 'Анна' });
/**
 * The time doubles as the id, which is how the set below points at the session of 10:00.
 */
const [begun, changed] = ['10:00', '12:00'].map((time) => aSession({ id: time, clientId: anna.id, time }));
const program = aProgram({ clientId: anna.id });
const state = aState({
  clients: [anna],
  programs: [program],
  sessions: [begun, changed].flatMap((session) => session ?? []),
  workoutSets: [aSet({ sessionId: '10:00', recordedBy: 'client' })],
});
/**
 * Without an argument the edit concerns Anna's card.
 */
const edit = (record = anna as object) => ({ record, deleted: false });
const deletion = (record = anna as object) => ({ record, deleted: true });

// Each row gives a name, the overtaken edits and the texts expected. Several edits can share one
// text: the same card twice is told once, two sessions become the first one «и ещё 1», and a card
// deleted with its session is told as the card alone.
test.each([
  [
    'an edit that two steps have sent',
    [edit(), edit()],
    ['Оставлена более поздняя правка с другого устройства · «Анна»'],
  ],
  ['a begun session', [deletion(begun)], ['Клиент уже занимается — тренировка осталась · Анна, 5 марта 10:00']],
  [
    'a series',
    [deletion(changed), deletion(begun)],
    ['Тренировка осталась: в ней есть новые записи · Анна, 5 марта 12:00 и ещё 1'],
  ],
  ['a program for one client', [deletion(program)], ['Не удалено: программа нужна клиенту · Анна, «Сила»']],
  [
    'the last day of a program',
    [deletion({ row: {}, programId: program.id })],
    ['Не удалено: программа нужна клиенту · Сила'],
  ],
  ['an exercise', [deletion(anExercise())], ['Упражнение скрыто, а не удалено: оно используется · «Жим лёжа»']],
  ['a card with its sessions', [deletion(begun), deletion()], ['Карточка осталась: в ней есть новые записи · «Анна»']],
])('%s', (_, overtaken, texts) => {
  expect(overtakenNotices(overtaken, state)).toEqual(texts);
});

test('an hour that was given away twice is told to the device that booked without a network', () => {
  const [anna, igor] = [aClient({ id: 'c1', name: 'Анна' }), aClient({ id: 'c2', name: 'Игорь' })];
  const at = (id: string, clientId: string, time: string) => aSession({ id, clientId, time, date: '2026-03-05' });
  const late = [at('own', 'c1', '10:00'), at('own too', 'c1', '18:00')];
  const sessions = [...late, at('known', 'c2', '18:30'), at('other', 'c2', '10:00')];
  // By default both own sessions are late edits and the day is 1 March, before all the bookings.
  const told = (own = late, today = '2026-03-01') =>
    doubleBooking(
      own.map((record) => ({ record, deleted: false, late: true })),
      aState({ clients: [anna, igor], sessions }),
      today,
    )?.text.replaceAll('\u00a0', ' ');
  // The first own session meets Igor's at 10:00. With both, the one at 18:00 also runs into his at
  // 18:30, hence «и ещё 1».
  expect(told(late.slice(0, 1))).toBe('Записано без сети: Анна, 5 марта 10:00. В это время: Игорь.');
  expect(told()).toBe('Записано без сети: Анна, 5 марта 10:00 и ещё 1. В это время: Игорь — 5 марта.');
  // When all four sessions are the device's own, no one else's booking is left to clash with. On 6
  // March the clashes of 5 March are past and are not told.
  expect(told(sessions)).toBeUndefined();
  expect(told(late, '2026-03-06')).toBeUndefined();
});
