/*
 * Turns a checked form into a stored analysis and answers what the screens ask of a client's
 * analyses: the latest figures, the one before, whether a new one is due, and a one-line summary.
 * Nothing here changes its arguments or keeps state. `latestBodySummary` sorts its input itself,
 * while `previousAnalysis` relies on a list that is already sorted oldest first. Missing figures
 * come out as null in the summary and are simply left out of the text line.
 */
import { splitLocalDate } from '@/core/dates/localDate';
import { patched } from '@/core/fields';
import { isFiniteNumber } from '@/core/narrow';
import { countWithPlural } from '@/core/text/plural';
import {
  BODY_METRIC_KEYS,
  BODY_SEGMENT_KEYS,
  type BodyCompositionAnalysis,
  type BodyMeasurement,
  type BodyMetricKey,
  type BodyRecord,
  type BodySegmentKey,
  type MeasuredValues,
} from '@/model/records/body';
import type { LocalDate } from '@/model/records/values';
import { latestWeight, sortBodyRecords } from './bodyRecords';
import { bodyMetricValue, getBodyCompositionMetric } from './compositionMetrics';
import { formatBodyMetricValue } from './metric';
import { isValidSegmentMass } from './segmentMass';

/** A checked analysis form. */
export interface BodyAnalysisInput extends MeasuredValues<BodyMetricKey> {
  readonly measuredOn: LocalDate;
  readonly device: string;
  /** Absent when the form has no segment part: the stored segments then stay. */
  readonly segments?: MeasuredValues<BodySegmentKey>;
  /**
   * Empty or absent keeps the stored path, so a form cannot remove a PDF this way.
   */
  readonly pdfPath?: string;
}

/**
 * The figures may come from different records, so they need not share a day; null means that no
 * suitable record names the figure.
 */
interface BodySummary {
  readonly heightCm: number | null;
  readonly weightKg: number | null;
  readonly fatPercent: number | null;
  readonly fatMassKg: number | null;
  readonly muscleMassKg: number | null;
}

/** The days at the start of a month in which the coach is reminded of a client's analysis. */
const ANALYSIS_DUE_DAYS = 7;

export function applyAnalysisForm(analysis: BodyCompositionAnalysis, form: BodyAnalysisInput): BodyCompositionAnalysis {
  // Holds an explicit undefined for each emptied field, because that is what makes `patched`
  // remove it. A key left out altogether, as the segments are without a segment part, keeps its
  // stored value.
  const values: { [Key in BodyMetricKey | BodySegmentKey]?: number | undefined } = {};
  for (const key of BODY_METRIC_KEYS) values[key] = isFiniteNumber(form[key]) ? form[key] : undefined;
  const { segments } = form;
  if (segments) {
    for (const key of BODY_SEGMENT_KEYS) values[key] = isValidSegmentMass(segments[key]) ? segments[key] : undefined;
  }
  return patched(analysis, {
    ...values,
    measuredOn: form.measuredOn,
    device: form.device.trim(),
    pdfPath: form.pdfPath || analysis.pdfPath,
  });
}

function latestAnalysis<T>(sorted: readonly T[]): T | null {
  return sorted.at(-1) ?? null;
}

export function previousAnalysis<T extends Pick<BodyRecord, 'id'>>(
  sorted: readonly T[],
  analysis: T | null = latestAnalysis(sorted),
): T | null {
  // Plain indexing does not count from the end: the first record looks up index −1 and an unknown
  // id, or an empty list, index −2. Both give undefined and so null.
  return sorted[sorted.findIndex(({ id }) => id === analysis?.id) - 1] ?? null;
}

export function latestBodySummary(
  analyses: readonly BodyCompositionAnalysis[],
  measurements: readonly BodyMeasurement[],
): BodySummary {
  const sorted = sortBodyRecords(analyses);
  // Fat and muscles are taken from one analysis, never mixed: if the newest of them names only
  // muscles, the fat percentage is null even when an older one has it. The empty object spares the
  // lines below a null check.
  const newest: MeasuredValues<BodyMetricKey> =
    sorted.findLast(({ fatPercent, muscleMassKg }) => isFiniteNumber(fatPercent ?? muscleMassKg)) ?? {};
  const weightKg = latestWeight(analyses, measurements);
  return {
    heightCm: sorted.map(heightOf).findLast((height) => height !== null) ?? null,
    weightKg,
    fatPercent: newest.fatPercent ?? null,
    // A part of the analysis's own weight, which would not add up beside a newer one.
    fatMassKg: (weightKg === newest.weightKg && bodyMetricValue(newest, 'fatMassKg')) || null,
    muscleMassKg: newest.muscleMassKg ?? null,
  };
}

/** Nobody enters a height: it follows from the weight and the body mass index. */
function heightOf({ weightKg, bmi }: BodyCompositionAnalysis): number | null {
  // The index is kg / m², so the height in metres is the root of weight / index: 81 / 25 = 3.24,
  // whose root 1.8 gives 180 cm. The check for a positive index prevents a division by zero.
  return isFiniteNumber(weightKg) && isFiniteNumber(bmi) && bmi > 0
    ? Math.round(Math.sqrt(weightKg / bmi) * 100)
    : null;
}

export function hasAnalysisThisMonth(analyses: readonly Pick<BodyRecord, 'measuredOn'>[], today: LocalDate): boolean {
  // The first seven characters are year and month, such as 2026-03, so the same month of another
  // year does not match.
  const month = today.slice(0, 7);
  return analyses.some(({ measuredOn }) => measuredOn.startsWith(month));
}

/**
 * True from the 1st to the 7th, and only until an analysis dated in that month exists; from the
 * 8th on it is false even if none was made.
 */
export function isBodyCompositionDue(analyses: readonly Pick<BodyRecord, 'measuredOn'>[], today: LocalDate): boolean {
  return splitLocalDate(today).day <= ANALYSIS_DUE_DAYS && !hasAnalysisThisMonth(analyses, today);
}

export function analysisSummaryLine(analysis: BodyCompositionAnalysis): string {
  const part = (word: string, key: BodyMetricKey) => {
    const metric = getBodyCompositionMetric(key);
    const value = analysis[key];
    // An absent figure becomes an empty string, which the filter below drops together with its
    // separator; an empty device name goes the same way.
    return isFiniteNumber(value) ? `${word} ${formatBodyMetricValue(metric, value)} ${metric.unit}` : '';
  };
  return [analysis.device.trim(), part('вес', 'weightKg'), part('жир', 'fatPercent')].filter(Boolean).join(' · ');
}

export function formatAnalysisCount(n: number): string {
  return countWithPlural(n, 'анализ', 'анализа', 'анализов');
}
