/*
 * Pins down how clients are ranked, how the rating is captioned and how a typed reward rule is
 * checked. One shared set of books serves both ranking tests, while the other tests build their
 * own rules. The expected texts are compared as they are shown, so a change of wording fails here
 * too.
 */
import { expect, it } from 'vitest';
import { aClient, aRewardRule, aSession, aState } from '@/model/testing/samples';
import { clientRating, ratingNote } from './clientRating';
import { checkRewardRule, rewardRuleForm } from './rewardRuleForm';

/**
 * Олег has held 3 hours, Вера and Яна 1 each, Анна none. The rule for place 4 is there for Анна,
 * who ranks fourth but must not be rewarded.
 */
const books = aState({
  clients: ['Яна', 'Вера', 'Анна', 'Олег'].map((name) => aClient({ id: name, name })),
  sessions: ['Олег', 'Олег', 'Олег', 'Яна', 'Вера'].map((clientId, i) =>
    aSession({ id: `se${i}`, clientId, status: 'done' }),
  ),
  rewardRules: [
    aRewardRule({ kind: 'month_place', threshold: 1 }),
    aRewardRule({ kind: 'month_place', threshold: 4 }),
    aRewardRule({ threshold: 2 }),
    aRewardRule({ threshold: 6 }),
  ],
});

// Two clients on place 2 push the next one to place 4. Вера comes before Яна by name, although the
// books list them the other way round.
it('equal hours share a place, and without hours no place is rewarded', () => {
  expect(
    clientRating('month', books, '2026-03-31').map(({ client, place, badge }) => [client.name, place, badge]),
  ).toEqual([
    ['Олег', 1, '1 место'],
    ['Вера', 2, null],
    ['Яна', 2, null],
    ['Анна', 4, null],
  ]);
});

// With 3 points Олег has reached the rule at 2 and is halfway to the one at 6; Вера has 1 point
// and lacks 1 of 2.
it('points show the reward that is reached and the way to the next', () => {
  expect(clientRating('points', books, '2026-03-31').slice(0, 2)).toMatchObject([
    { badge: 'награда', progress: 0.5 },
    { badge: null, note: expect.stringMatching(/^ещё 1\sч до награды$/) },
  ]);
});

// On the last day of March one day is left, because today counts.
it.each([
  ['month', [], 'Часы за месяц · до итогов 1 день'],
  ['month', [1, 2], 'Часы за месяц, награда — за 1 и 2 место · до итогов 1 день'],
  ['month', [1, 2, 3], 'Часы за месяц, награда — лучшим трём · до итогов 1 день'],
  ['points', [], 'Баллы — часы за всё время'],
] as const)('the rating by %s with rewards for the places %j names no other', (mode, places, note) => {
  const rules = places.map((threshold) => aRewardRule({ kind: 'month_place', threshold }));
  expect(ratingNote(mode, rules, '2026-03-31')).toBe(note);
});

// 10001 is one above the limit, and an empty threshold reads as 0. A friend rule ignores its empty
// threshold, so only the percent is at fault. The last case shows that a points threshold may
// repeat another's, and that a gift loses the percent left in the form.
it.each([
  [{ kind: 'points', threshold: '10001', reward: 'gift', percent: '' }, { field: 'threshold' }],
  [{ kind: 'points', threshold: '', reward: 'gift', percent: '' }, { field: 'threshold' }],
  [{ kind: 'month_place', threshold: '1', reward: 'gift', percent: '' }, { error: 'Награда за это место уже есть' }],
  [{ kind: 'friend', threshold: '', reward: 'discount', percent: '101' }, { field: 'percent' }],
  [{ kind: 'points', threshold: '1', reward: 'gift', percent: '15' }, { value: { threshold: 1, percent: null } }],
] as const)('a typed rule %o', (form, outcome) => {
  expect(checkRewardRule(form, [aRewardRule({ threshold: 1 })])).toMatchObject(outcome);
});

it('a new place rule starts on the first free place', () => {
  const taken = [1, 3].map((threshold) => aRewardRule({ threshold }));
  expect(rewardRuleForm('month_place', null, taken)).toMatchObject({ threshold: '2', reward: 'discount' });
});
