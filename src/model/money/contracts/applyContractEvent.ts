import { addDays, daysBetween, toLocalDateFromIso } from '@/core/dates/localDate';
import { contractEventUnits } from '@/model/money/sessionUnits';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Instant, LocalDate } from '@/model/records/values';
import { NONE } from '@/model/slices/sliceIndex';
import { contractUnitsDeducted, eventsOfContract, roomForSessions } from './deductedUnits';

/**
 * The package after the event. It is the very same record when the event does not apply, and a new one whenever it
 * does, even with no value changed: the reducer tells by this whether to log a deduction.
 *
 * `log` holds the events before this one. With it a reversal gives back no more than the remaining charges allow, and a
 * session that is charged again brings along what had been given for it by hand.
 */
export function applyContractEvent(contract: Contract, event: ContractEvent, log?: readonly ContractEvent[]): Contract {
  const at = event.createdAt;
  switch (event.type) {
    case 'contract_activated':
      return {
        ...contract,
        status: 'active',
        activatedAt: at,
        expiryDate: expiryAfterActivation(at, contract.expiryDays),
      };
    case 'contract_paused':
      return { ...contract, status: 'paused', pausedAt: at };
    case 'contract_resumed':
      return { ...contract, status: 'active', pausedAt: null, expiryDate: shiftExpiryByPause(contract, event) };
    case 'contract_cancelled':
      return { ...contract, status: 'cancelled', cancelledAt: at };
    case 'contract_completed':
      return { ...contract, status: 'completed', completedAt: at, completionReason: event.completionReason ?? null };
    case 'contract_reactivated':
      return { ...contract, status: 'active', completedAt: null, completionReason: null };
    case 'contract_expiry_extended':
      if (!contract.expiryDate || !event.delta) return contract;
      return { ...contract, expiryDate: addDays(contract.expiryDate, event.delta) };
    case 'contract_pair_member_changed':
      if (!event.pairClientId || event.pairClientId === contract.clientId) return contract;
      return { ...contract, pairClientId: event.pairClientId };
    case 'session_deducted':
      if (contract.status !== 'active') return contract;
      return { ...contract, sessionsLeft: sessionsLeftAfterCharge(contract, event, log) };
    case 'session_deduction_reversed':
      return { ...contract, sessionsLeft: sessionsLeftAfterReversal(contract, event, log) };
    // A gift is already part of the issued package.
    case 'manual_adjustment':
    case 'contract_created':
      return contract;
  }
}

export function expiryAfterActivation(activatedAt: Instant, expiryDays: number | null): LocalDate | null {
  return expiryDays === null ? null : addDays(toLocalDateFromIso(activatedAt), expiryDays);
}

function shiftExpiryByPause({ expiryDate, pausedAt }: Contract, resumed: ContractEvent): LocalDate | null {
  if (!expiryDate || !pausedAt) return expiryDate;
  const paused = daysBetween(toLocalDateFromIso(pausedAt), toLocalDateFromIso(resumed.createdAt));
  return addDays(expiryDate, resumed.delta ?? Math.max(0, paused));
}

function sessionsLeftAfterCharge(
  contract: Contract,
  charge: ContractEvent,
  log: readonly ContractEvent[] = NONE,
): number {
  const before = eventsOfContract(log, contract.id);
  const broughtAlong = charge.sessionId
    ? roomForSessions(contract, [...before, charge]) - roomForSessions(contract, before)
    : 0;
  return Math.max(0, contract.sessionsLeft - contractEventUnits(charge) + broughtAlong);
}

function sessionsLeftAfterReversal(
  contract: Contract,
  reversal: ContractEvent,
  log?: readonly ContractEvent[],
): number {
  const stillCharged = log ? contractUnitsDeducted(contract, [...eventsOfContract(log, contract.id), reversal]) : 0;
  const givenBack = contract.sessionsLeft + contractEventUnits(reversal);
  return Math.max(0, Math.min(givenBack, contract.sessionsTotal - stillCharged));
}
