import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { aContract, anEvent, aSession, aState } from './samples';

/** A held session with an id of its own: `held('2026-03-02 10:00', { clientId: 'c2' })`. */
export function held(moment: string, fields: Partial<Session> = {}): Session {
  const [date = '', time = '10:00'] = moment.split(' ');
  return aSession({ id: `${moment} ${fields.clientId ?? 'c1'}`, date, time, status: 'done', ...fields });
}

/** A package that was sold on one day, and used up and closed on another. */
export function usedUp(sold: string, ended: string, fields: Partial<Contract> = {}): Contract {
  return aContract({
    id: `${sold} ${fields.clientId ?? 'c1'}`,
    createdAt: `${sold}T10:00:00Z`,
    completedAt: `${ended}T10:00:00Z`,
    status: 'completed',
    completionReason: 'manual',
    sessionsLeft: 0,
    ...fields,
  });
}

/** A document in which every past session that names a package has been charged to it, and used-up ones had a last charge. */
export function aPractice(fields: Partial<AppState>): AppState {
  const charges = (fields.sessions ?? []).flatMap(({ id, contractId, status, durationHours }) =>
    contractId && status !== 'planned' ? anEvent({ id, sessionId: id, contractId, delta: durationHours ?? 1 }) : [],
  );
  const lastCharges = (fields.activeContracts ?? []).flatMap(({ id, sessionsLeft, completedAt }) =>
    sessionsLeft === 0 && completedAt ? anEvent({ id: `last of ${id}`, contractId: id, createdAt: completedAt }) : [],
  );
  return aState({ contractEvents: [...charges, ...lastCharges], ...fields });
}

/** Every kind of blank as a plain space, so that an expected text can be typed. */
export function plain(text: string | null | undefined): string | undefined {
  return text?.replace(/\s/g, ' ');
}
