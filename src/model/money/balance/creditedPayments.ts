import { clamp, sumOf } from '@/core/arithmetic';
import { patched } from '@/core/fields';
import { roundMoney } from '@/model/money/amounts';
import { findContract } from '@/model/money/contracts/contractIndex';
import { eventsOfContract, withoutLaterSessions } from '@/model/money/contracts/deductedUnits';
import { confirmedPaymentsOfClient, isForgivenPayment, sumSignedAmounts } from '@/model/money/payments/paymentSums';
import type { AppState } from '@/model/records/appState';
import type { Payment, ProgramPurchase } from '@/model/records/payment';
import type { Instant, Money } from '@/model/records/values';
import { chargedContractsOfClient, contractCost, isChargedContract } from './contractCost';

type Books = Pick<AppState, 'activeContracts' | 'payments' | 'contractEvents' | 'programPurchases'>;

/**
 * The client's payments as his account counts them. A forgiven debt is worth what was owed then and still is: it never
 * turns into money, and pays for nothing later. The server keeps the same rule in `app.forgiven_money`.
 */
export function creditedPayments(clientId: string, books: Books): readonly Payment[] {
  const own = confirmedPaymentsOfClient(books.payments, clientId);
  const forgiven = own.filter(isForgivenPayment).sort((a, b) => Date.parse(a.createdAt) - Date.parse(b.createdAt));
  if (forgiven.length === 0) return own;

  const worth = new Map<string, Money>();
  let credited = 0;
  for (const payment of forgiven) {
    const contract = findContract(books.activeContracts, payment.contractId);
    // On a package that was never sold there was no debt.
    if (contract?.status === 'cancelled' && !isChargedContract(contract, books.payments)) continue;
    const owed = owedSince(payment.createdAt, clientId, own, books) - credited;
    const amount = clamp(roundMoney(owed), 0, payment.amount);
    credited += amount;
    worth.set(payment.id, amount);
  }
  return own
    .map((payment) => (isForgivenPayment(payment) ? patched(payment, { amount: worth.get(payment.id) ?? 0 }) : payment))
    .filter((payment) => !isForgivenPayment(payment) || payment.amount > 0);
}

/** Of what the client has been charged by then and what still stands, the part that he had not paid. */
export function owedSince(moment: Instant, clientId: string, own: readonly Payment[], books: Books): Money {
  const isKnown = ({ createdAt }: { readonly createdAt: Instant }) => !(Date.parse(createdAt) > Date.parse(moment));
  const payments = own.filter(isKnown);
  const packages = chargedContractsOfClient(clientId, books).filter(isKnown);
  const programs = activeProgramsOfClient(books.programPurchases, clientId).filter(isKnown);
  return (
    sumOf(programs, ({ price }) => price) +
    sumOf(packages, (contract) => {
      const contractEvents = withoutLaterSessions(eventsOfContract(books.contractEvents, contract.id), moment);
      return contractCost({ ...contract, status: 'active' }, { payments, contractEvents });
    }) -
    sumSignedAmounts(payments)
  );
}

export function activeProgramsOfClient(
  purchases: readonly ProgramPurchase[],
  clientId: string,
): readonly ProgramPurchase[] {
  return purchases.filter((it) => it.clientId === clientId && it.status === 'active');
}
