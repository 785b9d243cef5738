/*
 * Checks achievements from a written training log to the words on the medal. Most cases build a
 * log from lines of date, exercise and sets, evaluate it as of a chosen day, and compare the
 * level, date, caption and remaining steps together. The later cases feed body records and goals
 * straight into the body context, and the last one follows the seen marks from one announcement to
 * the next. Days are passed in as text, so no case depends on the clock.
 */
import { assert, expect, it } from 'vitest';
import { addDays } from '@/core/dates/localDate';
import { trainingLog } from '@/model/testing/progress';
import { aMeasurement, anAnalysis } from '@/model/testing/samples';
import type { AchievementId } from './achievementRules';
import { achievementStep, closestAchievements } from './achievementSteps';
import { achievementCard } from './achievementTexts';
import { bodyProgressContext } from './bodyProgressContext';
import { evaluateAchievements } from './evaluateAchievements';
import { pickNewAchievement } from './newAchievements';

/**
 * Runs one log through the whole chain as of one day. By default the body weight is unknown, so
 * the three lifts against it are missing from the list, and no goal exists.
 */
function after(lines: readonly string[], today: string, bodyWeightKg: number | null = null) {
  const { log, list } = trainingLog(...lines);
  const all = evaluateAchievements(log, list, { bodyWeightKg, goalReachedOn: null, goalText: null }, today);
  function one(id: AchievementId) {
    const achievement = all.find((candidate) => candidate.id === id);
    // Fails the test at once when an id is not listed, and narrows the type for the spreads below.
    assert(achievement);
    return {
      ...achievement,
      ...achievementCard(achievement, today),
      sub: achievementStep(achievement, log, today)?.sub,
    };
  }
  return { all, one, closest: closestAchievements(all, log, today).map(({ title }) => title) };
}

/** One workout on each Monday from 5 January. */
const weekly = (weeks: number) =>
  Array.from({ length: weeks }, (_, week) => `${addDays('2026-01-05', 7 * week)} bi-squat 50x8`);

// Nine Mondays run from 5 January to 2 March. Each workout lifts 50 × 8 = 400 kg, so the third, on
// 19 January, passes 1 t with 1.2 t, and all nine make 3.6 t.
it('a level not yet reached shows the way to it, at the client’s own pace', () => {
  const { one, closest } = after(weekly(9), '2026-03-03');
  expect(one('workouts')).toMatchObject({ earned: false, badge: '10', caption: '9 / 10', progress: 0.9 });
  expect(one('workouts').sub).toBe('9 из 10 · осталось 1 — около недели в вашем темпе');
  expect(one('tonnage')).toMatchObject({ level: 1, earnedOn: '2026-01-19', sub: '3,6 из 10 т' });
  expect(closest).toEqual(['Тренировки: 10', 'Недели подряд: 12', '100 кг']);
});

// The pace is counted over the time since the first workout, not over a fixed longer window. One
// workout in the first week leaves 9 weeks, three in a week leave a little over 2, and two in four
// weeks leave 16, about 4 months.
it.each([
  [['2026-01-05'], '2026-01-05', '1 из 10 · осталось 9 — около двух месяцев в вашем темпе'],
  [['2026-01-05', '2026-01-07', '2026-01-09'], '2026-01-11', '3 из 10 · осталось 7 — около двух недель в вашем темпе'],
  [['2026-01-05', '2026-01-19'], '2026-02-02', '2 из 10 · осталось 8 — около 4 месяцев в вашем темпе'],
])('a beginner’s pace is that of the weeks since his first workout: %j', (dates, today, sub) => {
  const lines = dates.map((date) => `${date} bi-squat 50x8`);
  expect(after(lines, today).one('workouts').sub).toBe(sub);
});

// The ten-week run reaches its eighth week on 23 February and ends with the week of 9 March. After
// two empty weeks the run in progress is 1, but the level and its date still come from the longer
// run, and so does the next target, 12.
it('the best run of weeks is kept after a break, and the next one starts anew', () => {
  expect(after([...weekly(10), '2026-03-30 bi-squat 50x8'], '2026-03-31').one('weeks')).toMatchObject({
    level: 8,
    earnedOn: '2026-02-23',
    sub: '1 из 12 недель подряд · ещё 11 недель без пропуска',
  });
});

// The noun has to agree with the target, not with the count so far: 1 takes «рекорда» and 4 takes
// «недель».
it('the first levels are counted in the words that follow «из»', () => {
  const { one } = after(weekly(1), '2026-01-06');
  expect([one('weeks').sub, one('records').sub]).toEqual([
    '1 из 4 недель подряд · ещё 3 недели без пропуска',
    '0 из 1 рекорда',
  ]);
});

// February has no day 31, so the level is dated 28 February, yet it is not granted while that day
// is still today.
it('a month from 31 January is whole on 1 March', () => {
  const earnedOn = (today: string) => after(['2026-01-31 bi-squat 50x8'], today).one('months').earnedOn;
  expect([earnedOn('2026-02-28'), earnedOn('2026-03-01')]).toEqual([null, '2026-02-28']);
});

it('lifts are held against the body weight only when it is known', () => {
  const lines = ['2026-01-05 bi-deadlift 50x5', '2026-02-02 bi-deadlift 100x1', '2026-02-02 bi-assisted-pullup 5x5'];
  expect(after(lines, '2026-03-01').all).toHaveLength(10);
  const { all, one } = after(lines, '2026-03-01', 72.4);
  expect(one('deadlift-1-5').sub).toBe('100 / 108,6 кг · 92\u00a0% пути');
  expect(all.filter(({ earnedOn }) => earnedOn === '2026-02-02').map(({ id }) => id)).toEqual([
    'records',
    'club-100',
    'double',
  ]);
});

// 79 / 40 = 1.975, which ordinary rounding to tenths would show as the target itself.
it('nothing reads as reached before it is', () => {
  const { one } = after(['2026-01-05 bi-squat 40x5', '2026-02-02 bi-squat 79x1'], '2026-03-01');
  expect(one('double')).toMatchObject({ earned: false, caption: '×1,9 / ×2' });
});

// The 19 % of January lies before the goal was set and 21 % is above it, so only 20 % on 10 March
// counts. With no records both goals are named, the newer first; once one is reached the other is
// dropped. Of two weights on the same day, the one from the analysis is taken.
it('a goal is reached only by what was measured after it was set, and is then named alone', () => {
  const analyses = [
    ['2026-01-10', 19],
    ['2026-02-10', 21],
    ['2026-03-10', 20],
  ] as const;
  const goal = { clientId: 'c1', metric: 'fatPercent', value: 20, updatedAt: '2026-02-01T10:00:00Z' } as const;
  const goals = [goal, { ...goal, metric: 'bmi', value: 22.5, updatedAt: '2026-02-02T10:00:00Z' }] as const;
  expect(bodyProgressContext([], [], goals).goalText).toBe('ИМТ 22,5, жир 20\u00a0%');
  expect(
    bodyProgressContext(
      analyses.map(([measuredOn, fatPercent]) => anAnalysis({ measuredOn, fatPercent, weightKg: 70 })),
      [aMeasurement({ measuredOn: '2026-03-10', weightKg: 68 })],
      goals,
    ),
  ).toEqual({ bodyWeightKg: 70, goalReachedOn: '2026-03-10', goalText: 'жир 20\u00a0%' });
});

// Whether 75 kg means losing or gaining depends on the weight before the goal was set. The records
// are created at 09:00, so a goal of 10 February set at 10:00 starts from 70 and waits for the
// rise, while one set at 08:00 starts from 80 and is met that same day.
it.each([
  ['2026-03-01T10:00:00Z', 75, '2026-04-10'],
  ['2026-03-01T10:00:00Z', 65, null],
  ['2026-02-10T10:00:00Z', 75, '2026-04-10'],
  ['2026-02-10T08:00:00Z', 75, '2026-02-10'],
  ['2026-01-01T10:00:00Z', 75, '2026-02-10'],
])('from 80 to 70 kg, then up again: a goal set at %s of %s kg is reached on %s', (updatedAt, value, reachedOn) => {
  const analyses = [
    ['2026-01-10', 80],
    ['2026-02-10', 70],
    ['2026-03-10', 70.6],
    ['2026-04-10', 75],
  ] as const;
  const goal = { clientId: 'c1', metric: 'weightKg', value, updatedAt } as const;
  const records = analyses.map(([measuredOn, weightKg]) =>
    anAnalysis({ measuredOn, weightKg, createdAt: `${measuredOn}T09:00:00Z` }),
  );
  expect(bodyProgressContext(records, [], [goal]).goalReachedOn).toBe(reachedOn);
  // The same history split between analyses and measurements must give the same day, which holds
  // only if both kinds are merged before the search.
  const [first, ...later] = records;
  expect(bodyProgressContext(first ? [first] : [], later, [goal]).goalReachedOn).toBe(reachedOn);
});

// On 24 February the tonnage of 19 January is 36 days old, past the 30 days of news, so it is
// marked without being shown. The month reached on 5 February is still news but comes after the
// weeks, so it stays unmarked and is shown on the next call.
it('news are told one at a time; old ones, and all on a new device, pass in silence', () => {
  const { all } = after(weekly(8), '2026-02-24');
  expect(pickNewAchievement(all, null, '2026-02-24')).toEqual({
    show: null,
    seen: { weeks: 8, months: 1, tonnage: 1 },
  });
  const first = pickNewAchievement(all, { weeks: 4 }, '2026-02-24');
  expect([first.show?.id, first.seen]).toEqual(['weeks', { weeks: 8, tonnage: 1 }]);
  expect(pickNewAchievement(all, first.seen, '2026-02-24').show?.id).toBe('months');
});
