/*
 * Turns a stored measurement into the texts of a form and checked texts back into an input to
 * save. Both ways go through MEASUREMENT_METRICS, so a metric added there is filled in and
 * validated here too.
 */
import { isValidLocalDate } from '@/core/dates/localDate';
import type { BodyMeasurement, MeasurementKey } from '@/model/records/body';
import type { LocalDate } from '@/model/records/values';
import {
  type FieldTexts,
  type FormCheck,
  type FormErrors,
  hasFields,
  readNumberFields,
  writeNumberFields,
} from './formFields';
import { MEASUREMENT_METRICS } from './measurementMetrics';
import type { MeasurementInput } from './measurements';

interface MeasurementForm {
  /**
   * Whatever text the form holds; only validateMeasurementForm checks that it is a date.
   */
  readonly measuredOn: string;
  readonly values: FieldTexts<MeasurementKey>;
}

export function measurementFormFromRecord(
  record: BodyMeasurement | null | undefined,
  today: LocalDate,
): MeasurementForm {
  return { measuredOn: record?.measuredOn ?? today, values: writeNumberFields(MEASUREMENT_METRICS, record) };
}

/** Photos alone make a measurement. */
export function validateMeasurementForm(
  form: MeasurementForm,
  hasPhotos = false,
): FormCheck<MeasurementInput, MeasurementKey> {
  const numbers = readNumberFields(MEASUREMENT_METRICS, form.values);
  // The same object as `numbers.errors`, so the date's message joins those of the fields.
  const errors: FormErrors<MeasurementKey> = numbers.errors;
  if (!isValidLocalDate(form.measuredOn)) errors.measuredOn = 'Укажите день замера';
  if (hasFields(errors)) return { ok: false, errors };
  // Reached only without field errors, so this message never stands beside another.
  if (!hasFields(numbers.values) && !hasPhotos) {
    return { ok: false, errors: { form: 'Впишите хотя бы одно значение или добавьте фото' } };
  }
  // A blank field leaves no key here; mergeMeasurementValues then sets that value to undefined.
  return { ok: true, input: { measuredOn: form.measuredOn, ...numbers.values } };
}
