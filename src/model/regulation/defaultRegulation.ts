/*
 * Supplies the starting regulation as a fresh object on each call: no clause is on, a window of 0
 * makes every cancellation free, and the null `configuredAt` marks it as not configured yet.
 */
import type { Regulation } from '@/model/records/regulation';

export function defaultRegulation(): Regulation {
  return {
    workModel: 'both',
    defaultPackageSize: 8,
    cancellationWindowHours: 0,
    lateCancellationRule: 'trainer_decides',
    configuredAt: null,
    wizardDismissed: false,
    scopeDecision: null,
    enabledClauses: [],
    clientPauseMaxDays: null,
    clientPauseMaxTimesPerPackage: null,
    packageExpiryGraceDays: null,
    bookingGapRule: null,
    bookingLeadHours: null,
  };
}
