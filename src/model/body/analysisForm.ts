import { isValidLocalDate } from '@/core/dates/localDate';
import { defined } from '@/core/fields';
import { formatDecimalComma } from '@/core/text/numbers';
import {
  BODY_METRIC_KEYS,
  BODY_SEGMENT_KEYS,
  type BodyCompositionAnalysis,
  type BodyMetricKey,
  type BodySegmentKey,
  type MeasuredValues,
} from '@/model/records/body';
import type { LocalDate } from '@/model/records/values';
import type { BodyAnalysisInput } from './analyses';
import { BODY_COMPOSITION_METRICS } from './compositionMetrics';
import {
  type FieldTexts,
  type FormCheck,
  type FormErrors,
  hasFields,
  readNumberFields,
  writeNumberFields,
} from './formFields';
import { BODY_SEGMENT_METRICS } from './segments';

export const DEVICE_MAX_LENGTH = 80;

export interface BodyAnalysisDraft {
  readonly measuredOn: string;
  readonly device: string;
  readonly values: FieldTexts<BodyMetricKey>;
  /** Only when the form has its segment part. */
  readonly segments?: FieldTexts<BodySegmentKey>;
}

export type AnalysisField = 'measuredOn' | 'device' | BodyMetricKey | BodySegmentKey;

/** What was read off an analysis sheet. */
export interface ParsedBodyComposition {
  readonly measuredOn?: LocalDate;
  readonly device?: string;
  readonly values: MeasuredValues<BodyMetricKey>;
  readonly segments?: MeasuredValues<BodySegmentKey>;
}

export interface AutoFill {
  readonly draft: BodyAnalysisDraft;
  /** The text that a reading last put into each field: while the field still holds it, nobody has touched it. */
  readonly autoFilled: FieldTexts<AnalysisField>;
  /** The untouched fields that the sheet had nothing for. */
  readonly missing: readonly AnalysisField[];
}

export function bodyAnalysisDraft(
  analysis: BodyCompositionAnalysis | null | undefined,
  today: LocalDate,
): BodyAnalysisDraft {
  return defined({
    measuredOn: analysis?.measuredOn ?? today,
    device: analysis?.device ?? '',
    values: writeNumberFields(BODY_COMPOSITION_METRICS, analysis),
    segments: analysis && hasSegments(analysis) ? segmentTexts(analysis) : undefined,
  });
}

export function validateBodyCompositionForm(draft: BodyAnalysisDraft): FormCheck<BodyAnalysisInput, AnalysisField> {
  const { measuredOn } = draft;
  const device = draft.device.trim();
  const metrics = readNumberFields(BODY_COMPOSITION_METRICS, draft.values);
  const segments =
    draft.segments &&
    readNumberFields(BODY_SEGMENT_METRICS, draft.segments, ({ min, max }) => `Введите массу от ${min} до ${max} кг`);

  const errors: FormErrors<AnalysisField> = { ...metrics.errors, ...segments?.errors };
  if (!isValidLocalDate(measuredOn)) errors.measuredOn = 'Укажите день анализа';
  if (device.length > DEVICE_MAX_LENGTH) errors.device = `Не длиннее ${DEVICE_MAX_LENGTH} знаков`;
  if (hasFields(errors)) return { ok: false, errors };
  if (!hasFields(metrics.values) && !hasFields(segments?.values)) {
    return { ok: false, errors: { form: 'Впишите хотя бы один показатель' } };
  }
  return { ok: true, input: { measuredOn, device, ...metrics.values, ...(segments && { segments: segments.values }) } };
}

/** Fills the form from a sheet. What a person typed is never replaced; what an earlier reading put in always is. */
export function mergeParsedBodyComposition(
  draft: BodyAnalysisDraft,
  earlier: FieldTexts<AnalysisField>,
  sheet: ParsedBodyComposition,
): AutoFill {
  const autoFilled: { [Field in AnalysisField]?: string } = { ...earlier };
  const isUntouched = (field: AnalysisField, text = '') => text === '' || text === earlier[field];

  function fill(field: AnalysisField, text = '', read = ''): string {
    if (!isUntouched(field, text)) return text;
    if (read) autoFilled[field] = read;
    else delete autoFilled[field];
    return read;
  }

  function fillAll<Key extends AnalysisField>(keys: readonly Key[], texts: FieldTexts<Key>, read: FieldTexts<Key>) {
    const filled: { [K in Key]?: string } = {};
    for (const key of keys) filled[key] = fill(key, texts[key], read[key]);
    return filled;
  }

  // A form needs a date, so it keeps the one that it has when the sheet shows none.
  const measuredOn = sheet.measuredOn ? fill('measuredOn', draft.measuredOn, sheet.measuredOn) : draft.measuredOn;
  const device = fill('device', draft.device, sheet.device);
  const values = fillAll(BODY_METRIC_KEYS, draft.values, writeNumberFields(BODY_COMPOSITION_METRICS, sheet.values));
  const segments =
    draft.segments || hasSegments(sheet.segments)
      ? fillAll(BODY_SEGMENT_KEYS, draft.segments ?? {}, segmentTexts(sheet.segments))
      : undefined;

  const missing: AnalysisField[] = BODY_METRIC_KEYS.filter((key) => values[key] === '');
  if (!sheet.measuredOn && isUntouched('measuredOn', draft.measuredOn)) missing.unshift('measuredOn');
  return { draft: defined({ measuredOn, device, values, segments }), autoFilled, missing };
}

function hasSegments(values: MeasuredValues<BodySegmentKey> | undefined): boolean {
  return BODY_SEGMENT_KEYS.some((key) => values?.[key] !== undefined);
}

/** Analysers print segments with one, two or three decimals: the form shows them as they are. */
function segmentTexts(values: MeasuredValues<BodySegmentKey> | undefined): FieldTexts<BodySegmentKey> {
  return writeNumberFields(BODY_SEGMENT_METRICS, values, (_, mass) => formatDecimalComma(mass));
}
