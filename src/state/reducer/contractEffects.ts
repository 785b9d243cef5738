import { patched } from '@/core/fields';
import { roundMoney } from '@/model/money/amounts';
import { moneyOnAccount } from '@/model/money/balance/balanceSummary';
import { serviceIdOfContract } from '@/model/money/balance/contractFinance';
import { isOwed, isUncoveredOnClosedContract } from '@/model/money/charges/uncoveredSessions';
import { applyContractEvent } from '@/model/money/contracts/applyContractEvent';
import { hasNetDeduction } from '@/model/money/contracts/deductedUnits';
import { reconcileMergedLog } from '@/model/money/contracts/mergedLog';
import { addCarriedSessions } from '@/model/money/contracts/newContract';
import { isClosedByExpiry } from '@/model/money/packages/expiredPackages';
import { legacySessionsLeft } from '@/model/money/packages/sessionsLeft';
import type { ById } from '@/model/records/action';
import type { AppState } from '@/model/records/appState';
import type { Contract, ContractEvent, ContractStatus } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import type { CoachLeavePeriod } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { Instant } from '@/model/records/values';
import { amendById, appended, findById, removeById, updateEach, upsertById } from '@/model/slices/listEdits';
import { byId, groupBy, NONE } from '@/model/slices/sliceIndex';
import { adjustContractSessionsLeft, applyContractEventToLists, type ContractLists } from './contractLedger';
import { type Changes, type Effects, UNCHANGED } from './effect';

interface ContractStep {
  readonly contractId: string;
  readonly event: ContractEvent;
}

interface NewContract {
  readonly contract: Contract;
  readonly event: ContractEvent;
  /** The client's old balance goes into his first package. */
  readonly carryOverSessionsLeft?: boolean;
  /** The payments that lie free on his account go to this package. */
  readonly applyClientBalance?: boolean;
}

const RUNNING: readonly ContractStatus[] = ['active', 'paused'];

export const contractEffects = {
  CREATE_CONTRACT: (state, issue: NewContract) => createContract(state, issue),

  ACTIVATE_CONTRACT: (state, { contractId, event }: ContractStep) => {
    const contract = contractIn(state, contractId, ['pending']);
    return contract && !hasActivePackageOfSameService(state, contract)
      ? applyContractEventToLists(state, event)
      : UNCHANGED;
  },

  PAUSE_CONTRACT: stepFrom(['active']),
  RESUME_CONTRACT: stepFrom(['paused']),

  CANCEL_CONTRACT: (state, { contractId, event, carriedBack = 0 }: ContractStep & { carriedBack?: number }) => {
    const contract = contractIn(state, contractId, ['pending', ...RUNNING]);
    if (!contract) return UNCHANGED;
    return {
      ...applyContractEventToLists(state, event),
      clients: adjustContractSessionsLeft(state.clients, contract.clientId, carriedBack),
    };
  },

  /** `reopening` is for a package that was closed because of its date. */
  EXTEND_CONTRACT_EXPIRY: (state, { reopening, ...step }: ContractStep & { reopening?: ContractEvent }) => {
    const reopened = reopening && { ...state, ...reopenContract(state, { ...step, event: reopening }) };
    return { ...reopened, ...stepFrom(RUNNING)(reopened ?? state, step) };
  },
  COMPLETE_CONTRACT: stepFrom(RUNNING),
  COMPLETE_CONTRACT_EXPIRED: stepFrom(RUNNING),

  ADJUST_CONTRACT_SESSIONS: (
    state,
    { contractId, events }: { contractId: string; events: readonly ContractEvent[] },
  ) =>
    contractIn(state, contractId, ['active'])
      ? events.reduce<ContractLists>(
          (lists, event) =>
            applyContractEventToLists(lists, event, (before, after) => after.sessionsLeft !== before.sessionsLeft),
          state,
        )
      : UNCHANGED,

  RECONCILE_CONTRACTS: (state, { now }: { now: Instant }) => reconcileMergedLog(state, now),

  // Only a package on free terms that has no price yet: what was paid for it before the application.
  SET_CONTRACT_PRICE: (
    { activeContracts, payments },
    { contractId, payment }: { contractId: string; payment: Payment },
  ) => {
    const contract = findById(activeContracts, contractId);
    return contract?.serviceVariantId === null && contract.priceSnapshot <= 0 && payment.amount > 0
      ? {
          activeContracts: amendById(activeContracts, contractId, { priceSnapshot: payment.amount }),
          payments: upsertById(payments, payment),
        }
      : UNCHANGED;
  },

  REPLACE_PAIR_MEMBER: (
    state,
    { contractId, event, transferred }: ContractStep & { transferred: readonly Session[] },
  ) => {
    const contract = contractIn(state, contractId, RUNNING);
    if (!contract) return UNCHANGED;
    const leaver = contract.pairClientId;
    const lists = applyContractEventToLists(state, event, (_, after) => after.pairClientId !== leaver);
    if (lists.contractEvents === state.contractEvents) return UNCHANGED;
    // The hours that the two have shared on it were charged to each of them until now.
    if (!leaver) return reconcileMergedLog({ ...state, ...lists }, event.createdAt);
    const handedOver = byId(transferred);
    return {
      ...lists,
      sessions: updateEach(state.sessions, (session) =>
        session.clientId === leaver && session.contractId === contractId
          ? (handedOver.get(session.id) ?? session)
          : session,
      ),
    };
  },

  ADD_COACH_LEAVE_PERIOD: (
    state,
    { period, extensions }: { period: CoachLeavePeriod; extensions: readonly ContractEvent[] },
  ) => {
    const ofContract = groupBy(extensions, ({ contractId }) => contractId);
    return {
      coachLeavePeriods: appended(state.coachLeavePeriods, [period]),
      activeContracts: updateEach(state.activeContracts, (contract) =>
        (ofContract.get(contract.id) ?? NONE).reduce<Contract>(
          (before, event) => applyContractEvent(before, event),
          contract,
        ),
      ),
      contractEvents: appended(state.contractEvents, extensions),
    };
  },

  // The extensions that the leave gave stay.
  REMOVE_COACH_LEAVE_PERIOD: ({ coachLeavePeriods }, { id }: ById) => ({
    coachLeavePeriods: removeById(coachLeavePeriods, id),
  }),
} satisfies Effects;

function stepFrom(statuses: readonly ContractStatus[]) {
  return (state: AppState, { contractId, event }: ContractStep): Changes =>
    contractIn(state, contractId, statuses) ? applyContractEventToLists(state, event) : UNCHANGED;
}

/** Sessions held on it while it was closed are still to be charged, and wait for that without a package. */
function reopenContract(state: AppState, { contractId, event }: ContractStep): Changes {
  const { sessions, activeContracts, contractEvents } = state;
  const contract = contractIn(state, contractId, ['completed']);
  if (!contract || !isClosedByExpiry(contract)) return UNCHANGED;
  const awaitsCharge = (session: Session) =>
    session.contractId === contractId &&
    isOwed(session) &&
    !hasNetDeduction(contractEvents, session.id) &&
    isUncoveredOnClosedContract(session, sessions, activeContracts, contractEvents);
  return {
    ...applyContractEventToLists(state, event),
    sessions: updateEach(sessions, (it) => (awaitsCharge(it) ? patched(it, { contractId: undefined }) : it)),
  };
}

function contractIn(
  { activeContracts }: AppState,
  id: string,
  statuses: readonly ContractStatus[],
): Contract | undefined {
  const contract = findById(activeContracts, id);
  return contract && statuses.includes(contract.status) ? contract : undefined;
}

function createContract(
  state: AppState,
  { contract, event, carryOverSessionsLeft, applyClientBalance }: NewContract,
): Changes {
  const { clientId } = contract;
  const client = findById(state.clients, clientId);
  const carried = carryOverSessionsLeft && client ? legacySessionsLeft(client, state.activeContracts) : 0;
  return {
    clients: adjustContractSessionsLeft(state.clients, clientId, -carried),
    activeContracts: appended(state.activeContracts, [
      applyContractEvent(addCarriedSessions(contract, carried), event),
    ]),
    contractEvents: appended(state.contractEvents, [event]),
    payments: applyClientBalance ? withFreePaymentsOn(contract, state) : state.payments,
  };
}

/** A payment that has bought something else, as a program, stays where it is. */
function withFreePaymentsOn({ id, clientId }: Contract, state: AppState): readonly Payment[] {
  let free = moneyOnAccount(clientId, state);
  return updateEach(state.payments, (payment) => {
    const { kind, status, amount } = payment;
    const isOnAccount = payment.clientId === clientId && payment.contractId === null;
    if (!isOnAccount || kind !== 'payment' || status !== 'confirmed' || amount > free) return payment;
    free = roundMoney(free - amount);
    return { ...payment, contractId: id };
  });
}

function hasActivePackageOfSameService({ activeContracts, serviceVariants }: AppState, contract: Contract): boolean {
  const serviceOf = (other: Contract) => serviceIdOfContract(other, serviceVariants);
  const serviceId = serviceOf(contract);
  return (
    serviceId !== undefined &&
    activeContracts.some(
      (other) => other.clientId === contract.clientId && other.status === 'active' && serviceOf(other) === serviceId,
    )
  );
}
