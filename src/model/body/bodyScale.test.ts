/*
 * Checks the bars that bodyScaleModel builds from a norm, a body mass index or a way to a goal. It
 * then checks how the chart and the standing settle the direction and start of that way, and how a
 * fat mass is judged at the limits of its norm.
 */
import { expect, it } from 'vitest';
import { anAnalysis } from '@/model/testing/samples';
import { bodyScaleModel } from './bodyScale';
import { compositionChart, compositionStanding } from './metricOverview';
import { fatMassNormKg, metricNormBand, normStatus } from './norms';

it('a norm that begins at the lowest value has no zone under it', () => {
  // The metric's min is 1; normScale drops the lower zone and its edge when the norm's lo is not
  // above that.
  const scale = bodyScaleModel('visceralFatLevel', { value: 5, norm: metricNormBand('visceralFatLevel', null) });
  expect(scale?.segments.map(({ tone }) => tone)).toEqual(['good', 'bad']);
  expect(scale?.edges.map(({ text }) => text)).toEqual(['9']);
});

it('the weight is judged by the body mass index, whose threshold belongs to the zone above', () => {
  // One index point is 80 / 25 = 3.2 kg, so the thresholds lie at 59.2, 80 and 96 kg. The margin
  // is 6.5 × 3.2 / 2 = 10.4 kg, and the bar runs from 40 − 10.4 = 29.6 to 106.4.
  const scale = bodyScaleModel('weightKg', { value: 80, bmi: 25, goal: 40 });
  expect(scale?.edges.map(({ text }) => text)).toEqual(['59,2', '80', '96']);
  expect(scale?.status).toEqual({ text: 'Избыток веса · по ИМТ', tone: 'warn' });
  expect(scale?.goal?.at).toBeCloseTo(10.4 / 76.8);
});

it.each([
  [
    27,
    30,
    [
      ['progress', 0.4],
      ['rest', 0.6],
    ],
  ],
  [31, 30, [['progress', 1]]],
  [27, 25, undefined],
])('from 25 kg of muscle, %d on the way to %d', (value, goal, bar) => {
  // 27 gives 2 / 5 = 0.4; 31 gives 1.2, clamped to 1, and the empty rest is filtered out. A goal
  // equal to the start gives null, as the share would divide by zero.
  const scale = bodyScaleModel('muscleMassKg', { value, goal, start: 25 });
  expect(scale?.segments.map(({ tone, width }) => [tone, width])).toEqual(bar);
});

it('who has turned round after 70 kg is on a new way, up to 75', () => {
  const kilos = { '2026-01-10': 80, '2026-02-10': 70, '2026-03-10': 71 };
  const analyses = Object.entries(kilos).map(([measuredOn, weightKg]) => anAnalysis({ measuredOn, weightKg }));
  const way = (value: number) => {
    const goal = { clientId: 'c1', metric: 'weightKg', value, updatedAt: '2026-03-01T10:00:00Z' } as const;
    const data = { analyses, goals: [goal], gender: null };
    const { scale } = compositionStanding(data, 'weightKg', anAnalysis({ weightKg: 71 }));
    return [compositionChart(data, 'weightKg').goal?.direction, scale?.ends?.start, scale?.now.at];
  };
  // 75 lies below the first 80 but above the later 70, so the way starts at 70: 1 / 5 = 0.2. 68
  // lies below both, so the way starts at 80: 9 / 12 = 0.75.
  expect(way(75)).toEqual(['up', 'старт 70 кг', 0.2]);
  expect(way(68)).toEqual(['down', 'старт 80 кг', 0.75]);
});

it.each([
  [28, 'female', { text: 'В норме · 12,6–19,6 кг', tone: 'good' }],
  [28.04, 'female', { text: 'Выше нормы · 12,6–19,6 кг', tone: 'bad' }],
  [9, 'male', { text: 'Ниже нормы · 7,0–14,0 кг', tone: 'warn' }],
  [28, undefined, null],
])('%d percent of 70 kg as the fat mass of a %s', (fatPercent, gender, status) => {
  // 28 % of 70 kg is 19.6, the limit itself, and still good. 28.04 % is 19.628, above the norm
  // though it rounds to 19.6, so the mass must be judged unrounded.
  const norm = fatMassNormKg({ weightKg: 70, fatPercent }, gender);
  expect(norm && normStatus(norm)).toEqual(status);
});
