import { type MoneyBooks, moneyOnAccount } from '@/model/money/balance/balanceSummary';
import type { Contract } from '@/model/records/contract';
import type { Money } from '@/model/records/values';
import { amendById } from '@/model/slices/listEdits';

/** Unless it was refunded, a cancelled package was never sold: all that was paid for it lies on the account again. */
export function accountAfterCancellation({ id, clientId }: Contract, books: MoneyBooks): Money {
  const activeContracts = amendById(books.activeContracts, id, { status: 'cancelled' });
  return moneyOnAccount(clientId, { ...books, activeContracts });
}
