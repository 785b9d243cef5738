import { applyContractEvent } from '@/model/money/contracts/applyContractEvent';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Contract, ContractEvent } from '@/model/records/contract';
import { appended, findById, replaceById, updateById } from '@/model/slices/listEdits';

export type ContractLists = Pick<AppState, 'activeContracts' | 'contractEvents'>;

/** Applies an event to its contract and logs it. Without the contract, or when the outcome does not count, neither. */
export function applyContractEventToLists(
  lists: ContractLists,
  event: ContractEvent,
  counts: (before: Contract, after: Contract) => boolean = () => true,
): ContractLists {
  const { activeContracts, contractEvents } = lists;
  const before = findById(activeContracts, event.contractId);
  const after = before && applyContractEvent(before, event, contractEvents);
  return before && after && counts(before, after)
    ? { activeContracts: replaceById(activeContracts, after), contractEvents: appended(contractEvents, [event]) }
    : { activeContracts, contractEvents };
}

/** Moves a client's old balance, the one from before packages, by some units. */
export function adjustContractSessionsLeft(
  clients: readonly Client[],
  clientId: string,
  units: number,
): readonly Client[] {
  if (units === 0) return clients;
  return updateById(clients, clientId, (client) => ({ ...client, sessionsLeft: client.sessionsLeft + units }));
}
