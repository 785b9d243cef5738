import { formatRubleAmount } from '@/model/money/amounts';
import { roundedSessionPrice } from '@/model/money/balance/contractFinance';
import { findContract } from '@/model/money/contracts/contractIndex';
import { sessionDeductedUnits } from '@/model/money/contracts/deductedUnits';
import { sessionUnits } from '@/model/money/sessionUnits';
import { familyPayerIdOf } from '@/model/money/sharing/familyLinks';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { byId } from '@/model/slices/sliceIndex';
import { findSessionContractId, isImportedSession } from './contractChoice';
import { packageThatPaidForSlot } from './sessionDeduction';

export type PackageBooks = Pick<
  AppState,
  'clients' | 'sessions' | 'activeContracts' | 'serviceVariants' | 'contractEvents'
>;

/** What to tell the coach when the session would take more than its package has left; null when it fits. */
export function sessionOverPackageWarning(session: Session, books: PackageBooks): string | null {
  if (isImportedSession(session)) return null;
  const { clients, activeContracts } = books;
  const payerId = familyPayerIdOf(clients, session.clientId);
  const contractId = findSessionContractId(session, activeContracts, payerId, books.serviceVariants);
  const contract = findContract(activeContracts, contractId);
  if (contract?.status !== 'active') return null;

  if (sessionDeductedUnits(books.contractEvents, session.id) > 0) return null;
  if (packageThatPaidForSlot(session, contract, books)) return null;

  const over = sessionUnits(session) - contract.sessionsLeft;
  if (over <= 0) return null;
  const price = roundedSessionPrice(contract);
  const amount = price > 0 ? ` · ${formatRubleAmount(over * price)}` : '';
  const owner = byId(clients).get(contract.clientId);
  const payer = owner ? ` Платит ${owner.name}.` : '';
  return `Занятие пройдёт сверх блока «${contract.variantName}»${amount}.${payer} При нехватке денег на счёте возникнет долг. Другие услуги не расходуются.`;
}
