/*
 * Builds the Russian text of a regulation clause with the coach's numbers in it. `clauseText`
 * begins with the catalogue's description and appends sentences for the three codes that depend on
 * numbers; any other code gets its description alone. The two exported helpers word the limits of
 * a pause and leave the noun form to `countWithPlural`.
 */
import { countWithPlural } from '@/core/text/plural';
import type { Regulation } from '@/model/records/regulation';
import { DEFAULT_LEAD_HOURS } from '@/model/schedule/slots/leadTime';
import type { RegulationClause } from './clauses';

/** The rules that a client has accepted don't tell the hours of booking ahead. */
export type ClauseNumbers = Pick<
  Regulation,
  'clientPauseMaxDays' | 'clientPauseMaxTimesPerPackage' | 'packageExpiryGraceDays'
> &
  Partial<Pick<Regulation, 'bookingLeadHours'>>;

/** What a clause says, with the numbers that the coach has set for it. */
export function clauseText({ code, description }: RegulationClause, numbers: ClauseNumbers): string {
  const { clientPauseMaxDays, clientPauseMaxTimesPerPackage, packageExpiryGraceDays, bookingLeadHours } = numbers;
  const sentences: string[] = [description];
  if (code === 'client_pause') {
    if (clientPauseMaxDays !== null) sentences.push(`Одна пауза — ${noMoreDays(clientPauseMaxDays)}.`);
    if (clientPauseMaxTimesPerPackage !== null) {
      sentences.push(`За один пакет — ${noMorePauses(clientPauseMaxTimesPerPackage)}.`);
    }
  }
  if (code === 'package_expiry_grace') {
    // Null and 0 are both falsy, so either one leads to the sentence without a deferral; 3 gives
    // «3 дня».
    const days = packageExpiryGraceDays && countWithPlural(packageExpiryGraceDays, 'день', 'дня', 'дней');
    sentences.push(
      days ? `Отсрочка — ${days} после срока, затем остаток сгорает.` : 'Остаток сгорает сразу после срока.',
    );
  }
  // Undefined means that the caller's numbers leave the hours out, so nothing is added. Null means
  // that none were set, and the default is named instead.
  if (code === 'booking_lead_time' && bookingLeadHours !== undefined) {
    const hours = countWithPlural(bookingLeadHours ?? DEFAULT_LEAD_HOURS, 'час', 'часа', 'часов');
    sentences.push(`Указанное время — ${hours}.`);
  }
  return sentences.join(' ');
}

/**
 * The genitive needs «дня» for 1 or 21 and «дней» otherwise: 21 gives «не дольше 21 дня», 2 gives
 * «не дольше 2 дней».
 */
export function noMoreDays(days: number): string {
  return `не дольше ${countWithPlural(days, 'дня', 'дней', 'дней')}`;
}

export function noMorePauses(times: number): string {
  return `не больше ${countWithPlural(times, 'паузы', 'пауз', 'пауз')}`;
}
