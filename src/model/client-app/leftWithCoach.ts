/*
 * Puts into Russian sentences what ends when a client leaves his coach: one for the sessions still
 * to come, one for paid sessions and money. Each half gives null when it has nothing to tell and
 * the caller drops it, so an empty list means that nothing is left behind. Both halves read the
 * same bundle at the same moment, `now`.
 */
import { formatDayList } from '@/core/dates/dateTexts';
import { toLocalDateString } from '@/core/dates/localDate';
import { minutesUntil } from '@/core/dates/timeOfDay';
import { formatSessionCount } from '@/core/text/plural';
import { formatRubleAmount } from '@/model/money/amounts';
import { paidSessionsLeft } from '@/model/money/sharing/sharedPackages';
import type { LocalDate } from '@/model/records/values';
import { upcomingClientSessions } from '@/model/sessions/nextSessions';
import { setsOfSession } from '@/model/workouts/session/sessionSets';
import type { LinkedBundle } from './clientBundle';
import { ownFinance } from './homeSummary';

/** What a client who changes coach gives up, in sentences: his sessions, and what he has paid for and not used. */
export function leftWithCoachTexts(data: LinkedBundle, now: Date): readonly string[] {
  return [cancelledText(data, now), unusedText(data, toLocalDateString(now))].filter((text) => text !== null);
}

/** The server cancels the same ones. */
function cancelledText({ sessions, client, workoutSets }: LinkedBundle, now: Date): string | null {
  const today = toLocalDateString(now);
  // A session of today counts only while its start is ahead and no set is recorded in it; for a
  // later date the sets are not looked at.
  const toCome = upcomingClientSessions(sessions, client.id, today).filter(
    ({ id, date, time }) =>
      minutesUntil(date, time, now) > 0 && (date > today || setsOfSession(workoutSets, id).length === 0),
  );
  if (toCome.length === 0) return null;
  // Two sessions on one day are counted as two, but their day is named once.
  const days = new Set(toCome.map(({ date }) => date));
  return `Будет отменено без списания ${formatSessionCount(toCome.length)}: ${formatDayList([...days])}.`;
}

/** The family's packages stay his payer's. */
function unusedText(data: LinkedBundle, today: LocalDate): string | null {
  const pairPackages = data.pairPackages.filter(({ family }) => !family);
  const sessions = paidSessionsLeft({ ...data, pairPackages }, today);
  // A client without finances of his own gets null here and counts as having 0.
  const money = ownFinance(data)?.prepaidAmount ?? 0;
  // A zero becomes false and drops out, so «и» joins the parts only when both exist.
  const left = [sessions > 0 && formatSessionCount(sessions), money > 0 && `${formatRubleAmount(money)} на счёте`];
  if (!left.some(Boolean)) return null;
  return `У прежнего тренера останется: ${left.filter(Boolean).join(' и ')}. К новому это не переходит.`;
}
