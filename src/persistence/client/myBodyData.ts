/** The analyses and measurements that a client adds himself. */

import { toDbId } from '@/core/ids/dbIds';
import type { RestSession } from '@/core/rest/restRequest';
import { deleteById } from '@/core/rest/writeRows';
import { isAddedByClient } from '@/model/body/bodyRecords';
import type { BodyCompositionAnalysis, BodyMeasurement, BodyRecord } from '@/model/records/body';
import { insertOrFind } from '@/persistence/coach/insertOrFind';
import { toBodyCompositionAnalysisRow, toBodyMeasurementRow } from '@/persistence/rows/bodyRows';

/**
 * Because the function is async, a refused analysis reaches the caller as a rejected promise, not
 * as a synchronous throw.
 */
export async function insertClientBodyCompositionAnalysis(
  analysis: BodyCompositionAnalysis,
  coachId: string,
  session: RestSession,
): Promise<void> {
  requireOwn(analysis, 'анализы');
  await insertOrFind('body_composition_analyses', [toBodyCompositionAnalysisRow(analysis, coachId)], session);
}

/**
 * Success does not prove that a row is gone: `deleteById` also resolves when the server hides the
 * row from the deletion.
 */
export function deleteBodyCompositionAnalysisRow(id: string, session: RestSession): Promise<void> {
  return deleteById('body_composition_analyses', toDbId(id), session);
}

export async function insertClientBodyMeasurement(
  measurement: BodyMeasurement,
  coachId: string,
  session: RestSession,
): Promise<void> {
  requireOwn(measurement, 'замеры');
  await insertOrFind('body_measurements', [toBodyMeasurementRow(measurement, coachId)], session);
}

export function deleteBodyMeasurementRow(id: string, session: RestSession): Promise<void> {
  return deleteById('body_measurements', toDbId(id), session);
}

/**
 * Both inserts call this before they build a row, so a record with another `addedBy` is never
 * sent. `what` is the Russian plural that completes the message, such as «замеры» for
 * measurements.
 */
function requireOwn(record: BodyRecord, what: string): void {
  if (!isAddedByClient(record)) throw new Error(`Клиент добавляет только свои ${what}: addedBy должен быть «client»`);
}
