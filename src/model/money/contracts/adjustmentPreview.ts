import type { Contract, ContractEvent } from '@/model/records/contract';
import { applyContractEvent } from './applyContractEvent';
import { manualCorrectionEvents } from './contractEvents';
import { eventsOfContract } from './deductedUnits';

const NO_STAMP = { now: '', newId: () => '' };

/** What a manual correction would leave. It is played through the real rule, which gives back only what was charged. */
export function sessionsLeftAfterAdjustment(
  contract: Contract,
  events: readonly ContractEvent[],
  change: number,
): number {
  let adjusted = contract;
  let log = eventsOfContract(events, contract.id);
  for (const event of manualCorrectionEvents(contract.id, change, '', NO_STAMP)) {
    adjusted = applyContractEvent(adjusted, event, log);
    log = [...log, event];
  }
  return adjusted.sessionsLeft;
}
