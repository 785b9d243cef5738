import { formatRubleAmount } from '@/model/money/amounts';
import { roundedSessionPrice } from '@/model/money/balance/contractFinance';
import { sessionDeductedUnits } from '@/model/money/contracts/deductedUnits';
import { sessionUnits } from '@/model/money/sessionUnits';
import type { Session } from '@/model/records/session';
import { byId } from '@/model/slices/sliceIndex';
import { isImportedSession } from './contractChoice';
import { type ChargeBooks, packageThatPaidForSlot } from './sessionDeduction';
import { packageOfSession, payingPackage } from './sessionPackage';

/**
 * What to tell the coach when the session would take more than its package has left, or comes after the package's end;
 * null when it fits.
 */
export function sessionOverPackageWarning(session: Session, books: ChargeBooks): string | null {
  if (isImportedSession(session) || sessionDeductedUnits(books.contractEvents, session.id) > 0) return null;
  const contract = payingPackage(session, books);
  if (!contract) {
    const ended = packageOfSession(session, books);
    return ended?.status === 'active'
      ? `Занятие после срока блока «${ended.variantName}» — с него оно не спишется.`
      : null;
  }
  if (contract.status !== 'active') return null;
  if (packageThatPaidForSlot(session, contract, books)) return null;

  const over = sessionUnits(session) - contract.sessionsLeft;
  if (over <= 0) return null;
  const price = roundedSessionPrice(contract);
  const amount = price > 0 ? ` · ${formatRubleAmount(over * price)}` : '';
  const owner = byId(books.clients).get(contract.clientId);
  const payer = owner ? ` Платит ${owner.name}.` : '';
  return `Занятие пройдёт сверх блока «${contract.variantName}»${amount}.${payer} При нехватке денег на счёте возникнет долг. Другие услуги не расходуются.`;
}
