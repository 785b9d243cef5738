/*
 * Names the records that an export reads and the span of days it covers. TrainingSource is the
 * part that is enough to list sets, so code asking for it also accepts a whole ExportBundle.
 */
import type { ClientBundle, LinkedBundle } from '@/model/client-app/clientBundle';
import type { LocalDate } from '@/model/records/values';

export type TrainingSource = Pick<
  ClientBundle,
  'sessions' | 'clientWorkouts' | 'exercises' | 'exerciseExecutions' | 'workoutSets'
>;

export interface ExportBundle
  extends TrainingSource,
    Pick<
      LinkedBundle,
      | 'client'
      | 'contracts'
      | 'pairPackages'
      | 'payments'
      | 'programPurchases'
      | 'contractEvents'
      | 'bodyCompositionAnalyses'
      | 'bodyMeasurements'
      | 'bodyCompositionGoals'
    > {
  readonly clientId: string;
  readonly healthNotes?: string | undefined;
}

export interface ExportPeriod {
  /** Null: the whole history. */
  readonly from: LocalDate | null;
  readonly to: LocalDate;
}

/**
 * Both ends belong to the period. Dates are compared as text, which works because year, month and
 * day come in that order and at a fixed width.
 */
export function inPeriod(date: LocalDate, { from, to }: ExportPeriod): boolean {
  return (from === null || date >= from) && date <= to;
}
