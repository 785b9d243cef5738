/*
 * Words the client's pause rules for the coach: the term of a pause that starts today, and a
 * warning when a limit is exceeded. Both functions stay silent with null if the clause is off or
 * the limit concerned is null. They only return text and block nothing.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { addDays, daysBetween, toLocalDateFromIso } from '@/core/dates/localDate';
import { countWithPlural } from '@/core/text/plural';
import { eventsOfContract } from '@/model/money/contracts/deductedUnits';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { LocalDate } from '@/model/records/values';
import { isClauseEnabled } from '@/model/regulation/clauseCodes';
import { noMoreDays, noMorePauses } from '@/model/regulation/clauseTexts';
import type { EffectivePolicy } from '@/model/regulation/effectivePolicy';

type PausePolicy = Pick<EffectivePolicy, 'enabledClauses' | 'clientPauseMaxDays' | 'clientPauseMaxTimesPerPackage'>;

/** Until when the client's rules let a pause last that begins today. */
export function pauseTermText(policy: PausePolicy, today: LocalDate): string | null {
  const days = policy.clientPauseMaxDays;
  if (days === null || !isClauseEnabled(policy, 'client_pause')) return null;
  // With 10 days and a start on 11 March the text names 21 March.
  return `По правилам пауза — ${noMoreDays(days)}, до ${formatDayMonth(addDays(today, days))}.`;
}

/** What goes beyond the client's rules: one more pause of an active package, or the length of a paused one's. */
export function pauseLimitWarning(
  { id, status, pausedAt }: Contract,
  events: readonly ContractEvent[],
  policy: PausePolicy,
  today: LocalDate,
): string | null {
  if (!isClauseEnabled(policy, 'client_pause')) return null;
  const { clientPauseMaxDays: days, clientPauseMaxTimesPerPackage: times } = policy;
  if (status === 'paused') {
    // Without a start date the pause counts as 0 days long, so it isn't reported as too long.
    const lasted = pausedAt ? daysBetween(toLocalDateFromIso(pausedAt), today) : 0;
    // The last permitted day is still within the rules.
    if (days === null || lasted <= days) return null;
    return `Пауза длится ${countWithPlural(lasted, 'день', 'дня', 'дней')}, а по правилам — ${noMoreDays(days)}.`;
  }
  // Pauses that have ended count too, since the limit is for the package's whole life.
  const earlier = eventsOfContract(events, id).filter(({ type }) => type === 'contract_paused').length;
  // `earlier` leaves out the pause about to begin: with 2 taken and a limit of 2, the third is the
  // one too many.
  if (times === null || earlier < times) return null;
  return `Это будет ${earlier + 1}-я пауза, а по правилам за пакет — ${noMorePauses(times)}.`;
}
