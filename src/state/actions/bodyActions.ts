/*
 * Adds, edits, removes and refreshes a client's body analyses and measurements, and marks those
 * that the client entered as seen. The two kinds of record run in parallel through the same steps,
 * each with its own server group and its own action types. Additions go straight to the document,
 * while the other changes first find out whether the server must be told. A refresh takes the
 * server's list and merges it into the document.
 */
import { nowInstant } from '@/core/dates/instant';
import { createId } from '@/core/ids/createId';
import type { BodyAnalysisInput } from '@/model/body/analyses';
import { applyAnalysisForm } from '@/model/body/analyses';
import { isAddedByClient, unseenClientBodyRecords } from '@/model/body/bodyRecords';
import type { MeasurementInput } from '@/model/body/measurements';
import { mergeMeasurementValues } from '@/model/body/measurements';
import type { BodyCompositionAnalysis, BodyMeasurement, BodyRecord } from '@/model/records/body';
import type { Instant } from '@/model/records/values';
import { type ActionContext, refreshWith } from './actionContext';

/** The coach's own entries are saved with the document; the rows that a client added are changed on the server first. */
export function bodyActions(context: ActionContext) {
  const { dispatch, getState } = context;
  // Either group may be absent from the data store. The optional calls below then do nothing, and
  // the change is only dispatched.
  const { bodyComposition, bodyMeasurements } = context.dataStore;
  return {
    // A caller that needs the id beforehand can pass its own; in either case the id comes back at
    // once, without waiting for a save.
    addBodyCompositionAnalysis(clientId: string, input: BodyAnalysisInput, id = createId('bca')): string {
      const blank = { id, clientId, measuredOn: input.measuredOn, device: input.device, createdAt: nowInstant() };
      dispatch({ type: 'ADD_BODY_COMPOSITION_ANALYSIS', payload: applyAnalysisForm(blank, input) });
      return id;
    },

    async updateBodyCompositionAnalysis(analysis: BodyCompositionAnalysis, input: BodyAnalysisInput): Promise<void> {
      const payload = applyAnalysisForm(analysis, input);
      // The order matters: if the server refuses, the await throws and the dispatch is not
      // reached, so the document keeps the old values.
      if (isAddedByClient(analysis)) await bodyComposition?.updateClientAnalysis(payload);
      dispatch({ type: 'UPDATE_BODY_COMPOSITION_ANALYSIS', payload });
    },

    async removeBodyCompositionAnalysis(id: string): Promise<void> {
      // Only an id is given here, so the record is looked up to learn who added it. This has to
      // happen before the dispatch, which takes the record out of the document.
      if (isClients(getState().bodyCompositionAnalyses, id)) await bodyComposition?.removeClientAnalysis(id);
      dispatch({ type: 'REMOVE_BODY_COMPOSITION_ANALYSIS', payload: { id } });
    },

    async markBodyCompositionSeen(clientId: string): Promise<void> {
      // `markSeen` is handed over as a bare function, so a data store has to supply one that works
      // without its `this`.
      const payload = await markSeen(getState().bodyCompositionAnalyses, clientId, bodyComposition?.markSeen);
      if (payload) dispatch({ type: 'MARK_BODY_COMPOSITION_SEEN', payload });
    },

    refreshBodyCompositionAnalyses: refreshWith(context, bodyComposition, (payload) => ({
      type: 'MERGE_BODY_COMPOSITION_ANALYSES',
      payload,
    })),

    addBodyMeasurement(clientId: string, input: MeasurementInput, id = createId('bm')): string {
      const blank = { id, clientId, measuredOn: input.measuredOn, createdAt: nowInstant() };
      dispatch({ type: 'ADD_BODY_MEASUREMENT', payload: mergeMeasurementValues(blank, input) });
      return id;
    },

    async updateBodyMeasurement(measurement: BodyMeasurement, input: MeasurementInput): Promise<void> {
      // The form's values are laid over the existing measurement, and the same merged record goes
      // to the server and into the document.
      const payload = mergeMeasurementValues(measurement, input);
      if (isAddedByClient(measurement)) await bodyMeasurements?.updateClientMeasurement(payload);
      dispatch({ type: 'UPDATE_BODY_MEASUREMENT', payload });
    },

    async removeBodyMeasurement(id: string): Promise<void> {
      if (isClients(getState().bodyMeasurements, id)) await bodyMeasurements?.removeClientMeasurement(id);
      dispatch({ type: 'REMOVE_BODY_MEASUREMENT', payload: { id } });
    },

    async markBodyMeasurementsSeen(clientId: string): Promise<void> {
      const payload = await markSeen(getState().bodyMeasurements, clientId, bodyMeasurements?.markSeen);
      if (payload) dispatch({ type: 'MARK_BODY_MEASUREMENTS_SEEN', payload });
    },

    refreshBodyMeasurements: refreshWith(context, bodyMeasurements, (payload) => ({
      type: 'MERGE_BODY_MEASUREMENTS',
      payload,
    })),
  };
}

/**
 * An id that is not in the list gives false, so its removal is dispatched without a call to the
 * server.
 */
function isClients(records: readonly BodyRecord[], id: string): boolean {
  return records.some((record) => record.id === id && isAddedByClient(record));
}

/** Null when the coach has seen them all. */
async function markSeen(
  records: readonly BodyRecord[],
  clientId: string,
  onServer: ((ids: readonly string[], seenAt: Instant) => Promise<void>) | undefined,
) {
  // The ids are fixed before the wait. A record that arrives while the server answers is not among
  // them and stays unseen.
  const ids = unseenClientBodyRecords(records, clientId).map(({ id }) => id);
  if (ids.length === 0) return null;
  // Taken once, so that the server and the document hold the same time for these records.
  const seenAt = nowInstant();
  await onServer?.(ids, seenAt);
  return { ids, seenAt };
}
