import { toLocalDateFromIso } from '@/core/dates/localDate';
import { isContractExhausted } from '@/model/money/contracts/contractIndex';
import { eventsOfContract, signedUnits } from '@/model/money/contracts/deductedUnits';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { LocalDate } from '@/model/records/values';

/**
 * The day of the charge that took the last session. The log tells it, since a used-up package stays open until the coach
 * closes it: further sessions may still be charged to it. Null while something is left.
 */
export function usedUpOn(contract: Contract, events: readonly ContractEvent[]): LocalDate | null {
  if (!isContractExhausted(contract)) return null;
  let used = 0;
  let last: ContractEvent | undefined;
  for (const event of eventsOfContract(events, contract.id)) {
    const before = used;
    used += signedUnits(event);
    if (used > before && before < contract.sessionsTotal) last = event;
  }
  return last ? toLocalDateFromIso(last.createdAt) : null;
}
