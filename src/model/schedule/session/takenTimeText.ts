import { syncPairPartnerSession } from '@/model/money/sharing/pairSessions';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { findById } from '@/model/slices/listEdits';
import { sessionInTheWay } from './sessionSeries';

/** Why a session can't stand at this time: its client has one there, or the partner of his pair, who moves along. */
export function takenTimeText(
  session: Session,
  edited: Session | undefined,
  books: Pick<AppState, 'sessions' | 'activeContracts'>,
): string | null {
  const own = sessionInTheWay(session, edited, books.sessions);
  if (own) {
    return own.status === 'cancelled'
      ? 'У клиента отменена тренировка на это время: её можно вернуть'
      : 'У клиента уже есть тренировка в это время';
  }
  const partner = edited && session.status !== 'cancelled' && syncPairPartnerSession(edited, session, books);
  const ofPartner = partner && sessionInTheWay(partner, findById(books.sessions, partner.id), books.sessions);
  return ofPartner && ofPartner.status !== 'cancelled' ? 'У второго клиента уже есть тренировка в это время' : null;
}
