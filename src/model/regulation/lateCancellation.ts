import { countWithPlural } from '@/core/text/plural';
import type { LateCancellationRule, Regulation } from '@/model/records/regulation';

type LateCancellationVerdict = 'no_deduct' | LateCancellationRule;

/** A cancellation exactly at the edge of the window is free. The hours are negative once the session has begun. */
export function lateCancellationVerdict(
  policy: Pick<Regulation, 'cancellationWindowHours' | 'lateCancellationRule'>,
  hoursBefore: number,
): LateCancellationVerdict {
  const windowHours = policy.cancellationWindowHours;
  return windowHours === 0 || hoursBefore >= windowHours ? 'no_deduct' : policy.lateCancellationRule;
}

export function formatHoursLimit(hours: number): string {
  return hours === 0 ? 'Без ограничений' : countWithPlural(hours, 'час', 'часа', 'часов');
}

export function lateCancellationRuleLabel(rule: LateCancellationRule): string {
  return rule === 'deduct' ? 'Автоматически списывается' : 'На усмотрение тренера';
}
