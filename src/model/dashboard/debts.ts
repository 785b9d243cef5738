import { sumOf } from '@/core/arithmetic';
import { presentClients } from '@/model/clients/presentClients';
import { roundMoney } from '@/model/money/amounts';
import { clientBalanceSummary, debtOfClient, type MoneyBooks } from '@/model/money/balance/balanceSummary';
import type { AppState } from '@/model/records/appState';
import type { LocalDate, Money } from '@/model/records/values';
import { memoizedByKey } from '@/model/slices/memoizedByKey';

/** What all clients owe. One client's advance does not cover another's debt. */
function debtSummary(books: MoneyBooks & Pick<AppState, 'clients'>): Money {
  return roundMoney(sumOf(presentClients(books.clients), ({ id }) => debtOfClient(id, books)));
}

/** The sessions that are owed for without having a price. */
function unpaidSessionsTotal(books: MoneyBooks & Pick<AppState, 'clients' | 'sessions'>, today: LocalDate): number {
  return sumOf(
    presentClients(books.clients),
    ({ id, payerClientId }) => clientBalanceSummary(id, today, books, payerClientId).unpaidSessions,
  );
}

export function debtTile(
  books: MoneyBooks & Pick<AppState, 'clients' | 'sessions'>,
  today: LocalDate,
): { readonly debt: Money; readonly unpaidSessions: number } {
  const { clients, sessions, activeContracts, payments, contractEvents, programPurchases } = books;
  return debtsOf(today, clients, sessions, activeContracts, payments, contractEvents, programPurchases);
}

const debtsOf = memoizedByKey(
  (
    today,
    clients: AppState['clients'],
    sessions: AppState['sessions'],
    activeContracts: AppState['activeContracts'],
    payments: AppState['payments'],
    contractEvents: AppState['contractEvents'],
    programPurchases: AppState['programPurchases'],
  ) => {
    const books = { clients, sessions, activeContracts, payments, contractEvents, programPurchases };
    return { debt: debtSummary(books), unpaidSessions: unpaidSessionsTotal(books, today) };
  },
);
