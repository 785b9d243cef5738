/*
 * Words the state of a partner link for the profile, as a full sentence and as a short subtitle.
 * In both, a link that isn't active is read as an invitation, and its direction decides who is
 * waiting for whom.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import type { PartnerLink } from '@/model/records/partner';
import type { Instant } from '@/model/records/values';

export function partnerLinkDetail(link: Pick<PartnerLink, 'status' | 'direction' | 'since' | 'expiresAt'>): string {
  if (link.status === 'active') return `Связаны с ${dayOf(link.since)}`;
  // The leading space belongs to the deadline, so the sentence closes properly when there is none.
  const deadline = link.expiresAt ? ` до ${dayOf(link.expiresAt)}` : '';
  return link.direction === 'incoming'
    ? `Приглашает вас видеть расписание друг друга. Ответить можно${deadline}.`
    : `Приглашение отправлено. Ждём ответа${deadline}.`;
}

/** The second line of the profile's row. */
export function partnerRowSubtitle(link: PartnerLink | null | undefined): string {
  if (!link) return 'Видеть расписание друг друга';
  if (link.status === 'active') return `${link.partnerName} · связаны`;
  return link.direction === 'incoming' ? `${link.partnerName} приглашает вас` : `Ждём ответа: ${link.partnerName}`;
}

function dayOf(instant: Instant): string {
  // The instant becomes a local date first; cutting the day out of the text could name the day
  // before.
  return formatDayMonth(toLocalDateFromIso(instant));
}
