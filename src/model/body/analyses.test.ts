/*
 * Pins down the rules for body records through plain function calls: metric definitions and
 * deltas, the order and summary of analyses, chart periods, and the merge of what clients add. The
 * records shared by a describe block are built once, so a function that changed its arguments
 * could disturb the tests after it. Several lists are passed newest first on purpose, which shows
 * that the function under test does its own sorting. Where `toBe` compares arrays, the identity of
 * the result is part of the contract, not just its content.
 */
import { describe, expect, it } from 'vitest';
import { BODY_METRIC_KEYS, BODY_SEGMENT_KEYS, MEASUREMENT_KEYS } from '@/model/records/body';
import { aMeasurement, anAnalysis } from '@/model/testing/samples';
import {
  analysisSummaryLine,
  applyAnalysisForm,
  isBodyCompositionDue,
  latestBodySummary,
  previousAnalysis,
} from './analyses';
import { filterBodySeriesByPeriod, measurementPeriodText } from './bodyPeriods';
import {
  bodyRecordPermissions,
  markBodyRecordsSeen,
  mergeClientBodyRecords,
  sortBodyRecords,
  unseenClientBodyRecords,
} from './bodyRecords';
import {
  analysisMetricDelta,
  BODY_COMPOSITION_METRICS,
  bodyMetricDefinition,
  bodyMetricPoints,
  getBodyCompositionMetric,
} from './compositionMetrics';
import { MEASUREMENT_METRICS } from './measurementMetrics';
import { formatBodyMetricDelta } from './metric';
import { BODY_SEGMENT_METRICS, bodyMetricSeries, segmentZonesOfAnalysis } from './segments';

describe('metrics', () => {
  it('has a definition for every field of the records', () => {
    expect(BODY_COMPOSITION_METRICS.map(({ key }) => key)).toEqual(BODY_METRIC_KEYS);
    expect(BODY_SEGMENT_METRICS.map(({ key }) => key)).toEqual(BODY_SEGMENT_KEYS);
    expect(MEASUREMENT_METRICS.map(({ key }) => key)).toEqual(MEASUREMENT_KEYS);
    // The order was just tied to the segment keys, so index 8 names one fixed segment; a
    // reordering of the keys has to be followed here.
    expect(BODY_SEGMENT_METRICS[8]).toMatchObject({ column: 'fat_left_leg_kg', title: 'Левая нога · жир' });
  });

  it('derives the fat mass and never takes it for a stored metric', () => {
    // 80 kg at 25 % gives 20 kg of fat. The second record has no fat percentage, so it yields no
    // point at all instead of a zero or a gap.
    const points = bodyMetricPoints([{ weightKg: 80, fatPercent: 25 }, { weightKg: 80 }], 'fatMassKg');
    expect(points.map(({ value }) => value)).toEqual([20]);
    expect(() => getBodyCompositionMetric('fatMassKg')).toThrow('Неизвестный показатель состава тела: fatMassKg');
  });

  // The sign alone does not decide the tone: losing fat is good, losing muscle is bad, and a
  // change of weight is neutral. 25 to 24.96 is a real drop of 0.04, but it shows as 0,0 and so
  // counts as neutral. Fat mass goes from 80 × 25 % = 20 to 84 × 25 % = 21, hence +1,0.
  it.each([
    ['fatPercent', { fatPercent: 24.3 }, '−0,7', 'good'],
    ['fatPercent', { fatPercent: 24.96 }, '0,0', 'neutral'],
    ['muscleMassKg', { muscleMassKg: 29 }, '−1,0', 'bad'],
    ['weightKg', { weightKg: 84 }, '+4,0', 'neutral'],
    ['fatMassKg', { weightKg: 84, fatPercent: 25 }, '+1,0', 'bad'],
    ['bmi', { bmi: 25 }, null, undefined],
  ] as const)('%s changing to %j is %s', (key, later, text, tone) => {
    const metric = bodyMetricDefinition(key);
    const delta = analysisMetricDelta(metric, { fatPercent: 25, weightKg: 80, muscleMassKg: 30 }, later);
    // The earlier values name no body mass index, so the last row has no delta: the text is then
    // null and the tone undefined.
    expect([delta && formatBodyMetricDelta(metric, delta.value), delta?.tone]).toEqual([text, tone]);
  });
});

describe('analyses', () => {
  // The values are picked for edges: 81 kg at an index of 25 gives a height of 180 cm, and 300.01
  // lies just above the largest valid segment mass, which the evening's 300 just meets.
  const morning = anAnalysis({ id: 'morning', weightKg: 81, bmi: 25, leanTrunkKg: 25.1, leanLeftArmKg: 300.01 });
  const evening = anAnalysis({
    id: 'evening',
    createdAt: '2026-03-01T18:00:00.000Z',
    fatPercent: 20,
    leanTrunkKg: 25.35,
    leanLeftArmKg: 300,
  });

  it('orders those of one day by their entry', () => {
    const sorted = sortBodyRecords([evening, morning]);
    // Without a second argument the newest record is meant, so the evening yields the morning. The
    // morning is the first one and has nothing before it.
    expect([previousAnalysis(sorted), previousAnalysis(sorted, morning)]).toEqual([morning, null]);
  });

  it('takes height and weight from the newest record that has them, the rest from the newest that names fat or muscles', () => {
    const measured = (measuredOn: string) =>
      latestBodySummary([evening, morning], [aMeasurement({ measuredOn, weightKg: 79 })]);
    // A tape measurement of the day before loses to the analysis's 81 kg, one of the day after
    // wins with 79.
    expect([measured('2026-02-28').weightKg, measured('2026-03-02').weightKg]).toEqual([81, 79]);
    // The evening supplies the fat percentage but no weight, the morning the weight and the
    // height. Fat mass stays null because 20 % and 81 kg come from different analyses.
    expect(latestBodySummary([evening, morning], [])).toEqual({
      heightCm: 180,
      weightKg: 81,
      fatPercent: 20,
      fatMassKg: null,
      muscleMassKg: null,
    });
    const analysis = anAnalysis({ weightKg: 72, fatPercent: 25 });
    const newer = aMeasurement({ measuredOn: '2026-03-09', weightKg: 70 });
    // 72 kg × 25 % = 18 kg. Once the tape gives a newer weight of 70, the mass no longer belongs
    // to the weight shown and is dropped.
    expect([[], [newer]].map((tape) => latestBodySummary([analysis], tape).fatMassKg)).toEqual([18, null]);
    // The same holds when the newer weight comes from an analysis without fat or muscles: the
    // percentage is still taken from the older one.
    const weighed = anAnalysis({ measuredOn: '2026-03-09', weightKg: 70 });
    expect(latestBodySummary([analysis, weighed], [])).toMatchObject({ weightKg: 70, fatPercent: 25, fatMassKg: null });
  });

  it('shows valid segments against the analysis before', () => {
    // An id that no analysis has falls back to the newest, here the evening. The left arm has no
    // delta because the morning's 300.01 is not valid, and the trunk's is 25.35 − 25.1.
    const { zones } = segmentZonesOfAnalysis([evening, morning], 'unknown', 'lean');
    expect(zones.slice(0, 3)).toMatchObject([
      { position: 'right-arm', value: null, delta: null },
      { position: 'left-arm', value: 300, delta: null },
      { position: 'trunk', value: 25.35, delta: 0.25 },
    ]);
    expect(bodyMetricSeries([evening, morning], 'leanLeftArmKg')).toEqual([{ analysis: evening, value: 300 }]);
  });

  it('removes what a form left empty, but segments only when the form has them', () => {
    const stored = anAnalysis({ bmi: 25, leanTrunkKg: 25, pdfPath: 'a.pdf' });
    const form = { measuredOn: '2026-03-02', device: ' Весы ', weightKg: 80, pdfPath: '' };
    const saved = anAnalysis({ measuredOn: '2026-03-02', device: 'Весы', weightKg: 80, pdfPath: 'a.pdf' });
    // The strict comparison also fails on keys that are present but undefined, so the emptied
    // index must be gone from the record. The empty path of the form leaves the stored PDF in
    // place.
    expect(applyAnalysisForm(stored, form)).toStrictEqual({ ...saved, leanTrunkKg: 25 });
    // With a segment part, the trunk's lean mass goes because the form does not name it, and the
    // −1 is discarded as invalid.
    expect(applyAnalysisForm(stored, { ...form, segments: { fatTrunkKg: -1 } })).toStrictEqual(saved);
    expect(analysisSummaryLine({ ...saved, fatPercent: 24.3 })).toBe('Весы · вес 80,0 кг · жир 24,3 %');
  });

  // The seventh is the last day of the reminder and the eighth is past it. The last row has the
  // same month as the analysis but another year, so it is due again.
  it.each([
    ['2026-03-07', false],
    ['2026-04-07', true],
    ['2026-04-08', false],
    ['2027-03-01', true],
  ])('on %s a new one is due: %s', (today, due) => {
    expect(isBodyCompositionDue([morning], today)).toBe(due);
  });
});

describe('periods', () => {
  // Three months before 20 April is 20 January, and that day itself still counts. Three months
  // before 31 May would be 31 February, which runs over to 3 March, so 2 March falls out.
  it.each([
    [['2025-01-15', '2025-01-20', '2025-04-20'], 3, 2],
    [['2025-03-02', '2025-03-03', '2025-05-31'], 3, 2],
    [['2020-01-01', '2025-04-20'], null, 2],
  ])('of %j, %s months keep the last %s', (dates, months, kept) => {
    const points = dates.map((measuredOn) => ({ analysis: { measuredOn } }));
    expect(filterBodySeriesByPeriod(points, months)).toEqual(points.slice(-kept));
  });

  // From 31 January to 29 February is not yet a whole month, so it is told in days. The 21 days
  // check the singular form that Russian uses after 21.
  it.each([
    ['2024-01-31', '2024-02-29', 'За 29 дней — с 31\u00a0января по 29\u00a0февраля'],
    ['2024-01-15', '2024-03-15', 'За 2 месяца — с 15\u00a0января по 15\u00a0марта'],
    ['2024-03-11', '2024-04-01', 'За 21 день — с 11\u00a0марта по 1\u00a0апреля'],
  ])('names the span from %s to %s', (earlier, later, text) => {
    expect(measurementPeriodText(earlier, later)).toBe(text);
  });
});

describe('records that a client added', () => {
  const coachs = anAnalysis();
  const own = anAnalysis({ id: 'own', addedBy: 'client' });

  it('lets him remove only those, and edit none', () => {
    expect(bodyRecordPermissions('client', own)).toEqual({ edit: false, remove: true });
    expect(bodyRecordPermissions('client', coachs)).toEqual({ edit: false, remove: false });
    expect(bodyRecordPermissions('coach', own)).toEqual({ edit: true, remove: true });
  });

  it('are marked as seen once', () => {
    expect(unseenClientBodyRecords([coachs, own], 'c1')).toEqual([own]);
    const seen = markBodyRecordsSeen([coachs, own], [coachs.id, own.id], 'first');
    // The coach's id is passed too, yet his record stays without a mark: only records added by the
    // client can be unseen.
    expect(seen).toEqual([coachs, { ...own, coachSeenAt: 'first' }]);
    // A second marking keeps the first moment and returns the very same array, so callers can tell
    // by identity that nothing changed.
    expect(markBodyRecordsSeen(seen, [own.id], 'second')).toBe(seen);
  });

  it("follow the server, while the coach's stay", () => {
    const current = [own, coachs];
    // An equal copy from the server does not count as a change, and the server's differing version
    // of the coach's record is ignored, so the current array itself comes back.
    expect(mergeClientBodyRecords(current, [{ ...own }, { ...coachs, bmi: 30 }])).toBe(current);
    // A changed record is placed after the coach's, so the merged list is not in its former order
    // and needs sorting before it is shown by date.
    expect(mergeClientBodyRecords(current, [{ ...own, bmi: 30 }])).toEqual([coachs, { ...own, bmi: 30 }]);
    expect(mergeClientBodyRecords(current, [])).toEqual([coachs]);
  });
});
