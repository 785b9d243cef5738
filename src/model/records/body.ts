/*
 * Declares the stored shapes of two kinds of body record, a composition analysis and a tape
 * measurement. The key lists exist at run time, and the key types are derived from them, so a key
 * added to a list becomes an optional numeric field of the record built on it. `weightKg` stands
 * in two lists, so either kind of record can carry a weight.
 */
import type { Instant, LocalDate } from './values';

export const BODY_METRIC_KEYS = [
  'fatPercent',
  'weightKg',
  'muscleMassKg',
  'waterPercent',
  'visceralFatLevel',
  'bmi',
  'bmrKcal',
] as const;
export type BodyMetricKey = (typeof BODY_METRIC_KEYS)[number];

export const BODY_SEGMENT_KEYS = [
  'leanRightArmKg',
  'leanLeftArmKg',
  'leanRightLegKg',
  'leanLeftLegKg',
  'leanTrunkKg',
  'fatRightArmKg',
  'fatLeftArmKg',
  'fatRightLegKg',
  'fatLeftLegKg',
  'fatTrunkKg',
] as const;
export type BodySegmentKey = (typeof BODY_SEGMENT_KEYS)[number];

export const MEASUREMENT_KEYS = [
  'weightKg',
  'neckCm',
  'chestCm',
  'waistCm',
  'bellyCm',
  'hipsCm',
  'armRightCm',
  'armLeftCm',
  'forearmRightCm',
  'forearmLeftCm',
  'thighRightCm',
  'thighLeftCm',
  'calfRightCm',
  'calfLeftCm',
] as const;
export type MeasurementKey = (typeof MEASUREMENT_KEYS)[number];

/**
 * A value that was not measured may be absent, so a reader has to tell a missing key from a
 * measured 0.
 */
export type MeasuredValues<Key extends string> = { readonly [K in Key]?: number };

/** What an analysis and a tape measurement have in common. Those that the client added stay his: no save writes them. */
export interface BodyRecord {
  readonly id: string;
  readonly clientId: string;
  readonly measuredOn: LocalDate;
  readonly createdAt: Instant;
  readonly addedBy?: 'client';
  readonly coachSeenAt?: Instant;
}

export interface BodyCompositionAnalysis extends BodyRecord, MeasuredValues<BodyMetricKey | BodySegmentKey> {
  readonly device: string;
  readonly pdfPath?: string;
  readonly sourceFilePath?: string;
  /** The source file is not uploaded yet. */
  readonly sourceFilePending?: true;
}

export interface BodyMeasurement extends BodyRecord, MeasuredValues<MeasurementKey> {
  readonly photoFrontPath?: string;
  readonly photoSidePath?: string;
  readonly photoBackPath?: string;
}
