/*
 * Checks where sessions may stand in time and how a series is made, judged and selected from one
 * session onward. The sample builders fill in shared defaults, so a row names only what differs
 * from them, and two samples without overrides fall on the same client, date and time. Pairs are
 * covered as well, where one client's move or selection draws in the partner. One group of cases
 * concerns which edits leave a session with exercises of another day.
 */
import { expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { type RepeatSettings, seriesFromHere, weeklyRepeat } from '@/model/schedule/repeatSettings';
import { aContract, anExecution, aProgram, aSession, aSet, aState } from '@/model/testing/samples';
import { keepsOtherExercises } from './keptExercises';
import {
  defaultSeriesEnd,
  freeSeriesDates,
  seriesSessions,
  sessionInTheWay,
  sessionRepeatError,
  sessionsFromHere,
} from './sessionSeries';
import { takenTimeText } from './takenTimeText';

const MONDAY = '2026-03-02';
const weekly = weeklyRepeat(MONDAY, '2026-06-02');

it('skips the dates on which this client has any session at this very time', () => {
  // Four weekly dates from 2 March are 2, 9, 16 and 23 March. Only the 16th is taken, and by a
  // cancelled session; the 9th belongs to another client and the 23rd has another time. The
  // skipped date is not made up for by a fifth.
  const sessions = [
    aSession({ date: '2026-03-16', status: 'cancelled' }),
    aSession({ date: '2026-03-09', clientId: 'c2' }),
    aSession({ date: '2026-03-23', time: '10:30' }),
  ];
  expect(freeSeriesDates(aSession({ date: MONDAY }), { ...weekly, count: 4 }, sessions)).toEqual({
    dates: [MONDAY, '2026-03-09', '2026-03-23'],
    skipped: ['2026-03-16'],
  });
});

it.each<[string, Partial<Session>, Session | undefined, boolean]>([
  ['at the same time', {}, undefined, true],
  ['at the same time, cancelled', { status: 'cancelled' }, undefined, true],
  ['half an hour later', { time: '10:30' }, undefined, false],
  ['of another client', { clientId: 'c2' }, undefined, false],
  ['onto which an edit moves', {}, aSession({ id: 'se2', time: '12:00' }), true],
  ['beside which the edited one stood before', {}, aSession({ id: 'se2' }), false],
])('a session %s stands in the way: %o %o %s', (_, other, edited, found) => {
  // In the last row the edited session already stands at the wanted time, so a clash that existed
  // before doesn't block saving it.
  const sessions = [aSession(other), ...(edited ? [edited] : [])];
  expect(sessionInTheWay(aSession({ id: edited?.id ?? '' }), edited, sessions) !== undefined).toBe(found);
});

it.each<[string, Partial<Session>, string | undefined]>([
  ['his own session', {}, 'У клиента уже есть тренировка в это время'],
  ['his own cancelled one', { status: 'cancelled' }, 'У клиента отменена тренировка на это время: её можно вернуть'],
  ["his partner's", { clientId: 'c2' }, 'У второго клиента уже есть тренировка в это время'],
  ["his partner's cancelled one", { clientId: 'c2', status: 'cancelled' }, undefined],
  ["a stranger's", { clientId: 'c3' }, undefined],
])('one of a pair is moved onto %s', (_, there, text) => {
  const before = aSession({ contractId: 'ac1' });
  // `se2` is the partner's half of the pair and moves to 12:00 along with `before`. `se3` waits
  // there, and each row decides whose it is and whether it is cancelled.
  const sessions = [
    before,
    { ...before, id: 'se2', clientId: 'c2' },
    aSession({ id: 'se3', time: '12:00', contractId: null, ...there }),
  ];
  const books = { sessions, activeContracts: [aContract({ pairClientId: 'c2' })] };
  // The function answers null when the time is free, while the rows say undefined.
  expect(takenTimeText({ ...before, time: '12:00' }, before, books) ?? undefined).toBe(text);
});

// The columns after the name are the stored session, the edit, the records that replace the
// defaults, and the answer. Only the first two rows expect true: the day really changes, and the
// planned exercises are untouched by the client and have no marked set.
it.each<[string, Partial<Session>, Partial<Session>, Partial<AppState>, boolean]>([
  ['another day', {}, { dayId: 'd2' }, {}, true],
  ['no program', {}, { programId: null, dayId: null }, {}, true],
  ['the same day', {}, {}, {}, false],
  ['the first day in place of one that is gone', { dayId: 'gone' }, {}, {}, false],
  ['another day, with nothing planned', {}, { dayId: 'd2' }, { exerciseExecutions: [] }, false],
  [
    'another day, with what the client has changed',
    {},
    { dayId: 'd2' },
    { exerciseExecutions: [anExecution({ recordedBy: 'client' })] },
    false,
  ],
  ['another day, with a set marked', {}, { dayId: 'd2' }, { workoutSets: [aSet()] }, false],
])('an edit that gives a session %s keeps its exercises', (_, before, chosen, records, keeps) => {
  const days = ['d1', 'd2'].map((id) => ({ id, name: id, exercises: [] }));
  const state = aState({ programs: [aProgram({ days })], exerciseExecutions: [anExecution()], ...records });
  const stored = aSession({ programId: 'p1', dayId: 'd1', ...before });
  // The edit chooses `d1` unless the row says otherwise, so the row with the day that is gone
  // compares a stored 'gone' with `d1`.
  expect(keepsOtherExercises({ ...stored, dayId: 'd1', ...chosen }, stored, state)).toBe(keeps);
});

it('makes planned sessions, each with the comment', () => {
  // The first session is done, yet its copy must come out planned. The id comes from the function
  // passed in, which keeps the result fixed.
  expect(seriesSessions(aSession({ status: 'done', comment: 'Раз' }), [MONDAY], 'rg1', () => 'se9')).toEqual([
    aSession({ id: 'se9', date: MONDAY, comment: 'Раз', recurrenceGroupId: 'rg1' }),
  ]);
});

// Missing weekdays matter to a weekly rule but not to a daily one, and a series may end on the
// very day it starts.
it.each<[Partial<RepeatSettings>, string | null]>([
  [{ weekdays: [] }, 'Выберите хотя бы один день недели'],
  [{ weekdays: [], freq: 'daily' }, null],
  [{ endMode: 'until', until: '2026-03-01' }, 'Дата завершения должна быть не раньше начала'],
  [{ endMode: 'until', until: MONDAY }, null],
])('judges the rule %o', (change, error) => {
  expect(sessionRepeatError({ ...weekly, ...change }, MONDAY)).toBe(error);
});

it('ends three months on, rolling over a day that the month lacks', () => {
  // Three months after 31 January would be 31 April; April has 30 days, so the date becomes 1 May.
  expect(defaultSeriesEnd('2024-01-31')).toBe('2024-05-01');
});

it('"this and the following" takes held ones too, and no other series', () => {
  const member = (id: string, date: string, recurrenceGroupId = 'rg1') => aSession({ id, date, recurrenceGroupId });
  const second = member('b', '2026-03-09');
  // `a` lies before the chosen session and `d` is in another series. `c` is done and still belongs
  // to the result.
  const all = [
    member('a', MONDAY),
    second,
    { ...member('c', '2026-03-16'), status: 'done' },
    member('d', '2026-03-16', 'rg2'),
  ];
  expect(seriesFromHere(second, all)).toEqual(['b', 'c']);
  // Without a series the answer is the session alone, even with another one beside it.
  expect(seriesFromHere(aSession(), [aSession(), aSession({ id: 'se2' })])).toEqual(['se1']);
});

it.each([
  ['c1', ['c1', 'c2']],
  ['c2', ['c1', 'c2']],
  ['c3', ['c3']],
])('"this and the following" of %s takes those of a pair, and not an hour that was given away', (of, taken) => {
  // All three sessions name `rg1` and share one date, so only the packages tell them apart: `c1`
  // and `c2` share one, `c3` has his own. Each id equals its client's, which makes the expected
  // lists readable.
  const sessions = ['c1', 'c2', 'c3'].map((clientId) => aSession({ id: clientId, clientId, recurrenceGroupId: 'rg1' }));
  const activeContracts = [aContract({ pairClientId: 'c2' }), aContract({ id: 'ac2', clientId: 'c3' })];
  const session = aSession({ clientId: of, recurrenceGroupId: 'rg1' });
  expect(sessionsFromHere(session, { sessions, activeContracts })).toEqual(taken);
});
