/*
 * Runs short made-up series through the chart model, its labels and its curve, and checks the
 * results that a reader of the chart would see. The helpers build points with ids p0, p1 and so
 * on, at equal steps from one start date, and merge overrides into a minimal input. The expected
 * grid numbers follow from the padding and rounding of the value range, so a change there shows up
 * here first.
 */
import { assert, expect, it } from 'vitest';
import { addDays } from '@/core/dates/localDate';
import { fatMassNormKg, metricNormBand } from '@/model/body/norms';
import type { ChartInput } from './chartInput';
import { monthTickLabels, placeChartLabels } from './chartLabels';
import { metricChartModel } from './chartModel';
import { sampleCurve } from './smoothCurve';

const metric = { key: 'fatPercent', title: 'Жир', unit: '%', digits: 1 };
/**
 * With daysApart 0 the points share one date and differ only by id.
 */
const series = (values: readonly number[], daysApart = 30) =>
  values.map((value, index) => ({
    analysis: { id: `p${index}`, measuredOn: addDays('2026-01-01', index * daysApart) },
    value,
  }));
const chart = (values: readonly number[], more: Partial<ChartInput> = {}) =>
  metricChartModel({ points: series(values), metric, ...more });
const norm = metricNormBand('fatPercent', 'female');

// Each row lists the top, middle and bottom label. In the norm row 18 and 28 gain a strip of 1 on
// each side, giving 17 to 29; padding by 15 % of 12 then gives 15.2 to 30.8.
it.each<[string, number[], Partial<ChartInput>, string[]]>([
  ['nothing', [], {}, ['1,0', '0,5', '0,0']],
  ['equal values', [70, 70], {}, ['71,0', '70,0', '69,0']],
  ['a round grid', [70.2, 71.8], { roundGrid: true }, ['72', '71', '70']],
  ['a round grid of whole numbers', [3, 4], { roundGrid: true, metric: { ...metric, digits: 0 } }, ['5', '4', '3']],
  [
    'a round grid and a goal',
    [60, 67.5],
    { roundGrid: true, goal: { value: 100, direction: 'up' } },
    ['100', '80', '60'],
  ],
  ['a norm', [20, 24], { norm }, ['30,8', '23,0', '15,2']],
  ['a goal', [30, 26], { goal: { value: 20, direction: 'down' } }, ['31,8', '24,0', '16,2']],
  ['a second series alone', [], { second: series([30, 40]) }, ['41,5', '35,0', '28,5']],
])('the grid of %s', (_, values, more, labels) => {
  expect(chart(values, more).grid.map(({ label }) => label)).toEqual(labels);
});

it('points of one day are spread evenly, and the curve never overshoots them', () => {
  const { points } = chart([], { points: series([1, 9, 10], 0) });
  expect(points.map(({ x }) => x)).toEqual([10, 155, 300]);
  // The largest value has the smallest height, so no sample may rise above the last point.
  expect(Math.min(...sampleCurve(points).map(({ y }) => y))).toBeCloseTo(points[2]?.y ?? 0);
});

it('on a timeline the line breaks where a value is missing', () => {
  const timeline = series([1, 2, 3, 4, 5]);
  // Removing the third of five records leaves two runs of two points, and each run starts with its
  // own M.
  expect(chart([], { timeline, points: timeline.toSpliced(2, 1) }).linePath.match(/M/g)).toHaveLength(2);
});

it('norms of single points are used only when every point has one', () => {
  const own = fatMassNormKg({ weightKg: 70, fatPercent: 30 }, 'female');
  assert(own);
  const pointNorms = new Map([['p0', own]]);
  expect(chart([21], { pointNorms }).points).toMatchObject([{ zone: 'above', tone: 'bad' }]);
  // The second point has no norm of its own and the input has no common one, so no band is drawn.
  expect(chart([21, 20], { pointNorms }).bands).toEqual([]);
});

it('a label steps aside from the line, and is left out of a thin band', () => {
  const { goal, zones } = placeChartLabels(chart([23, 34, 36], { norm, goal: { value: 22, direction: 'down' } }));
  expect(goal).toMatchObject({ text: 'цель 22 %', anchor: 'end' });
  expect(zones.map(({ text }) => text)).toEqual(['норма 18–28 %', 'выше нормы', 'ниже нормы']);
  // Values this far above the norm stretch the range to about 73, of which the normal band gets
  // only 10, too thin for a name.
  expect(placeChartLabels(chart([60, 69], { norm })).zones.map(({ zone }) => zone)).not.toContain('normal');
});

it('years of months keep the first tick and the last, and no two touch', () => {
  const ticks = monthTickLabels(chart([], { points: series(Array(200).fill(1), 7) }).entries, 0);
  expect([ticks[0]?.text, ticks.at(-1)?.text]).toEqual(['янв', 'окт']);
  // 21.6 is the estimated width of three letters; the -30 stands in for a tick before the first,
  // so that the first passes.
  expect(ticks.every(({ x }, index) => x - (ticks[index - 1]?.x ?? -30) > 21.6)).toBe(true);
});
