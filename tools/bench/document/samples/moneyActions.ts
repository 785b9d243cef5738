/*
 * Builds one sample action for each change to services, contracts, payments, purchases and
 * rewards, picking for each a record that it can really change. The records come from the stage,
 * either as rare ones put in beforehand or by searching its state. The samples are alternatives
 * and not a sequence: each is meant to be applied to the same stage state, which is why one
 * contract can be paused, cancelled and completed here. A record that can't be found stops the
 * building with an error.
 */
import { createId } from '@/core/ids/createId';
import { manualCorrectionEvents, newContractEvent } from '@/model/money/contracts/contractEvents';
import { runningContracts } from '@/model/money/contracts/contractIndex';
import { createContractFromVariant } from '@/model/money/contracts/newContract';
import { partnerFutureSessionsOnContract, reassignSessionsToClient } from '@/model/money/sharing/pairSessions';
import type { Contract, ContractEventType } from '@/model/records/contract';
import {
  aClaim,
  aGrant,
  aPackagePurchase,
  aPayment,
  aProgramPurchase,
  aService,
  aVariant,
} from '@/model/testing/samples';
import { stampNow } from '@/state/actions/actionContext';
import { found } from '../benchStore';
import { samplesOf } from './samplesOf';
import { polled, type Stage } from './stage';

/** Services, packages, payments, the shop and rewards. */
export function moneyActions(stage: Stage) {
  const { state, today, now, clientId, unusedService, unusedVariant, rule, grant, programPurchase } = stage;
  // One stamp is shared by the new contract and all the contract events below.
  const stamp = stampNow();
  // The list also holds paused, pending and completed contracts, so the status has to be checked.
  // An expiry date is needed as well, because these contracts are extended below, both singly and
  // for a leave period.
  const running = state.activeContracts.filter(({ status, expiryDate }) => status === 'active' && expiryDate);
  // The manual correction takes off 3 sessions, so a contract with 4 left still has 1 afterwards.
  const contract = found(running.find(({ sessionsLeft }) => sessionsLeft > 3));
  // The member swap needs a running contract that already has a partner, whose future sessions
  // then pass to the stage's client.
  const pairContract = found(runningContracts(state.activeContracts).find(({ pairClientId }) => pairClientId));
  const payment = found(state.payments[0]);
  const newPayment = aPayment({ clientId, paidAt: today });
  // Confirming and rejecting share this, since both need a claim that is still pending. Confirming
  // adds a payment to it.
  const claim = { claimId: found(state.paymentClaims.find(({ status }) => status === 'pending')).id, resolvedAt: now };
  const purchase = { purchaseId: found(state.packagePurchases[0]).id, resolvedAt: now };
  const leave = found(state.coachLeavePeriods[0]);
  // Pairs an event with the id of its contract, which is the payload that most contract actions
  // here take. A leave period has a single payload for many contracts, so it uses just the events.
  const step = ({ id }: Contract, type: ContractEventType, details = {}) => ({
    contractId: id,
    event: newContractEvent(id, type, stamp, details),
  });
  const extension = (extended: Contract) => step(extended, 'contract_expiry_extended', { delta: 7 });

  // A sample must differ from what the state holds, or it counts as having changed nothing. New
  // records therefore get fresh ids, and edited ones a changed field. `SET_CONTRACT_PRICE` takes
  // the stage's contract with a price of 0, and the month goal uses the first seven characters of
  // the day, so 2026-03-05 gives 2026-03.
  return samplesOf({
    ADD_SERVICE: aService({ id: createId('svc') }),
    UPDATE_SERVICE: { ...unusedService, name: 'Растяжка' },
    ARCHIVE_SERVICE: { id: unusedService.id, archivedAt: now },
    REMOVE_SERVICE: unusedService,
    ADD_SERVICE_VARIANT: aVariant({ id: createId('sv') }),
    UPDATE_SERVICE_VARIANT: { ...unusedVariant, price: 1 },
    ARCHIVE_SERVICE_VARIANT: unusedVariant,
    REMOVE_SERVICE_VARIANT: unusedVariant,

    CREATE_CONTRACT: {
      ...createContractFromVariant(clientId, unusedService, unusedVariant, stamp),
      applyClientBalance: true,
    },
    ACTIVATE_CONTRACT: step(stage.pendingContract, 'contract_activated'),
    PAUSE_CONTRACT: step(contract, 'contract_paused'),
    RESUME_CONTRACT: step(found(state.activeContracts.find(({ status }) => status === 'paused')), 'contract_resumed'),
    CANCEL_CONTRACT: step(contract, 'contract_cancelled'),
    EXTEND_CONTRACT_EXPIRY: extension(contract),
    COMPLETE_CONTRACT: step(contract, 'contract_completed', { completionReason: 'manual' }),
    COMPLETE_CONTRACT_EXPIRED: step(contract, 'contract_completed', { completionReason: 'expired' }),
    ADJUST_CONTRACT_SESSIONS: {
      contractId: contract.id,
      events: manualCorrectionEvents(contract.id, -3, 'Другое', stamp),
    },
    SET_CONTRACT_PRICE: { contractId: stage.freeContract.id, payment: newPayment },
    REPLACE_PAIR_MEMBER: {
      ...step(pairContract, 'contract_pair_member_changed', { pairClientId: clientId }),
      transferred: reassignSessionsToClient(
        partnerFutureSessionsOnContract(pairContract, state.sessions, today),
        clientId,
        state,
      ),
    },
    ADD_COACH_LEAVE_PERIOD: {
      period: { ...leave, id: createId('cl') },
      extensions: running.map((it) => extension(it).event),
    },
    REMOVE_COACH_LEAVE_PERIOD: leave,

    ADD_PAYMENT: newPayment,
    UPDATE_PAYMENT: { ...payment, amount: 1 },
    DELETE_PAYMENT: payment,
    MERGE_PAYMENT_CLAIMS: polled(state.paymentClaims, aClaim({ clientId })),
    CONFIRM_PAYMENT_CLAIM: { ...claim, payment: newPayment },
    REJECT_PAYMENT_CLAIM: claim,
    MERGE_PACKAGE_PURCHASES: polled(state.packagePurchases, aPackagePurchase({ clientId })),
    CONFIRM_PACKAGE_PURCHASE: { ...purchase, contractId: contract.id },
    REJECT_PACKAGE_PURCHASE: purchase,
    MERGE_PROGRAM_PURCHASES: polled(state.programPurchases, aProgramPurchase({ id: createId('prp') })),
    PROGRAM_PURCHASE_REFUNDED: { ...programPurchase, status: 'refunded', refundedAt: now },
    SET_COACH_MONTH_GOAL: { month: today.slice(0, 7), amount: 1000, updatedAt: now },

    SAVE_REWARD_RULE: { ...rule, threshold: 20 },
    REMOVE_REWARD_RULE: rule,
    GRANT_REWARDS: { grants: [aGrant({ id: createId('rg'), clientId })] },
    APPLY_REWARDS: {
      grants: [{ ...grant, contractId: contract.id, appliedAt: now }],
      events: [step(contract, 'manual_adjustment', { delta: 1 }).event],
    },
  });
}
