/** Analyses and measurements. Those that a client added are no part of the coach's save: he handles them one by one. */

import { toDbId, toDbIds } from '@/core/ids/dbIds';
import { inFilter } from '@/core/rest/filters';
import type { RestSession } from '@/core/rest/restRequest';
import { callRpcVoid } from '@/core/rest/restRequest';
import { patchByIdConfirmed, patchWhere } from '@/core/rest/writeRows';
import type { BodyCompositionAnalysis, BodyMeasurement } from '@/model/records/body';
import type { Instant } from '@/model/records/values';
import {
  bodyCompositionValues,
  bodyMeasurementValues,
  fromBodyCompositionAnalysisRow,
  fromBodyMeasurementRow,
} from '@/persistence/rows/bodyRows';
import { coachLoader } from './tableReads';

/**
 * Entries measured on the same day follow the order in which they were entered, so two of one date
 * keep their places from one load to the next.
 */
const BY_DATE = 'order=measured_on.asc,created_at.asc';

/**
 * The order and the row converter are fixed here once, so a caller gets finished records and never
 * sees column names.
 */
export const listBodyCompositionAnalyses = coachLoader(
  'body_composition_analyses',
  BY_DATE,
  fromBodyCompositionAnalysisRow,
);
export const listBodyMeasurements = coachLoader('body_measurements', BY_DATE, fromBodyMeasurementRow);

/** Fails when the client has deleted it meanwhile. */
export async function updateClientBodyCompositionAnalysis(
  analysis: BodyCompositionAnalysis,
  session: RestSession,
): Promise<void> {
  // The confirmed form of the patch is what makes a vanished row an error: a patch that matches no
  // row would otherwise pass for a successful save.
  await patchByIdConfirmed('body_composition_analyses', toDbId(analysis.id), bodyCompositionValues(analysis), session);
}

export async function updateClientBodyMeasurement(measurement: BodyMeasurement, session: RestSession): Promise<void> {
  await patchByIdConfirmed('body_measurements', toDbId(measurement.id), bodyMeasurementValues(measurement), session);
}

/**
 * Repeating the call is harmless: an analysis that already has a seen instant keeps its first one.
 */
export function setBodyCompositionAnalysesSeenAt(
  ids: readonly string[],
  seenAt: Instant,
  session: RestSession,
): Promise<void> {
  return markSeen('body_composition_analyses', ids, seenAt, session);
}

export function setBodyMeasurementsSeenAt(
  ids: readonly string[],
  seenAt: Instant,
  session: RestSession,
): Promise<void> {
  return markSeen('body_measurements', ids, seenAt, session);
}

export function removeClientBodyCompositionAnalysis(id: string, session: RestSession): Promise<void> {
  // The removal runs as a database function rather than as a delete on the table, so its
  // conditions are decided there and not here.
  return callRpcVoid('delete_client_body_composition_analysis', { p_id: toDbId(id) }, session);
}

export function removeClientBodyMeasurement(id: string, session: RestSession): Promise<void> {
  return callRpcVoid('delete_client_body_measurement', { p_id: toDbId(id) }, session);
}

/**
 * Both setters end here and differ only in the table. With ids a and b, where b was seen
 * yesterday, only a takes the new instant.
 */
async function markSeen(table: string, ids: readonly string[], seenAt: Instant, session: RestSession) {
  // With no ids there is nothing to mark, so no request is sent and no filter is built from an
  // empty list.
  if (ids.length === 0) return;
  // The ids alone don't decide: a listed row that the client did not add is passed over, and so is
  // one already seen. Callers may therefore hand over a whole list without sorting it first.
  const unseen = `${inFilter('id', toDbIds(ids))}&added_by=eq.client&coach_seen_at=is.null`;
  await patchWhere(table, unseen, { coach_seen_at: seenAt }, session);
}
