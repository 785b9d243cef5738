/** Until when a package runs, and whether it still does, when several devices have written its log. */
import { patched } from '@/core/fields';
import { compareText } from '@/core/text/compareText';
import type { Contract, ContractEvent } from '@/model/records/contract';
import { applyContractEvent } from './applyContractEvent';
import { chargeSign, eventsOfContract } from './deductedUnits';
import { withLeaveDaysOnce } from './leaveDays';

export function withTermByLog(contract: Contract, events: readonly ContractEvent[]): Contract {
  if (!contract.expiryDate) return contract;
  const log = eventsOfContract(events, contract.id).filter((event) => chargeSign(event) === 0);
  log.sort(inOrder);
  return patched(withoutEarlyClosing(contract, log), { expiryDate: expiryByLog(contract, log) });
}

/** The device that finds a package past its date closes it, and may not know of a pause or of added days. */
function withoutEarlyClosing(contract: Contract, log: readonly ContractEvent[]): Contract {
  const closing = log.findLastIndex(({ completionReason }) => completionReason === 'expired');
  if (contract.status !== 'completed' || contract.completionReason !== 'expired' || closing < 0) return contract;
  const open: Contract = { ...contract, status: 'active', completedAt: null, completionReason: null };
  const decided = log.slice(closing + 1).reduce(withEvent, open);
  return decided === open ? contract : decided;
}

/** Days are only ever added, so a stored date before that of the log was written by a device that had not seen them. */
function expiryByLog(contract: Contract, log: readonly ContractEvent[]): Contract['expiryDate'] {
  const stored = contract.expiryDate;
  if (!stored || !log.some(({ type }) => type === 'contract_expiry_extended' || type === 'contract_resumed'))
    return stored;
  const { expiryDate } = withLeaveDaysOnce(log).reduce(withEvent, { ...contract, expiryDate: null, pausedAt: null });
  return expiryDate && expiryDate > stored ? expiryDate : stored;
}

function withEvent(contract: Contract, event: ContractEvent): Contract {
  return applyContractEvent(contract, event);
}

/**
 * Of the events of one instant the activation was made first, and a reversal before a charge. The server and the device
 * spell an instant differently.
 */
export function inOrder(a: ContractEvent, b: ContractEvent): number {
  const activation = ({ type }: ContractEvent) => (type === 'contract_activated' ? 0 : 1);
  return (
    Date.parse(a.createdAt) - Date.parse(b.createdAt) ||
    activation(a) - activation(b) ||
    chargeSign(a) - chargeSign(b) ||
    compareText(a.id, b.id)
  );
}
