/** Analyses and tape measurements. Every value has a column of its own, named after its field. */

import { defined } from '@/core/fields';
import { toDbId } from '@/core/ids/dbIds';
import { isText } from '@/core/narrow';
import type { Row } from '@/core/rest/selectAll';
import { MEASUREMENT_PHOTO_ANGLES } from '@/model/body/measurementPhotos';
import { isValidSegmentMass } from '@/model/body/segmentMass';
import {
  BODY_METRIC_KEYS,
  BODY_SEGMENT_KEYS,
  type BodyCompositionAnalysis,
  type BodyMeasurement,
  type BodyRecord,
  MEASUREMENT_KEYS,
  type MeasuredValues,
} from '@/model/records/body';
import {
  asId,
  asText,
  choiceIfAny,
  columnName,
  dateIfValid,
  flagIfOn,
  numberIfAny,
  textIfAny,
  textIfFilled,
} from './columns';

/**
 * The writer turns these names into columns with `columnName`, but `fromBodyMeasurementRow` names
 * its three photo columns one by one, so a new angle needs a line there too.
 */
const PHOTO_FIELDS = MEASUREMENT_PHOTO_ANGLES.map(({ field }) => field);

/** What can be corrected in an analysis without changing whose it is. */
export function bodyCompositionValues(analysis: BodyCompositionAnalysis) {
  // Ids, the creation time and the author are left out here and added by `toBodyRow`. An absent
  // `pdfPath` goes as null, so that taking the file off also clears its column.
  return {
    measured_on: analysis.measuredOn,
    device: analysis.device,
    ...toColumns(analysis, [...BODY_SEGMENT_KEYS, ...BODY_METRIC_KEYS]),
    pdf_path: analysis.pdfPath ?? null,
  };
}

/**
 * The source file columns and `coach_seen_at` are read back but not sent from here.
 */
export function toBodyCompositionAnalysisRow(analysis: BodyCompositionAnalysis, coachId: string) {
  return toBodyRow(analysis, bodyCompositionValues(analysis), coachId);
}

export function fromBodyCompositionAnalysisRow(row: Row): BodyCompositionAnalysis {
  // No row is turned away here, unlike a measurement: a missing id or date becomes empty text.
  // Segment masses must also pass `isValidSegmentMass`, while the other metrics need only be
  // finite numbers. Only an explicit false in `source_file_ready` marks the file as pending; null
  // or a missing column does not.
  return {
    ...readBodyRecord('bca', row),
    ...readValues(row, BODY_SEGMENT_KEYS, isValidSegmentMass),
    ...readValues(row, BODY_METRIC_KEYS),
    ...defined({
      device: asText(row['device']),
      pdfPath: textIfFilled(row['pdf_path']),
      sourceFilePath: textIfFilled(row['source_file_path']),
      sourceFilePending: flagIfOn(row['source_file_ready'] === false),
    }),
  };
}

/** What can be corrected in a measurement without changing whose it is. */
export function bodyMeasurementValues(measurement: BodyMeasurement) {
  return { measured_on: measurement.measuredOn, ...toColumns(measurement, [...MEASUREMENT_KEYS, ...PHOTO_FIELDS]) };
}

export function toBodyMeasurementRow(measurement: BodyMeasurement, coachId: string) {
  return toBodyRow(measurement, bodyMeasurementValues(measurement), coachId);
}

/** Null for a row without an id, a client or a proper date. */
export function fromBodyMeasurementRow(row: Row): BodyMeasurement | null {
  // This has to come before `readBodyRecord`, which would turn the missing values into empty text.
  // The date is checked for its shape only, so 2024-02-31 passes.
  if (!isText(row['id']) || !isText(row['client_id']) || !dateIfValid(row['measured_on'])) return null;
  return {
    ...readBodyRecord('bm', row),
    ...readValues(row, MEASUREMENT_KEYS),
    ...defined({
      photoFrontPath: textIfFilled(row['photo_front_path']),
      photoSidePath: textIfFilled(row['photo_side_path']),
      photoBackPath: textIfFilled(row['photo_back_path']),
    }),
  };
}

/**
 * An empty `createdAt`, which is how a missing time is read, goes back as null and not as empty
 * text. An absent author is written as 'coach'; `readBodyRecord` recognises only 'client', so the
 * coach's own records come back without `addedBy`.
 */
function toBodyRow<Values extends object>(record: BodyRecord, values: Values, coachId: string) {
  return {
    id: toDbId(record.id),
    coach_id: coachId,
    client_id: toDbId(record.clientId),
    ...values,
    created_at: record.createdAt || null,
    added_by: record.addedBy ?? 'coach',
  };
}

/**
 * A field without a value is sent as null and not skipped, so a value that was removed is also
 * cleared in the table. A zero stays zero.
 */
function toColumns<T>(record: T, fields: readonly (keyof T & string)[]): Row {
  return Object.fromEntries(fields.map((field) => [columnName(field), record[field] ?? null]));
}

function readBodyRecord(prefix: 'bca' | 'bm', row: Row): BodyRecord {
  return defined({
    id: asId(prefix, row['id']),
    clientId: asId('c', row['client_id']),
    measuredOn: asText(row['measured_on']),
    createdAt: asText(row['created_at']),
    addedBy: choiceIfAny(['client'], row['added_by']),
    coachSeenAt: textIfAny(row['coach_seen_at']),
  });
}

function readValues<Key extends string>(
  row: Row,
  keys: readonly Key[],
  isValid: (value: number) => boolean = () => true,
): MeasuredValues<Key> {
  const values: { [K in Key]?: number } = {};
  for (const key of keys) {
    const value = numberIfAny(row[columnName(key)]);
    // A value that can't be read, or that fails the check, leaves its key out instead of giving 0:
    // '81.5' is read as 81.5, while null and '' give no key.
    if (value !== undefined && isValid(value)) values[key] = value;
  }
  return values;
}
