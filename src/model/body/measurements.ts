import { patched } from '@/core/fields';
import { isFiniteNumber } from '@/core/narrow';
import { type BodyMeasurement, MEASUREMENT_KEYS, type MeasuredValues, type MeasurementKey } from '@/model/records/body';
import type { LocalDate } from '@/model/records/values';
import { MEASUREMENT_PHOTO_ANGLES, type PhotoFields } from './measurementPhotos';

/** A checked measurement form. */
export interface MeasurementInput extends MeasuredValues<MeasurementKey>, Readonly<PhotoFields> {
  readonly measuredOn: LocalDate;
}

/** The input holds all the values, but only the photos that it names. */
export function mergeMeasurementValues(measurement: BodyMeasurement, input: MeasurementInput): BodyMeasurement {
  const changes: PhotoFields & { [Key in MeasurementKey]?: number | undefined } = {};
  for (const key of MEASUREMENT_KEYS) changes[key] = isFiniteNumber(input[key]) ? input[key] : undefined;
  for (const { field } of MEASUREMENT_PHOTO_ANGLES) if (field in input) changes[field] = input[field] || undefined;
  return patched(measurement, { ...changes, measuredOn: input.measuredOn });
}

/** What is compared until somebody chooses: the first measurement with the last. */
export function measurementComparisonRange(
  measurements: readonly Pick<BodyMeasurement, 'id'>[],
): { readonly fromId: string; readonly toId: string } | null {
  const [first, ...later] = measurements;
  const last = later.at(-1);
  return first && last ? { fromId: first.id, toId: last.id } : null;
}
