import { formatRubleAmount } from '@/model/money/amounts';
import { roundedSessionPrice } from '@/model/money/balance/contractFinance';
import { sessionDeductedUnits } from '@/model/money/contracts/deductedUnits';
import { sessionUnits } from '@/model/money/sessionUnits';
import type { Session } from '@/model/records/session';
import { byId } from '@/model/slices/sliceIndex';
import { isImportedSession } from './contractChoice';
import { packageThatPaidForSlot } from './sessionDeduction';
import { type PackageBooks, packageOfSession } from './sessionPackage';

/** What to tell the coach when the session would take more than its package has left; null when it fits. */
export function sessionOverPackageWarning(session: Session, books: PackageBooks): string | null {
  if (isImportedSession(session)) return null;
  const contract = packageOfSession(session, books);
  if (contract?.status !== 'active') return null;

  if (sessionDeductedUnits(books.contractEvents, session.id) > 0) return null;
  if (packageThatPaidForSlot(session, contract, books)) return null;

  const over = sessionUnits(session) - contract.sessionsLeft;
  if (over <= 0) return null;
  const price = roundedSessionPrice(contract);
  const amount = price > 0 ? ` · ${formatRubleAmount(over * price)}` : '';
  const owner = byId(books.clients).get(contract.clientId);
  const payer = owner ? ` Платит ${owner.name}.` : '';
  return `Занятие пройдёт сверх блока «${contract.variantName}»${amount}.${payer} При нехватке денег на счёте возникнет долг. Другие услуги не расходуются.`;
}
