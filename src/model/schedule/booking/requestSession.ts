import { contractsToChooseOnDay } from '@/model/money/packages/burntPackages';
import { durationHoursPatch } from '@/model/money/sessionUnits';
import { familyPayerIdOf } from '@/model/money/sharing/familyLinks';
import { pairContractOfSession } from '@/model/money/sharing/pairSessions';
import { activeContractsForClient } from '@/model/money/sharing/usableContracts';
import type { AppState } from '@/model/records/appState';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import { sessionOfRequest } from './requestLists';
import { agreedRequestTime } from './requestStatus';

/** One request always gives one and the same session, so confirming it twice can't double it. */
export function sessionIdFromRequestId(requestId: string): string {
  return `se-${requestId.replace(/^br-/, '')}`;
}

export type SessionBooks = Pick<
  AppState,
  'sessions' | 'activeContracts' | 'clients' | 'services' | 'serviceVariants' | 'regulation' | 'clientPolicyOverrides'
>;

/** The session to write when the request is confirmed; null when its session is gone or no longer planned. */
export function sessionFromBookingRequest(
  request: BookingRequest,
  state: SessionBooks,
  sessionId = sessionIdFromRequestId(request.id),
): Session | null {
  const when = agreedRequestTime(request);
  if (request.kind !== 'book') {
    const target = sessionOfRequest(request, state.sessions);
    if (target?.status !== 'planned') return null;
    if (request.kind === 'cancel') return { ...target, status: 'cancelled', absenceCharged: false };
    return when && { ...target, ...when };
  }
  if (!when) return null;

  const { clientId } = request;
  const session: Session = {
    id: sessionId,
    clientId,
    programId: null,
    dayId: null,
    ...when,
    status: 'planned',
    comment: '',
    sessionType: null,
    ...durationHoursPatch(request.durationHours),
  };
  if (request.sharedWithSessionId !== undefined) {
    // Whom he joins is not the partner of his pair package, who has not asked to come.
    const payerId = familyPayerIdOf(state.clients, clientId);
    const usable = activeContractsForClient(clientId, state.activeContracts, payerId);
    const [own, another] = usable.filter(({ pairClientId }) => !pairClientId);
    return own && !another ? { ...session, contractId: own.id } : session;
  }
  return withPairPackage(session, state);
}

/** The two sessions of a pair find each other by their package: without it a later move would leave the partner behind. */
export function withPairPackage(session: Session, state: SessionBooks): Session {
  const activeContracts = contractsToChooseOnDay(session.date, state);
  const pair = pairContractOfSession(session, { ...state, activeContracts });
  return pair ? { ...session, contractId: pair.id } : session;
}
