import { todayLocalDate } from '@/core/dates/localDate';
import { isRefunded } from '@/model/money/balance/contractCost';
import { moveSessionToContract, overageSessionsToMove } from '@/model/money/charges/overageSessions';
import { chargeDoneSessionsToContract, uncoveredSessionsForNewPackage } from '@/model/money/charges/uncoveredSessions';
import { newContractEvent } from '@/model/money/contracts/contractEvents';
import { findContract, isRunningContract } from '@/model/money/contracts/contractIndex';
import type { IssueChoices } from '@/model/money/contracts/issuedPackage';
import { issuedPackage } from '@/model/money/contracts/issuedPackage';
import type { ContractTerms, IssuePayment } from '@/model/money/contracts/newContract';
import { leaveExtensionEvents } from '@/model/money/packages/leaveExtensions';
import { nextPackage, packagesInLine } from '@/model/money/packages/renewal';
import { familyPayerIdOf } from '@/model/money/sharing/familyLinks';
import { pairSlotPartnerSessions } from '@/model/money/sharing/pairSessions';
import type { Stamp } from '@/model/money/stamp';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import { findById } from '@/model/slices/listEdits';
import type { AppAction } from '@/state/appReducer';
import { type ActionContext, stampNow } from './actionContext';
import { decidedUpdate } from './sessionActions';

/** A new package, with its rewards, the sessions that waited for it, and the money taken on the spot. */
export function issueContract(
  { dispatch, getState }: ActionContext,
  clientId: string,
  terms: ContractTerms,
  choices: IssueChoices,
  payment?: IssuePayment | null,
): void {
  const before = getState();
  const stamp = stampNow();
  const today = todayLocalDate();
  const { contract, event, rewards, bonusGrant } = issuedPackage(clientId, terms, choices, before, today, stamp);
  dispatch(
    { type: 'CREATE_CONTRACT', payload: { contract, event, carryOverSessionsLeft: true, applyClientBalance: true } },
    { type: 'APPLY_REWARDS', payload: rewards },
    { type: 'GRANT_REWARDS', payload: { grants: bonusGrant ? [bonusGrant] : [] } },
  );
  dispatch(
    ...takeOverOverage(contract.id, getState(), stamp),
    ...completeRefunded(contract.id, getState(), stamp),
    ...leavesAhead(contract.id, getState(), stamp),
  );

  // A free block stands for sessions paid before the application, so it also covers those held lately.
  if (!terms.variant && terms.price === 0) {
    const payerId = familyPayerIdOf(before.clients, clientId);
    const uncovered = uncoveredSessionsForNewPackage(
      clientId,
      terms.sessions,
      terms.pairClientId,
      today,
      before,
      payerId,
    );
    const ids = uncovered.sessions.map(({ id }) => id);
    dispatch(...chargeDoneSessionsToContract(ids, contract.id, getState(), stamp).map(decidedUpdate));
  }

  if (payment && payment.amount > 0) {
    dispatch({
      type: 'ADD_PAYMENT',
      payload: contractPayment(contract, { ...payment, paidAt: today, note: '' }, stamp),
    });
  }
}

export function contractPayment(
  { id: contractId, clientId }: Contract,
  details: Pick<Payment, 'amount' | 'method' | 'paidAt' | 'note'>,
  { newId, now }: Stamp,
): Payment {
  return { id: newId('pay'), clientId, contractId, ...details, status: 'confirmed', kind: 'payment', createdAt: now };
}

/** A leave entered before the package was issued, prolonged or resumed gives it the same days as one entered after. */
export function leavesAhead(contractId: string, state: AppState, stamp: Stamp): AppAction[] {
  const contract = findById(state.activeContracts, contractId);
  return contract ? leaveExtensions([contract], state, stamp) : [];
}

export function leaveExtensions(contracts: readonly Contract[], state: AppState, stamp: Stamp): AppAction[] {
  return leaveExtensionEvents(contracts, state, todayLocalDate(), stamp).map((event) => ({
    type: 'EXTEND_CONTRACT_EXPIRY',
    payload: { contractId: event.contractId, event },
  }));
}

/**
 * Reads the package from the document, where the client's old balance has been added to it. The half of a pair for which
 * the other one's charge has paid goes with it.
 */
function takeOverOverage(contractId: string, state: AppState, stamp: Stamp): AppAction[] {
  const contract = findById(state.activeContracts, contractId);
  return (contract ? overageSessionsToMove(contract, state) : []).flatMap((move) => {
    const from = findContract(state.activeContracts, move.fromContractId);
    const others = from ? pairSlotPartnerSessions(move.session, from, state.sessions, state) : [];
    const charge = moveSessionToContract(move, contractId, state.contractEvents, stamp);
    return [
      { type: 'UPDATE_SESSION', payload: { ...move.session, contractId }, ...charge },
      ...others.map((other): AppAction => ({ type: 'UPDATE_SESSION', payload: { ...other, contractId } })),
    ];
  });
}

/**
 * Nobody has paid for what is left on a refunded package, so what is planned on it passes to the new one. Sessions that it
 * had taken over free are still the client's: with any of them left it stays open.
 */
function completeRefunded(contractId: string, state: AppState, stamp: Stamp): AppAction[] {
  const { activeContracts, payments } = state;
  const contract = findById(activeContracts, contractId);
  const isReplaced = (old: Contract) =>
    isRunningContract(old) &&
    isRefunded(old, payments) &&
    old.sessionsTotal - old.sessionsLeft >= (old.carriedSessions ?? 0) &&
    nextPackage(old.clientId, old, activeContracts, state) !== undefined;
  return (contract ? packagesInLine(contract, activeContracts, state) : []).filter(isReplaced).map(({ id }) => {
    const event = newContractEvent(id, 'contract_completed', stamp, { completionReason: 'manual' });
    return { type: 'COMPLETE_CONTRACT', payload: { contractId: id, event } };
  });
}
