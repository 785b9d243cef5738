import { isFiniteNumber } from '@/core/narrow';
import type { BodyCompositionAnalysis, BodyMetricKey, MeasuredValues } from '@/model/records/body';
import { bodyMetricDefinition, FAT_MASS_METRIC, type ShownBodyMetricKey } from './compositionMetrics';
import { formatBodyMetricValue, type MetricPoint } from './metric';

export type NormTone = 'good' | 'warn' | 'bad';
export type NormZone = 'below' | 'normal' | 'above';

/** Anything but `female` and `male` is an unknown gender. */
type Gender = string | null | undefined;

interface NormRange {
  readonly lo: number;
  readonly hi: number;
  readonly text: string;
  readonly belowTone: NormTone;
  readonly aboveTone: NormTone;
}

/** The healthy range of one metric for one person. */
export interface NormBand extends NormRange {
  readonly metric: ShownBodyMetricKey;
  /** Half a shown digit outside the range, so that a value shown as the bound is drawn inside the band. */
  readonly edgeLo: number;
  readonly edgeHi: number;
}

/** The norm of one analysis, where it depends on the weight of that day. */
export interface PointNorm {
  readonly norm: NormBand;
  readonly zone: NormZone;
  readonly value: number;
}

export interface NormStatus {
  readonly text: string;
  readonly tone: NormTone;
}

const BODY_METRIC_NORMS: readonly (NormRange & {
  readonly metric: BodyMetricKey;
  readonly gender?: 'female' | 'male';
})[] = [
  { metric: 'fatPercent', gender: 'female', lo: 18, hi: 28, text: '18–28 %', belowTone: 'warn', aboveTone: 'bad' },
  { metric: 'fatPercent', gender: 'male', lo: 10, hi: 20, text: '10–20 %', belowTone: 'warn', aboveTone: 'bad' },
  { metric: 'waterPercent', gender: 'female', lo: 45, hi: 60, text: '45–60 %', belowTone: 'bad', aboveTone: 'warn' },
  { metric: 'waterPercent', gender: 'male', lo: 50, hi: 65, text: '50–65 %', belowTone: 'bad', aboveTone: 'warn' },
  { metric: 'visceralFatLevel', lo: 1, hi: 9, text: 'до 9', belowTone: 'good', aboveTone: 'bad' },
  { metric: 'bmi', lo: 18.5, hi: 24.9, text: '18,5–24,9', belowTone: 'warn', aboveTone: 'bad' },
];

const NORM_ZONE_WORDS = { below: 'ниже нормы', normal: 'в норме', above: 'выше нормы' } as const;
const STATUS_WORDS = { below: 'Ниже нормы', normal: 'В норме', above: 'Выше нормы' } as const;

function bodyMetricNorm(metric: ShownBodyMetricKey, gender: Gender): NormRange | null {
  return BODY_METRIC_NORMS.find((row) => row.metric === metric && (!row.gender || row.gender === gender)) ?? null;
}

export function isGenderedNormMetric(metric: ShownBodyMetricKey): boolean {
  return BODY_METRIC_NORMS.some((row) => row.metric === metric && row.gender);
}

export function metricNormBand(metric: ShownBodyMetricKey, gender: Gender): NormBand | null {
  const range = bodyMetricNorm(metric, gender);
  if (!range) return null;
  const { lo, hi, text, belowTone, aboveTone } = range;
  const halfDigit = 0.5 / 10 ** bodyMetricDefinition(metric).digits;
  return { metric, lo, hi, text, belowTone, aboveTone, edgeLo: lo - halfDigit, edgeHi: hi + halfDigit };
}

export function normZone({ lo, hi }: NormBand, value: number): NormZone {
  if (value > hi) return 'above';
  return value < lo ? 'below' : 'normal';
}

export function normZoneTone(norm: NormBand, zone: NormZone): NormTone {
  if (zone === 'normal') return 'good';
  return zone === 'above' ? norm.aboveTone : norm.belowTone;
}

export function normZoneLabel(norm: NormBand, zone: NormZone): string {
  return zone === 'normal' ? `норма ${norm.text}` : NORM_ZONE_WORDS[zone];
}

export function normStatus({ norm, zone }: PointNorm): NormStatus {
  return { text: `${STATUS_WORDS[zone]} · ${norm.text}`, tone: normZoneTone(norm, zone) };
}

/** The fat-percent norm in kilograms of this analysis. The percent decides the zone, so the two never disagree. */
export function fatMassNormKg(
  { weightKg, fatPercent }: MeasuredValues<BodyMetricKey>,
  gender: Gender,
): PointNorm | null {
  const percent = metricNormBand('fatPercent', gender);
  if (!percent || !isFiniteNumber(weightKg) || weightKg <= 0 || !isFiniteNumber(fatPercent)) return null;
  const kg = (share: number) => (share * weightKg) / 100;
  const lo = kg(percent.lo);
  const hi = kg(percent.hi);
  const text = `${formatBodyMetricValue(FAT_MASS_METRIC, lo)}–${formatBodyMetricValue(FAT_MASS_METRIC, hi)} кг`;
  return {
    norm: { ...percent, metric: 'fatMassKg', lo, hi, text, edgeLo: kg(percent.edgeLo), edgeHi: kg(percent.edgeHi) },
    zone: normZone(percent, fatPercent),
    value: kg(fatPercent),
  };
}

/** By the id of the analysis. */
export function pointFatMassNorms(
  points: readonly MetricPoint<BodyCompositionAnalysis>[],
  gender: Gender,
): Map<string, PointNorm> {
  const norms = new Map<string, PointNorm>();
  for (const { analysis } of points) {
    const norm = fatMassNormKg(analysis, gender);
    if (norm) norms.set(analysis.id, norm);
  }
  return norms;
}

/** Below the first value of the period, muscle is being lost. */
export function muscleLossFloor(
  metric: ShownBodyMetricKey,
  [first, second]: readonly MetricPoint<unknown>[],
): { readonly value: number; readonly label: string } | null {
  return metric === 'muscleMassKg' && first && second ? { value: first.value, label: 'потеря мышц' } : null;
}
