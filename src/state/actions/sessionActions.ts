import { createId } from '@/core/ids/createId';
import type { ContractDeductionResult } from '@/model/money/charges/sessionDeduction';
import { computeSessionDeduction, reverseAndRededuct } from '@/model/money/charges/sessionDeduction';
import { chargeDoneSessionsToContract } from '@/model/money/charges/uncoveredSessions';
import { pairMirrorForNewSession, syncPairPartnerSession } from '@/model/money/sharing/pairSessions';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { findById } from '@/model/slices/listEdits';
import type { AppAction } from '@/state/appReducer';
import { type ActionContext, stampNow } from './actionContext';

/** What a session does to the packages is decided here, and travels with its action. */
export function sessionActions({ dispatch, getState }: ActionContext) {
  return {
    /** False, with nothing changed, when the coach has to pick the package first. */
    addSession(session: Session): boolean {
      const state = getState();
      const { enrichedSession, selectionRequired, ...charge } = computeSessionDeduction(session, state, stampNow());
      if (selectionRequired) return false;
      dispatch({ type: 'ADD_SESSION', payload: enrichedSession, ...charge }, ...addPairMirror(enrichedSession, state));
      return true;
    },

    addSessions(sessions: readonly Session[]): void {
      // The list may name both of a pair: then neither needs a mirror.
      const state = { ...getState(), sessions: getState().sessions.concat(sessions) };
      const mirrors = sessions.flatMap((session) => pairMirrorForNewSession(session, state, createId('se')) ?? []);
      dispatch({ type: 'ADD_SESSIONS', payload: [...sessions, ...mirrors] });
    },

    /** False, with nothing changed, when the coach has to pick the package first. */
    updateSession(session: Session, options?: { readonly lateCancelCharge?: boolean | undefined }): boolean {
      const state = getState();
      const decision = computeSessionDeduction(session, state, stampNow(), options?.lateCancelCharge);
      if (decision.selectionRequired) return false;
      // The coach cancels for one of a pair; the other still comes.
      const followUp = session.status === 'cancelled' ? [] : updatePairPartner(decision.enrichedSession, state);
      dispatch(decidedUpdate(decision), ...followUp);
      return true;
    },

    debitUncoveredSessions: (sessionIds: readonly string[], contractId: string) =>
      dispatch(...chargeDoneSessionsToContract(sessionIds, contractId, getState(), stampNow()).map(decidedUpdate)),

    /** No package will ever pay for these held sessions. */
    leaveUncharged(sessionIds: readonly string[]): void {
      const { sessions } = getState();
      const asked = sessionIds.flatMap((id) => findById(sessions, id) ?? []);
      dispatch(...asked.map((it): AppAction => ({ type: 'UPDATE_SESSION', payload: { ...it, contractId: null } })));
    },

    deleteSession: (id: string) =>
      dispatch({ type: 'DELETE_SESSION', payload: { id }, ...reverseAndRededuct(id, getState(), stampNow()) }),

    deleteRecurringSessions(ids: readonly string[]): void {
      const deleted = new Set(ids);
      const stamp = stampNow();
      const charges = [...deleted].map((id) => reverseAndRededuct(id, getState(), stamp, deleted));
      dispatch({
        type: 'DELETE_RECURRING_SESSIONS',
        payload: { ids },
        contractReversals: charges.flatMap(({ contractReversal }) => contractReversal ?? []),
        contractDeductions: charges.flatMap(({ contractDeduction }) => contractDeduction ?? []),
      });
    },
  };
}

export function decidedUpdate({ enrichedSession, selectionRequired, ...charge }: ContractDeductionResult): AppAction {
  return { type: 'UPDATE_SESSION', payload: enrichedSession, ...charge };
}

export function addPairMirror(session: Session, state: AppState): AppAction[] {
  const mirror = pairMirrorForNewSession(session, state, createId('se'));
  return mirror ? [{ type: 'ADD_SESSION', payload: mirror }] : [];
}

/** `state` still holds the session as it was. */
export function updatePairPartner(session: Session, state: AppState): AppAction[] {
  const stored = findById(state.sessions, session.id);
  const partner = stored && syncPairPartnerSession(stored, session, state);
  return partner ? [{ type: 'UPDATE_SESSION', payload: partner }] : [];
}
