/*
 * Checks the chat from the building of a message to the finished thread: what may be sent, how
 * fetched messages merge into the local list, which ones count as unread, when a chat closes, and
 * how quotes and plans are shortened. Samples supply default records, and each case overrides only
 * what it is about. Times are mostly written as local and then converted, so that the expectations
 * about days don't depend on the machine's time zone.
 */
import { describe, expect, it } from 'vitest';
import type { ExerciseSnapshot, MessageAuthor } from '@/model/records/message';
import { aMessage, aSession } from '@/model/testing/samples';
import { chatExerciseFromPlan, formatExercisePlanShort } from './chatExercise';
import {
  buildWorkoutChatMessage,
  type ChatMessageInput,
  mergeWorkoutChatMessages,
  unreadClientMessages,
} from './chatMessages';
import { coachFirstName, lastChatMessagePreview, truncateQuote } from './chatTexts';
import { buildChatThread } from './chatThread';
import { chatLifeLabel } from './chatWindow';

const exercise: ExerciseSnapshot = { name: 'Жим', sets: 3, reps: '8-10', weight: 62.5, restSec: null };
/**
 * A date and time without an offset is parsed as local time. The day boundaries below therefore
 * fall at midnight in whatever zone the tests run.
 */
const local = (time: string) => new Date(`2026-03-${time}`).toISOString();

describe('messages', () => {
  const build = (author: MessageAuthor, input: Partial<ChatMessageInput>) =>
    buildWorkoutChatMessage({ sessionId: 'se1', body: '', ...input }, aSession(), author, 'wm1', aMessage().createdAt);

  // The limit is measured after trimming: 2000 letters between two blanks are 2002 characters as
  // typed and still pass, while 2001 letters fail.
  it.each<[string, MessageAuthor, Partial<ChatMessageInput>, boolean]>([
    ['blanks', 'coach', { body: ' \n ' }, false],
    ['2000 characters and blanks', 'coach', { body: ` ${'я'.repeat(2000)} ` }, true],
    ['2001 characters', 'coach', { body: 'я'.repeat(2001) }, false],
    ['another session', 'coach', { body: 'да', sessionId: 'se2' }, false],
    ['a card without words', 'coach', { kind: 'exercise', exercise }, true],
    ['a card without an exercise', 'coach', { kind: 'exercise', body: 'да' }, false],
    ['a card of the client', 'client', { kind: 'exercise', exercise }, false],
  ])('%s', (_, author, input, valid) => {
    expect(build(author, input) !== null).toBe(valid);
  });

  it('keeps the exercise that a question quotes', () => {
    const quote = { exerciseId: 'e1', exercise };
    // The strict comparison also counts keys that hold undefined, so optional fields that were not
    // given must be absent altogether.
    expect(build('client', { ...quote, body: ' Как? ' })).toStrictEqual(
      aMessage({ ...quote, author: 'client', body: 'Как?' }),
    );
  });

  it('merges new messages, read marks and the time of the server, and nothing else', () => {
    // Only this session is known, so the fetched message of se2 must be skipped.
    const known = new Set(['se1']);
    const read = aMessage({ id: 'read', createdAt: local('02T10:00'), readAt: local('02T11:00') });
    const current = [aMessage(), read];
    const { readAt: _, ...unread } = read;
    // The fetched copy has lost its read mark, and the local mark must survive. With nothing new
    // the very same array comes back, hence toBe: a caller can compare by identity.
    expect(mergeWorkoutChatMessages(current, [unread, aMessage({ sessionId: 'se2' })], known)).toBe(current);

    const readAt = local('03T10:00');
    const older = aMessage({ id: 'older', createdAt: '2026-02-01T09:00:00.000000+00:00' });
    // Three cases at once: a known message gains a read mark but keeps its own body, one already
    // read keeps its earlier mark, and an unknown one is added.
    const fetched = [aMessage({ body: 'другое', readAt }), { ...read, readAt }, older];
    expect(mergeWorkoutChatMessages(current, fetched, known)).toEqual([older, aMessage({ readAt }), read]);

    // The phone stamped 13:00 for what the server stored at 10:00. Had the local time been kept,
    // the answer of 10:05 would sort above its question.
    const fromFastPhone = aMessage({ id: 'fast', createdAt: local('02T13:00') });
    const stored = { ...fromFastPhone, createdAt: local('02T10:00') };
    const answer = aMessage({ id: 'answer', createdAt: local('02T10:05') });
    expect(mergeWorkoutChatMessages([fromFastPhone], [stored, answer], known)).toEqual([stored, answer]);
  });

  it('lists the unread of the other side and previews the last', () => {
    const first = aMessage({ author: 'client' });
    const second = { ...first, createdAt: local('02T10:00') };
    const card = aMessage({ kind: 'exercise', body: '', exercise, createdAt: local('03T10:00') });
    // Neither may leak in: one belongs to another session, the other to the same session but
    // another client. The second is also the newest of all, so a preview that ignored the client
    // would pick it.
    const others = [
      { ...first, sessionId: 'se2' },
      { ...card, clientId: 'c2', createdAt: local('04T10:00') },
    ];
    // Listed newest first, so that the expected order proves the sorting. The copy with a read
    // mark must not be counted.
    const messages = [card, second, first, { ...first, readAt: local('02T10:00') }, ...others];
    const labels = { coach: coachFirstName('  '), client: 'Вы' };
    expect(unreadClientMessages(messages, aSession())).toEqual([first, second]);
    expect(unreadClientMessages(messages, aSession({ clientId: 'c2' }))).toEqual([]);
    // The card has no words of its own, so the preview quotes the exercise's name; a blank coach
    // name falls back to «Тренер».
    expect(lastChatMessagePreview(messages, aSession(), labels)).toBe('Тренер: «Жим»');
    expect(lastChatMessagePreview(messages, aSession({ id: 'se3' }), labels)).toBeNull();
  });
});

// A chat closes three calendar days after the start, and the closing minute already counts as
// closed: 27 March 10:00 is open at 09:59 on the 30th and closed at 10:00. The March and October
// rows span the weekends when European clocks change, where counting 72 hours would be an hour
// off.
it.each([
  ['2026-03-27', '10:00', '2026-03-30T09:59', 'закроется 30 марта'],
  ['2026-03-27', '10:00', '2026-03-30T10:00', 'закрыт 30 марта'],
  ['2026-10-23', '10:00', '2026-10-26T09:59', 'закроется 26 октября'],
  ['2026-03-30', '', '2026-04-02T00:00', 'закрыт 2 апреля'],
])('the chat of %s %s at %s: %s', (date, time, now, label) => {
  expect(chatLifeLabel({ date, time }, new Date(now))).toBe(label);
});

// The limit includes the ellipsis. The first text fits its 7 once the blanks are collapsed. The
// second backs up to a whole word and drops the comma. In the third the only space is too far
// back, so the word is cut: 20 + 1 + 38 + 1 = 60. In the last each emoji takes two units of
// length, and a cut must not leave half of one.
it.each([
  ['  раз \n два ', 7, 'раз два'],
  ['колено болит, но терпимо', 16, 'колено болит…'],
  [`${'а'.repeat(20)} ${'б'.repeat(79)}`, 60, `${'а'.repeat(20)} ${'б'.repeat(38)}…`],
  ['ура💪💪', 5, 'ура…'],
])('shortens %j to %d', (text, limit, quote) => {
  expect(truncateQuote(text, limit)).toBe(quote);
});

it('puts a plan into one line', () => {
  const plans = [exercise, { ...exercise, sets: null, weight: 0 }, { ...exercise, reps: null, weight: null }];
  // A weight of 0 is shown and only null is left out. Sets without repetitions say nothing, so the
  // third plan is empty.
  expect(plans.map(formatExercisePlanShort)).toEqual(['3 × 8-10 · 62,5 кг', '8-10 · 0 кг', '']);
  // Planned sets without cardio change nothing: the row's own numbers are quoted.
  expect(chatExerciseFromPlan({ ...exercise, plannedSets: [{ reps: 8 }] })).toEqual(exercise);
  const cardio = chatExerciseFromPlan({
    ...exercise,
    plannedSets: [
      { reps: 0, cardio: {} },
      { reps: 0, cardio: {} },
    ],
  });
  expect(formatExercisePlanShort(cardio)).toBe('кардио, кардио');
});

describe('the thread', () => {
  const card = (id: string, time: string, weight: number | null) =>
    aMessage({ id, createdAt: local(time), exerciseId: 'e1', exercise: { ...exercise, weight } });
  // The later card comes first, so the thread has to sort them itself.
  const messages = [card('late', '05T00:01', 65), card('early', '04T23:59', 60)];
  const now = new Date('2026-03-05T12:00');
  const plan = (weight: number | null) => [{ exerciseId: 'e1', name: 'Жим лёжа', weight }];

  it('parts the days at local midnight and notes a changed plan under the last card', () => {
    // Two minutes apart, yet on different days. The note compares the plan's 67.5 with the 65 of
    // the last card, not the 60 of the first, and takes the name from the plan.
    expect(buildChatThread(messages, 'client', now, plan(67.5), 'late')).toMatchObject([
      { key: 'day-2026-03-04', label: 'Вчера' },
      { key: 'early', mine: false },
      { key: 'day-2026-03-05', label: 'Сегодня' },
      { key: 'unread' },
      { key: 'late' },
      { key: 'change-late', text: 'Сейчас в плане: Жим лёжа 67,5 кг (было 65)' },
    ]);
  });

  // There is no note when the weights agree or when either is unknown. The first card's 60 differs
  // from a plan of 65, so the first row also shows that only the last card counts.
  it.each([
    [65, 65],
    [65, null],
    [null, 70],
  ])('has no note for a card of %s and a plan of %s', (was, planned) => {
    const thread = buildChatThread(
      [card('a', '05T09:00', 60), card('b', '05T10:00', was)],
      'coach',
      now,
      plan(planned),
    );
    expect(thread.map(({ kind }) => kind)).toEqual(['day', 'message', 'message']);
  });
});
