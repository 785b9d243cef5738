import { sumOf } from '@/core/arithmetic';
import { type MoneyBooks, moneyOnAccount } from '@/model/money/balance/balanceSummary';
import { isRefunded } from '@/model/money/balance/contractCost';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import type { Money } from '@/model/records/values';
import { amendById } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';
import { sessionChargesOfContract } from './deductedUnits';

/** Unless it was refunded, a cancelled package was never sold: all that was paid for it lies on the account again. */
export function accountAfterCancellation({ id, clientId }: Contract, books: MoneyBooks): Money {
  const activeContracts = amendById(books.activeContracts, id, { status: 'cancelled' });
  return moneyOnAccount(clientId, { ...books, activeContracts });
}

/** What was held on it then waits for another package. After a refund it has been paid for. */
export function unpaidAfterCancellation(
  contract: Contract,
  { payments, contractEvents }: MoneyBooks,
  sessions: readonly Session[],
): number {
  if (isRefunded(contract, payments)) return 0;
  return sumOf([...sessionChargesOfContract(contractEvents, contract.id)], ([sessionId, units]) =>
    byId(sessions).get(sessionId)?.status === 'done' ? units : 0,
  );
}
