/*
 * Checks who receives a broadcast, which polls may be sent, how long a client sees them and how
 * answers are summed up. All times are counted back from one fixed moment, so the limits can be
 * tested to the hour. The polls under test are records per client, and the records of one question
 * share a pollId.
 */
import { expect, test } from 'vitest';
import type { ClientPoll } from '@/model/records/poll';
import { aClient, aSession } from '@/model/testing/samples';
import { recentAnnouncements } from './announcements';
import { broadcastRecipients } from './audience';
import { pollAnswerText, summarizePolls, validatePoll, visibleClientPolls } from './polls';

const now = new Date('2026-03-20T12:00:00Z');
const hoursAgo = (hours: number) => new Date(now.getTime() - hours * 3_600_000).toISOString();
const ids = (records: readonly { id: string }[]) => records.map(({ id }) => id);

/**
 * The client gets the same id as the poll, so the lists of ids below can be read as lists of
 * clients. The given fields come last and override the defaults.
 */
function aPoll(id: string, fields: Partial<ClientPoll>): ClientPoll {
  const asked = { pollId: 'p', question: 'Когда?', options: ['Утром', 'Вечером'], allowOwn: true };
  return {
    id,
    clientId: id,
    createdAt: hoursAgo(1),
    choice: null,
    ownText: null,
    answeredAt: null,
    ...asked,
    ...fields,
  };
}

// Archived clients are left out even when picked by hand or booked today, while a paused one with
// a session today is included.
test.each([
  ['personal', ['cancelled']],
  ['active', ['expected', 'twice', 'cancelled']],
  ['today', ['expected', 'twice', 'paused']],
  ['notYet', ['expected']],
] as const)('the audience %s', (audience, expected) => {
  const clients = [
    ...['expected', 'twice', 'cancelled'].map((id) => aClient({ id })),
    ...(['paused', 'archived'] as const).map((status) => aClient({ id: status, status })),
  ];
  // The rows are deliberately out of the clients' order, which the result must keep, and one
  // client has two sessions but may be listed once. A cancelled session does not count as training
  // today, and one done session is enough to leave the notYet audience.
  const today = [
    ['archived', 'planned'],
    ['paused', 'solo'],
    ['twice', 'done'],
    ['twice', 'planned'],
    ['cancelled', 'cancelled'],
    ['expected', 'planned'],
  ] as const;
  const sessions = [
    ...today.map(([clientId, status]) => aSession({ clientId, status, date: '2026-03-20' })),
    aSession({ clientId: 'expected', status: 'done', date: '2026-03-19' }),
  ];
  const picked = new Set(['cancelled', 'archived']);
  expect(ids(broadcastRecipients(audience, clients, sessions, '2026-03-20', picked))).toEqual(expected);
});

test('a poll is sent trimmed and without its empty options', () => {
  expect(validatePoll(' Когда? ', ['а ', ' ', 'б'], false)).toEqual({
    question: 'Когда?',
    options: ['а', 'б'],
    allowOwn: false,
  });
  // The largest poll allowed: 500 characters in the question, 100 in an option, and five options.
  expect(validatePoll('в'.repeat(500), ['а'.repeat(100), ...'бвгд'], true)).not.toBeNull();
});

// Each case breaks one rule, the lengths by a single character. Blank options do not count towards
// the two required, and «Да» equals «да » once case and outer spaces are ignored.
test.each([
  ['no question', ' ', ['а', 'б']],
  ['a long question', 'в'.repeat(501), ['а', 'б']],
  ['one option', '?', ['а', '']],
  ['six options', '?', [...'абвгде']],
  ['two equal options', '?', ['Да', 'нет', 'да ']],
  ['a long option', '?', ['а'.repeat(101), 'б']],
])('a poll with %s is not sent', (_, question, options) => {
  expect(validatePoll(question, options, true)).toBeNull();
});

// Both limits include their last hour: 14 days exactly is still shown, an hour more is not. An
// answer replaces the two weeks by a day of its own, so a poll of 20 days ago answered 23 hours
// ago stays, while one of 30 hours ago answered 25 hours ago is gone.
test('a client sees a poll for two weeks, or for a day after his answer, and an announcement for a week', () => {
  const polls = [
    aPoll('old', { createdAt: hoursAgo(14 * 24 + 1) }),
    aPoll('answered late', { createdAt: hoursAgo(20 * 24), answeredAt: hoursAgo(23) }),
    aPoll('answered yesterday', { createdAt: hoursAgo(30), answeredAt: hoursAgo(25) }),
    aPoll('open', { createdAt: hoursAgo(14 * 24) }),
  ];
  expect(ids(visibleClientPolls(polls, now))).toEqual(['open', 'answered late']);
  // A week is 168 hours, so 169 is the first to drop out; the rest come newest first.
  const announcements = [169, 168, 1].map((hours) => ({
    id: `${hours}`,
    clientId: 'c',
    body: '',
    createdAt: hoursAgo(hours),
  }));
  expect(ids(recentAnnouncements(announcements, now))).toEqual(['1', '168']);
});

test('answers are summed up by poll, the newest poll first', () => {
  const answeredAt = hoursAgo(0);
  const first = aPoll('anna', { choice: 0, answeredAt });
  // Three records belong to poll p and one to q. Two of p are younger than q, but the one sent 3
  // hours ago places p after q.
  const [newer, older] = summarizePolls([
    first,
    aPoll('boris', { ownText: 'Днём', answeredAt }),
    aPoll('vera', { createdAt: hoursAgo(3) }),
    aPoll('anna', { pollId: 'q', createdAt: hoursAgo(2) }),
  ]);
  expect(newer).toMatchObject({ pollId: 'q', answered: 0, waiting: ['anna'] });
  // An answer in the client's own words counts as answered without adding to any option, and
  // options nobody chose keep an empty list.
  expect(older).toMatchObject({
    total: 3,
    answered: 2,
    byOption: [{ option: 'Утром', clientIds: ['anna'] }, { clientIds: [] }],
    own: [{ clientId: 'boris', text: 'Днём' }],
    waiting: ['vera'],
  });
  expect(pollAnswerText(first, { choice: 0 })).toBe('📊 Ответ на опрос «Когда?»: «Утром»');
});
