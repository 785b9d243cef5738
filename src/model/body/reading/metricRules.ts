import { getBodyCompositionMetric } from '@/model/body/compositionMetrics';
import type { BodyMetric } from '@/model/body/metric';
import type { BodyMetricKey } from '@/model/records/body';
import { pattern, standalone } from './sheetPatterns';

/** How a metric is labelled on a sheet. */
export interface MetricRule {
  readonly metric: BodyMetric<BodyMetricKey>;
  readonly label: RegExp;
  /** With `either`, a number that is not in percent is in litres. */
  readonly percent: 'required' | 'forbidden' | 'either';
  /** The value may stand after a word such as «уровень», a line or two below. */
  readonly levelWord: boolean;
}

/** The weight comes before the water, whose litres become a share of it. */
export const METRIC_RULES: readonly MetricRule[] = [
  rule('fatPercent', 'required', [
    'процент… (?:содержани… )?жира',
    'псж',
    'percent (?:of )?body fat',
    'body fat',
    'pbf',
    'жир',
    'fat',
  ]),
  rule('weightKg', 'forbidden', ['(?<!мышечная )масса тела', 'вес(?: тела)?', 'body weight', 'weight']),
  rule('muscleMassKg', 'forbidden', [
    'масса скелетн… мускулатуры',
    'скелетн… мышц…',
    'мышечная масса',
    'мышцы',
    'skeletal muscle mass',
    'muscle mass',
    'smm',
    'muscle',
  ]),
  rule('waterPercent', 'either', [
    'общ… (?:количество|содержание) воды(?: в (?:организме|теле))?',
    'вода(?: в организме)?',
    'воды в организме',
    'total body water',
    'tbw',
    'water',
  ]),
  rule('visceralFatLevel', 'forbidden', [
    'уровень в[ие]сцерального жира',
    'в[ие]сцеральн… жир…',
    'visceral fat(?: (?:level|rating|area))?',
    'vfl',
  ]),
  rule('bmi', 'forbidden', ['индекс массы тела', 'имт', 'body mass index', 'bmi']),
  rule('bmrKcal', 'forbidden', [
    'уровень базального метаболизма',
    'базальн… метаболизм…',
    'основной обмен',
    'обмен веществ',
    'basal metabolic rate',
    'bmr',
  ]),
  rule('bmrKcal', 'forbidden', ['рекомендов… (?:при[её]м|потреблени)… калори…']),
];

/** Labels that hold a metric's name and stand before something else than its value. */
export const DECOY_LABELS = pattern(
  standalone(
    '(?:идеальн|целев|желаем|желательн|рекоменд|оптимальн|нормальн|стандартн)… (?:вес…|масс… тела)',
    'вес (?:без )?(?:жира|мышц|костей)',
    'контроль (?:веса|жира|мышц)',
    '(?:weight|fat|muscle) control',
    '(?:ideal|target|goal|desired|recommended|standard) (?:body )?weight',
    '(?:тощ|сух|обезжиренн|безжиров|жиров)… (?:вес|масс)…(?: тела)?',
    '(?:подкожн…|subcutaneous) (?:жир…|fat)',
    'масс… (?:тела )?без жира',
    String.raw`(?:fat[\s-]*free|lean) (?:body )?(?:mass|weight)`,
    'ffm',
    '(?:intra|extra)cellular water',
    '(?:внутри|вне)клеточн… (?:вод|жидкост)…',
    'вод… (?:внутри|вне)клеточн…',
    String.raw`muscle[\s-]*fat analysis`,
    String.raw`анализ мышц…[\s-]*(?:и )?жир…`,
    'оценка inbody',
    'inbody score',
  ),
  'g',
);

function rule(key: BodyMetricKey, percent: MetricRule['percent'], labels: readonly string[]): MetricRule {
  return {
    metric: getBodyCompositionMetric(key),
    label: pattern(standalone(...labels)),
    percent,
    levelWord: key === 'visceralFatLevel',
  };
}
