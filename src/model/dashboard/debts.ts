/*
 * Works out the debt tile: the money that present clients owe and the number of their sessions
 * left unpaid. debtTile takes the books apart into slices, and debtsOf puts them together again
 * for the two sums. The result is remembered by the day and those slices, so a change elsewhere in
 * the state hands back the same object.
 */
import { sumOf } from '@/core/arithmetic';
import { presentClients } from '@/model/clients/presentClients';
import { roundMoney } from '@/model/money/amounts';
import { clientBalanceSummary, debtOfClient, type MoneyBooks } from '@/model/money/balance/balanceSummary';
import type { UncoveredBooks } from '@/model/money/charges/uncoveredSessions';
import type { AppState } from '@/model/records/appState';
import type { LocalDate, Money } from '@/model/records/values';
import { memoizedByKey } from '@/model/slices/memoizedByKey';

type Books = MoneyBooks & UncoveredBooks & Pick<AppState, 'clients'>;

/** What all clients owe. One client's advance does not cover another's debt. */
function debtSummary(books: MoneyBooks & Pick<AppState, 'clients'>): Money {
  // Rounded once, after the debts of all clients are added up.
  return roundMoney(sumOf(presentClients(books.clients), ({ id }) => debtOfClient(id, books)));
}

/** The sessions that are owed for without having a price. */
function unpaidSessionsTotal(books: Books, today: LocalDate): number {
  return sumOf(
    presentClients(books.clients),
    ({ id, payerClientId }) => clientBalanceSummary(id, today, books, payerClientId).unpaidSessions,
  );
}

export function debtTile(books: Books, today: LocalDate): { readonly debt: Money; readonly unpaidSessions: number } {
  // The slices go in one by one because the books object may be new while everything in it is
  // unchanged.
  return debtsOf(
    today,
    books.clients,
    books.sessions,
    books.activeContracts,
    books.payments,
    books.contractEvents,
    books.programPurchases,
    books.regulation,
    books.clientPolicyOverrides,
  );
}

/**
 * A slice that either sum comes to need has to be added here, in the call above and in the rebuilt
 * books.
 */
const debtsOf = memoizedByKey(
  (
    today,
    clients: AppState['clients'],
    sessions: AppState['sessions'],
    activeContracts: AppState['activeContracts'],
    payments: AppState['payments'],
    contractEvents: AppState['contractEvents'],
    programPurchases: AppState['programPurchases'],
    regulation: AppState['regulation'],
    clientPolicyOverrides: AppState['clientPolicyOverrides'],
  ) => {
    const money = { activeContracts, payments, contractEvents, programPurchases };
    const books = { ...money, clients, sessions, regulation, clientPolicyOverrides };
    return { debt: debtSummary(books), unpaidSessions: unpaidSessionsTotal(books, today) };
  },
);
