import { type BodyMetric, formatBodyMetricValue, isBodyMetricInRange } from './metric';

// What the analysis form and the measurement form share.

/** The text in each field; a missing one is empty. */
export type FieldTexts<Key extends string> = { readonly [K in Key]?: string };

/** At most one message for each field; `form` is about the whole. */
export type FormErrors<Key extends string> = { [K in Key | 'measuredOn' | 'form']?: string };

export type FormCheck<Input, Key extends string> =
  { readonly ok: true; readonly input: Input } | { readonly ok: false; readonly errors: Readonly<FormErrors<Key>> };

/** `undefined` for a blank field, null for a text that is no number. A comma serves as the decimal point. */
export function parseDecimalInput(text: string): number | null | undefined {
  const typed = text.trim().replace(',', '.');
  if (!typed) return undefined;
  return /^-?\d+(\.\d+)?$/.test(typed) && Number.isFinite(Number(typed)) ? Number(typed) : null;
}

/** The numbers of the fields that are filled in well, not rounded, and a message for each bad one. */
export function readNumberFields<Key extends string>(
  metrics: readonly BodyMetric<Key>[],
  texts: FieldTexts<Key>,
  messageFor: (metric: BodyMetric, typed: number | null) => string = usualMessage,
): { readonly values: { [K in Key]?: number }; readonly errors: { [K in Key]?: string } } {
  const values: { [K in Key]?: number } = {};
  const errors: { [K in Key]?: string } = {};
  for (const metric of metrics) {
    const typed = parseDecimalInput(texts[metric.key] ?? '');
    if (typed === undefined) continue;
    if (isBodyMetricInRange(metric, typed)) values[metric.key] = typed;
    else errors[metric.key] = messageFor(metric, typed);
  }
  return { values, errors };
}

function usualMessage(metric: BodyMetric, typed: number | null): string {
  if (typed === null) return 'Введите число';
  return `От ${formatBodyMetricValue(metric, metric.min)} до ${formatBodyMetricValue(metric, metric.max)}`;
}

/** A text for every field: the number as `write` gives it, or empty. */
export function writeNumberFields<Key extends string>(
  metrics: readonly BodyMetric<Key>[],
  values: NoInfer<{ readonly [K in Key]?: number }> | null | undefined,
  write: (metric: BodyMetric, value: number) => string = formatBodyMetricValue,
): FieldTexts<Key> {
  const texts: { [K in Key]?: string } = {};
  for (const metric of metrics) {
    const value = values?.[metric.key];
    texts[metric.key] = value === undefined ? '' : write(metric, value);
  }
  return texts;
}

export function hasFields(fields: object | undefined): boolean {
  return Object.keys(fields ?? {}).length > 0;
}
