import { expect, it } from 'vitest';
import { bodyScaleModel } from './bodyScale';
import { fatMassNormKg, metricNormBand, normStatus } from './norms';

it('a norm that begins at the lowest value has no zone under it', () => {
  const scale = bodyScaleModel('visceralFatLevel', { value: 5, norm: metricNormBand('visceralFatLevel', null) });
  expect(scale?.segments.map(({ tone }) => tone)).toEqual(['good', 'bad']);
  expect(scale?.edges.map(({ text }) => text)).toEqual(['9']);
});

it('the weight is judged by the body mass index, whose threshold belongs to the zone above', () => {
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
  const scale = bodyScaleModel('muscleMassKg', { value, goal, start: 25 });
  expect(scale?.segments.map(({ tone, width }) => [tone, width])).toEqual(bar);
});

it.each([
  [28, 'female', { text: 'В норме · 12,6–19,6 кг', tone: 'good' }],
  [28.04, 'female', { text: 'Выше нормы · 12,6–19,6 кг', tone: 'bad' }],
  [9, 'male', { text: 'Ниже нормы · 7,0–14,0 кг', tone: 'warn' }],
  [28, undefined, null],
])('%d percent of 70 kg as the fat mass of a %s', (fatPercent, gender, status) => {
  const norm = fatMassNormKg({ weightKg: 70, fatPercent }, gender);
  expect(norm && normStatus(norm)).toEqual(status);
});
