import { defined } from '@/core/fields';
import { isRecord, textOrNull } from '@/core/narrow';
import { httpStatusOf } from '@/core/rest/failureKinds';
import type { Instant } from '@/model/records/values';

export interface SaveError {
  readonly step: string;
  readonly message: string;
  readonly httpStatus?: number;
  readonly pgCode?: string;
  readonly pgDetails?: string;
  readonly pgHint?: string;
  readonly kind?: string;
  /** The record that the server refused, in the coach's words. */
  readonly record?: string;
  readonly timestamp: Instant;
}

export function toSaveError(error: unknown, timestamp: Instant): SaveError {
  const text = (field: string) => (isRecord(error) ? textOrNull(error[field]) : null) ?? undefined;
  return defined({
    step: text('step') ?? 'unknown',
    message: text('message') ?? String(error),
    httpStatus: httpStatusOf(error),
    pgCode: text('pgCode'),
    pgDetails: text('pgDetails'),
    pgHint: text('pgHint'),
    kind: text('kind'),
    record: text('record'),
    timestamp,
  });
}

/** The connection or the server failed. A row that was refused would be refused again. */
export function isRetryableSaveError({ kind, pgCode, httpStatus }: SaveError): boolean {
  return !kind && !pgCode && (httpStatus === undefined || (httpStatus >= 500 && httpStatus <= 599));
}
