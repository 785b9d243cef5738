/**
 * Until when a package runs, and whether it still does, when several devices have written its log. Nothing here asks the
 * calendar of this device: a load elsewhere must find the same days.
 */
import { addDays, DAY_MS, dayInLondon } from '@/core/dates/localDate';
import { patched } from '@/core/fields';
import { compareText } from '@/core/text/compareText';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { LocalDate } from '@/model/records/values';
import { applyContractEvent } from './applyContractEvent';
import { chargeSign } from './chargeSign';
import { eventsOfContract } from './deductedUnits';
import { withLeaveDaysOnce } from './leaveDays';
import { termStart } from './termStart';

export function withTermByLog(contract: Contract, events: readonly ContractEvent[]): Contract {
  const { expiryDate } = contract;
  if (!expiryDate) return contract;
  const log = eventsOfContract(events, contract.id).filter((event) => chargeSign(event) === 0);
  log.sort(inOrder);
  return patched(withoutEarlyClosing(contract, log), { expiryDate: expiryByLog(contract, expiryDate, log) });
}

/**
 * The device that finds a package past its date closes it, and may not know what the coach has done on another. That
 * stands, whether he did it before the closing or after.
 */
function withoutEarlyClosing(contract: Contract, log: readonly ContractEvent[]): Contract {
  const at = log.findLastIndex(isClosingByDate);
  const closing = log[at];
  if (contract.status !== 'completed' || contract.completionReason !== 'expired' || !closing) return contract;
  const before = log.slice(0, at).filter((event) => !isClosingByDate(event));
  const open: Contract = { ...contract, status: 'active', pausedAt: null, completedAt: null, completionReason: null };
  const found = before.reduce(withEvent, open);
  const decided = log.slice(at + 1).reduce(withEvent, found);
  if (decided === found && found.status === 'active' && hadRunOut(contract, before, closing)) return contract;
  const { status, pausedAt, completedAt, cancelledAt, completionReason } = decided;
  return { ...contract, status, pausedAt, completedAt, cancelledAt, completionReason };
}

function isClosingByDate({ completionReason }: ContractEvent): boolean {
  return completionReason === 'expired';
}

/** The closing tells which date that device knew, and the days of grace. */
function hadRunOut(contract: Contract, log: readonly ContractEvent[], { createdAt, reason }: ContractEvent): boolean {
  const [, expiredOn, graceDays = 0] = reason?.match(/(\d+-\d+-\d+)(?:, отсрочка (\d+))?/) ?? [];
  if (!expiredOn) return true;
  const expiryDate = expiryByLog(contract, expiredOn, log);
  return expiryDate === expiredOn || addDays(expiryDate, Number(graceDays) + 1) <= dayInLondon(createdAt);
}

/** Days are only ever added, so a date before that of the log was written by a device that had not seen them. */
function expiryByLog(contract: Contract, known: LocalDate, log: readonly ContractEvent[]): LocalDate {
  if (!log.some(({ type }) => type === 'contract_expiry_extended' || type === 'contract_resumed')) return known;
  const { expiryDate } = withLeaveDaysOnce(log).reduce(withEvent, { ...contract, expiryDate: null, pausedAt: null });
  return expiryDate && expiryDate > known ? expiryDate : known;
}

function withEvent(contract: Contract, event: ContractEvent): Contract {
  const { expiryDays, pausedAt } = contract;
  if (event.type === 'contract_activated') {
    const expiryDate = expiryDays === null ? null : addDays(termStart(event), expiryDays);
    return { ...applyContractEvent(contract, event), expiryDate };
  }
  if (event.type === 'contract_resumed' && event.delta === undefined && pausedAt) {
    // An older entry, which lacks its days. On no calendar were they fewer.
    const delta = Math.max(0, Math.floor((Date.parse(event.createdAt) - Date.parse(pausedAt)) / DAY_MS));
    return applyContractEvent(contract, { ...event, delta });
  }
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
