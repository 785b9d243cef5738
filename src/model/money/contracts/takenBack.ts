/**
 * A restored backup also takes back how a package has changed since. Events are never deleted, so one that is written
 * then names those that no longer count.
 */
import type { Stamp } from '@/model/money/stamp';
import type { ContractEvent } from '@/model/records/contract';
import { memoized } from '@/model/slices/memoized';
import { newContractEvent } from './contractEvents';

/** Stored in the log, which knows by it what was taken back. To reword it, show another text. */
const RESTORED = 'Восстановлен из копии без ';

export function takingBackEvent(contractId: string, events: readonly ContractEvent[], stamp: Stamp): ContractEvent {
  const reason = RESTORED + events.map(({ id }) => id).join(' ');
  return newContractEvent(contractId, 'contract_reactivated', stamp, { reason });
}

/** The log of one package, in the order of time, as if neither had been written. */
export const withoutTakenBack = memoized((log: readonly ContractEvent[]): readonly ContractEvent[] => {
  if (!log.some(isTakingBack)) return log;
  const takenBack = new Set<string>();
  // The backup may know of an earlier one, or take that back as well.
  for (const { id, reason } of log.filter(isTakingBack).reverse()) {
    if (!takenBack.has(id)) for (const name of reason.slice(RESTORED.length).split(' ')) takenBack.add(name);
  }
  return log.filter((event) => !isTakingBack(event) && !takenBack.has(event.id));
});

function isTakingBack(event: ContractEvent): event is ContractEvent & { readonly reason: string } {
  return event.type === 'contract_reactivated' && event.reason?.startsWith(RESTORED) === true;
}
