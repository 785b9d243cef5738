import { markBodyRecordsSeen, mergeClientBodyRecords } from '@/model/body/bodyRecords';
import type { ById } from '@/model/records/action';
import type { BodyCompositionAnalysis, BodyMeasurement } from '@/model/records/body';
import type { Instant } from '@/model/records/values';
import { removeById, replaceById, upsertById } from '@/model/slices/listEdits';
import type { Effects } from './effect';

interface Seen {
  readonly ids: readonly string[];
  readonly seenAt: Instant;
}

export const bodyEffects = {
  ADD_BODY_COMPOSITION_ANALYSIS: ({ bodyCompositionAnalyses: stored }, analysis: BodyCompositionAnalysis) => ({
    bodyCompositionAnalyses: upsertById(stored, analysis),
  }),

  UPDATE_BODY_COMPOSITION_ANALYSIS: ({ bodyCompositionAnalyses: stored }, analysis: BodyCompositionAnalysis) => ({
    bodyCompositionAnalyses: replaceById(stored, analysis),
  }),

  REMOVE_BODY_COMPOSITION_ANALYSIS: ({ bodyCompositionAnalyses: stored }, { id }: ById) => ({
    bodyCompositionAnalyses: removeById(stored, id),
  }),

  MARK_BODY_COMPOSITION_SEEN: ({ bodyCompositionAnalyses: stored }, { ids, seenAt }: Seen) => ({
    bodyCompositionAnalyses: markBodyRecordsSeen(stored, ids, seenAt),
  }),

  MERGE_BODY_COMPOSITION_ANALYSES: (
    { bodyCompositionAnalyses: stored },
    incoming: readonly BodyCompositionAnalysis[],
  ) => ({
    bodyCompositionAnalyses: mergeClientBodyRecords(stored, incoming),
  }),

  ADD_BODY_MEASUREMENT: ({ bodyMeasurements }, measurement: BodyMeasurement) => ({
    bodyMeasurements: upsertById(bodyMeasurements, measurement),
  }),

  UPDATE_BODY_MEASUREMENT: ({ bodyMeasurements }, measurement: BodyMeasurement) => ({
    bodyMeasurements: replaceById(bodyMeasurements, measurement),
  }),

  REMOVE_BODY_MEASUREMENT: ({ bodyMeasurements }, { id }: ById) => ({
    bodyMeasurements: removeById(bodyMeasurements, id),
  }),

  MARK_BODY_MEASUREMENTS_SEEN: ({ bodyMeasurements }, { ids, seenAt }: Seen) => ({
    bodyMeasurements: markBodyRecordsSeen(bodyMeasurements, ids, seenAt),
  }),

  MERGE_BODY_MEASUREMENTS: ({ bodyMeasurements }, incoming: readonly BodyMeasurement[]) => ({
    bodyMeasurements: mergeClientBodyRecords(bodyMeasurements, incoming),
  }),
} satisfies Effects;
