import { isFiniteNumber, isRecord } from '@/core/narrow';
import { FetchTimeoutError } from './transport';

/** The server could not be reached, which the platform reports as a `TypeError`, or did not answer in time. */
export function isNetworkFailure(error: unknown): boolean {
  return error instanceof TypeError || error instanceof FetchTimeoutError;
}

/** Without a status nobody knows whether the server did what it was asked. */
export function httpStatusOf(error: unknown): number | undefined {
  const status = isRecord(error) ? error['status'] : undefined;
  return isFiniteNumber(status) ? status : undefined;
}

/** What a client was still offered, his coach has closed to him a moment ago. */
export function isForbidden(error: unknown): boolean {
  return httpStatusOf(error) === 403;
}
