import { clamp, roundTo } from '@/core/arithmetic';
import { formatBodyGoalValue } from '@/model/goals/bodyGoalProgress';
import type { BodyMetricKey } from '@/model/records/body';
import { getBodyCompositionMetric } from './compositionMetrics';
import type { NormBand, NormStatus, NormTone } from './norms';

interface ScaleZone {
  readonly tone: NormTone | 'progress' | 'rest';
  readonly label: string;
}

/** A bar of zones with the value on it. Places and widths are shares of the bar. */
export interface BodyScaleModel {
  readonly segments: readonly (ScaleZone & { readonly width: number })[];
  readonly edges: readonly { readonly at: number; readonly text: string }[];
  readonly now: { readonly at: number };
  readonly goal: { readonly at: number } | null;
  /** Written under the two ends in place of the zones' labels. */
  readonly ends: { readonly start: string; readonly goal: string } | null;
  readonly status: NormStatus | null;
}

interface BodyScaleInput {
  readonly value: number;
  readonly norm?: NormBand | null | undefined;
  /** Of the same analysis as the value. */
  readonly bmi?: number | null | undefined;
  readonly goal?: number | null | undefined;
  /** Where the way to the goal began. */
  readonly start?: number | null | undefined;
}

/** Between two zones; it lies at one value and may be written as another. */
interface ScaleEdge {
  readonly value: number;
  readonly written: number;
}

const BMI_THRESHOLDS = [18.5, 25, 30] as const;
const BMI_ZONES = [
  { tone: 'warn', label: 'недостаток', status: 'Недостаток веса' },
  { tone: 'good', label: 'норма', status: 'Вес в норме' },
  { tone: 'warn', label: 'избыток', status: 'Избыток веса' },
  { tone: 'bad', label: 'ожирение', status: 'Ожирение' },
] as const;

/** The norm where the metric has one; for the weight the zones of the body mass index; else the way to the goal. */
export function bodyScaleModel(key: BodyMetricKey, input: BodyScaleInput): BodyScaleModel | null {
  const { value, norm, bmi, goal = null, start = null } = input;
  if (norm) return normScale(key, norm, input);
  if (key === 'weightKg' && bmi && bmi > 0) return weightScale(bmi, input);
  if (goal === null || start === null || goal === start) return null;
  const share = clamp((value - start) / (goal - start), 0, 1);
  const segments = [
    { tone: 'progress', label: '', width: share },
    { tone: 'rest', label: '', width: 1 - share },
  ] as const;
  return {
    segments: segments.filter(({ width }) => width > 0),
    edges: [],
    now: { at: share },
    goal: null,
    ends: { start: `старт ${formatBodyGoalValue(key, start)}`, goal: `цель ${formatBodyGoalValue(key, goal)}` },
    status: null,
  };
}

function normScale(key: BodyMetricKey, norm: NormBand, input: BodyScaleInput): BodyScaleModel {
  const zones: ScaleZone[] = [
    { tone: norm.belowTone, label: 'ниже нормы' },
    { tone: 'good', label: 'норма' },
    { tone: norm.aboveTone, label: 'выше нормы' },
  ];
  const edges = [
    { value: norm.edgeLo, written: norm.lo },
    { value: norm.edgeHi, written: norm.hi },
  ];
  // Nothing lies under a norm that begins at the lowest value there is.
  const from = norm.lo > getBodyCompositionMetric(key).min ? 0 : 1;
  return scaleFromZones(key, zones.slice(from), edges.slice(from), input, (norm.hi - norm.lo) * 0.6);
}

function weightScale(bmi: number, input: BodyScaleInput): BodyScaleModel {
  const kgPerPoint = input.value / bmi;
  const edges = BMI_THRESHOLDS.map((index) => ({ value: index * kgPerPoint, written: roundTo(index * kgPerPoint, 1) }));
  const margin = (BMI_THRESHOLDS[1] - BMI_THRESHOLDS[0]) * kgPerPoint * 0.5;
  const { status, tone } = BMI_ZONES[BMI_THRESHOLDS.filter((index) => bmi >= index).length] ?? BMI_ZONES[0];
  return {
    ...scaleFromZones('weightKg', BMI_ZONES, edges, input, margin),
    status: { text: `${status} · по ИМТ`, tone },
  };
}

/** The bar reaches a margin beyond its edges, the value and the goal. */
function scaleFromZones(
  key: BodyMetricKey,
  zones: readonly ScaleZone[],
  edges: readonly ScaleEdge[],
  { value, goal = null }: BodyScaleInput,
  margin: number,
): BodyScaleModel {
  const { min, digits } = getBodyCompositionMetric(key);
  const shown = [value, goal ?? value, ...edges.map((edge) => edge.value)];
  const left = Math.max(min, Math.min(...shown) - margin);
  const right = Math.max(...shown) + margin;
  const at = (x: number) => clamp((x - left) / (right - left), 0, 1);
  const borders = edges.map((edge) => at(edge.value));
  return {
    segments: zones
      .map(({ tone, label }, index) => ({ tone, label, width: (borders[index] ?? 1) - (borders[index - 1] ?? 0) }))
      .filter(({ width }) => width >= 0.001),
    edges: edges
      .filter((edge) => edge.value > left)
      .map((edge) => ({ at: at(edge.value), text: formatBodyGoalValue({ digits, unit: '' }, edge.written) })),
    now: { at: at(value) },
    goal: goal === null ? null : { at: at(goal) },
    ends: null,
    status: null,
  };
}
