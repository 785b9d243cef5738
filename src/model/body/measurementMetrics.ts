/*
 * Defines what a tape measurement can hold and how its metrics are grouped into charts. Each limb
 * is expanded into a right and a left metric that name each other, and a view joins such a pair
 * again under one id. The constants are built while the module loads, so their order counts: GIRTH
 * before the table, and the table before the views that look metrics up in it.
 */
import type { MeasurementKey } from '@/model/records/body';
import type { BodyMetric } from './metric';

export interface MeasurementMetric extends BodyMetric<MeasurementKey> {
  /** A limb is measured on both sides; `pair` is the other one. */
  readonly side?: 'right' | 'left';
  /**
   * Set on both sides, each naming the other; `view` relies on it to find the second metric.
   */
  readonly pair?: MeasurementKey;
}

type Limb = 'arm' | 'forearm' | 'thigh' | 'calf';

/**
 * Spread first in each row, so that a row can override it, as the waist and the belly do with
 * `better`.
 */
const GIRTH = { unit: 'см', digits: 1, better: 'neutral' } as const;

export const MEASUREMENT_METRICS: readonly MeasurementMetric[] = [
  { key: 'weightKg', label: 'Вес', title: 'Вес', unit: 'кг', digits: 1, better: 'neutral', min: 20, max: 300 },
  { ...GIRTH, key: 'neckCm', label: 'Шея', title: 'Шея', min: 20, max: 70 },
  { ...GIRTH, key: 'chestCm', label: 'Грудь', title: 'Грудь', min: 50, max: 200 },
  { ...GIRTH, key: 'waistCm', label: 'Талия', title: 'Талия', better: 'down', min: 40, max: 200 },
  { ...GIRTH, key: 'bellyCm', label: 'Живот', title: 'Живот', better: 'down', min: 40, max: 220 },
  { ...GIRTH, key: 'hipsCm', label: 'Ягодицы', title: 'Ягодицы', min: 50, max: 220 },
  ...bothSides('arm', { label: 'Рука', title: 'Рука (бицепс)', min: 15, max: 70 }),
  ...bothSides('forearm', { label: 'Предплечье', title: 'Предплечье', min: 12, max: 50 }),
  ...bothSides('thigh', { label: 'Бедро', title: 'Бедро', min: 25, max: 110 }),
  ...bothSides('calf', { label: 'Икра', title: 'Икра', min: 20, max: 70 }),
];

/**
 * 'arm' gives armRightCm and armLeftCm. Both carry the same label and limits, so only `side` and
 * the key tell them apart.
 */
function bothSides(limb: Limb, girth: Pick<BodyMetric, 'label' | 'title' | 'min' | 'max'>): MeasurementMetric[] {
  return [
    { ...GIRTH, ...girth, key: `${limb}RightCm`, side: 'right', pair: `${limb}LeftCm` },
    { ...GIRTH, ...girth, key: `${limb}LeftCm`, side: 'left', pair: `${limb}RightCm` },
  ];
}

/** Those that a comparison of two measurements names first. */
export const KEY_MEASUREMENT_FIELDS: readonly MeasurementKey[] = ['waistCm', 'bellyCm', 'hipsCm', 'weightKg'];

/**
 * Takes the key of a field, not the id of a view: 'arm' throws, 'armRightCm' is found.
 */
export function measurementMetric(key: string): MeasurementMetric {
  const metric = MEASUREMENT_METRICS.find((candidate) => candidate.key === key);
  if (!metric) throw new Error(`Неизвестный показатель замера: ${key}`);
  return metric;
}

/** What one chart shows: one metric, or the right and the left side of a limb. */
export interface MeasurementView {
  readonly id: MeasurementKey | Limb;
  readonly label: string;
  readonly title: string;
  readonly metrics: readonly [MeasurementMetric] | readonly [right: MeasurementMetric, left: MeasurementMetric];
}

/**
 * The tuple type promises at least one view, which lets measurementView fall back to the first.
 * Moving another view to the front changes that default.
 */
export const MEASUREMENT_VIEWS: readonly [MeasurementView, ...MeasurementView[]] = [
  view('waistCm'),
  view('weightKg'),
  view('neckCm'),
  view('chestCm'),
  view('bellyCm'),
  view('hipsCm'),
  view('arm', 'armRightCm'),
  view('forearm', 'forearmRightCm'),
  view('thigh', 'thighRightCm'),
  view('calf', 'calfRightCm'),
];

/**
 * For a single metric the id is also its key. A limb needs the key of its right side, because the
 * metric found goes first and its pair second.
 */
function view(id: MeasurementView['id'], key: string = id): MeasurementView {
  const metric = measurementMetric(key);
  const { label, title, pair } = metric;
  return { id, label, title, metrics: pair ? [metric, measurementMetric(pair)] : [metric] };
}

/**
 * Unlike measurementMetric this does not throw: an unknown id, and also a one-sided key such as
 * 'armLeftCm', gives the waist.
 */
export function measurementView(id: string): MeasurementView {
  return MEASUREMENT_VIEWS.find((candidate) => candidate.id === id) ?? MEASUREMENT_VIEWS[0];
}
