import { todayLocalDate, toLocalDateFromIso } from '@/core/dates/localDate';
import { plannedOnPackagesOfKind } from '@/model/money/charges/plannedCharges';
import { cancellationOf } from '@/model/money/contracts/cancellation';
import { manualCorrectionEvents, newContractEvent } from '@/model/money/contracts/contractEvents';
import { isClosedContract } from '@/model/money/contracts/contractIndex';
import type { ContractTerms, IssuePayment } from '@/model/money/contracts/newContract';
import { daysToExtend, extensionReason, isClosedByExpiry } from '@/model/money/packages/expiredPackages';
import { pauseDaysWithoutLeaves } from '@/model/money/packages/leaveExtensions';
import { PAID_EARLIER, paidEarlierId } from '@/model/money/payments/paidEarlier';
import { partnerFutureSessionsOnContract, reassignSessionsToClient } from '@/model/money/sharing/pairSessions';
import { contractIncludesClient } from '@/model/money/sharing/usableContracts';
import type { Contract, ContractEventType } from '@/model/records/contract';
import type { Money } from '@/model/records/values';
import { findById } from '@/model/slices/listEdits';
import type { AppAction } from '@/state/appReducer';
import { type ActionContext, stampNow } from './actionContext';
import { contractPayment, issueContract, leavesAhead } from './issueContract';

export function contractActions(context: ActionContext) {
  const { dispatch, getState } = context;
  return {
    issueContract: (
      clientId: string,
      terms: ContractTerms,
      useDiscount = true,
      payment?: IssuePayment | null,
      usePairBonus = true,
    ) => issueContract(context, clientId, terms, { useDiscount, usePairBonus }, payment),

    pauseContract: (contractId: string) =>
      dispatch({ type: 'PAUSE_CONTRACT', payload: step(contractId, 'contract_paused') }),
    resumeContract(contractId: string): void {
      const state = getState();
      const contract = findById(state.activeContracts, contractId);
      if (contract?.status !== 'paused') return;
      const delta = pauseDaysWithoutLeaves(contract, state, todayLocalDate());
      dispatch({ type: 'RESUME_CONTRACT', payload: step(contractId, 'contract_resumed', { delta }) });
      dispatch(...leavesAhead(contractId, getState(), stampNow()));
    },

    cancelContract(contractId: string): void {
      const state = getState();
      const contract = findById(state.activeContracts, contractId);
      if (!contract || isClosedContract(contract)) return;
      const { released, carriedBack, grants } = cancellationOf(contract, state, stampNow());
      const cancelling = step(contractId, 'contract_cancelled', { delta: released.length });
      dispatch(
        ...released.map(
          ({ session, ...charge }): AppAction => ({ type: 'UPDATE_SESSION', payload: session, ...charge }),
        ),
        { type: 'APPLY_REWARDS', payload: { grants, events: [] } },
        { type: 'CANCEL_CONTRACT', payload: { ...cancelling, carriedBack } },
      );
    },

    completeContract(contractId: string): void {
      const payload = step(contractId, 'contract_completed', { completionReason: 'manual' });
      dispatch({ type: 'COMPLETE_CONTRACT', payload });
    },

    /** Opens a package again that was closed because of its date. */
    extendContractExpiry(contractId: string, days: number): void {
      const contract = findById(getState().activeContracts, contractId);
      if (!contract) return;
      const details = {
        delta: daysToExtend(contract, days, todayLocalDate()),
        reason: extensionReason(days),
      };
      const extension = step(contractId, 'contract_expiry_extended', details);
      const reopening = isClosedByExpiry(contract) && { reopening: step(contractId, 'contract_reactivated').event };
      dispatch({ type: 'EXTEND_CONTRACT_EXPIRY', payload: { ...extension, ...reopening } });
      dispatch(...leavesAhead(contractId, getState(), stampNow()));
    },

    adjustContractSessions(contractId: string, change: number, reason: string): void {
      const events = manualCorrectionEvents(contractId, change, reason, stampNow());
      dispatch({ type: 'ADJUST_CONTRACT_SESSIONS', payload: { contractId, events } });
    },

    setContractPrice(contract: Contract, amount: Money): void {
      const paidAt = toLocalDateFromIso(contract.createdAt);
      const details = { amount, paidAt, method: 'other', note: PAID_EARLIER } as const;
      const payment = { ...contractPayment(contract, details, stampNow()), id: paidEarlierId(contract.id) };
      dispatch({ type: 'SET_CONTRACT_PRICE', payload: { contractId: contract.id, payment } });
    },

    replacePairMember(contractId: string, pairClientId: string): void {
      const state = getState();
      const contract = findById(state.activeContracts, contractId);
      if (!contract || contractIncludesClient(contract, pairClientId)) return;
      const planned = plannedOnPackagesOfKind(contract, state);
      const ofPartner = partnerFutureSessionsOnContract(contract, planned, todayLocalDate());
      const transferred = reassignSessionsToClient(ofPartner, pairClientId, state);
      const change = step(contractId, 'contract_pair_member_changed', { pairClientId });
      dispatch(
        // With another pair this package no longer follows the one before, which the sessions may still name.
        ...planned
          .filter((session) => session !== findById(state.sessions, session.id))
          .map((session): AppAction => ({ type: 'UPDATE_SESSION', payload: session })),
        { type: 'REPLACE_PAIR_MEMBER', payload: { ...change, transferred } },
      );
    },
  };
}

function step(contractId: string, type: ContractEventType, details?: Parameters<typeof newContractEvent>[3]) {
  return { contractId, event: newContractEvent(contractId, type, stampNow(), details) };
}
