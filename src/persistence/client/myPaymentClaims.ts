/** «Я оплатил». The sheet calls its sender at every press of the button. */

import { createId } from '@/core/ids/createId';
import { isRefusal, isUniqueViolation } from '@/core/rest/restErrors';
import type { RestSession } from '@/core/rest/restRequest';
import type { PaymentClaim } from '@/model/records/payment';
import type { LocalDate, Money } from '@/model/records/values';
import { insertOrFind } from '@/persistence/coach/insertOrFind';
import { selectRowById } from '@/persistence/coach/tableReads';
import type { PaymentReceiptStorage } from '@/persistence/files/receiptStorage';
import { fromPaymentClaimRow, toPaymentClaimRow } from '@/persistence/rows/paymentRows';
import { deleteUndecidedRow, isAlreadyDecided } from './decidedRows';
import type { Buyer } from './myPurchases';

interface ClaimForm {
  readonly amount: Money;
  readonly paidOn: LocalDate;
  readonly file: Blob | null;
  /** What he saw in his list when he opened the form: nobody sends one of these again. */
  readonly listed?: readonly PaymentClaim[];
}

/** An insert of which nobody knows whether it arrived. */
interface Attempt extends Pick<PaymentClaim, 'id' | 'receiptPath'> {
  readonly file: Blob | null;
}

/** By client, so that they outlast the screen, which he may leave before he tries again. */
const attemptsByClient = new Map<string, Set<Attempt>>();

/**
 * However often it is tried, one payment is reported once, with what was typed last: an earlier attempt that turns out to
 * have arrived is taken for this one, or taken back when it says something else. Fails when the coach has answered that.
 */
export function createClaimSender(
  { auth, clientId, coachId }: Buyer,
  receipts: Pick<PaymentReceiptStorage, 'upload' | 'remove'>,
): (form: ClaimForm) => Promise<PaymentClaim> {
  const attempts = attemptsByClient.get(clientId) ?? new Set<Attempt>();
  attemptsByClient.set(clientId, attempts);

  async function newAttempt(file: Blob | null): Promise<Attempt> {
    const id = createId('pcl');
    return { id, file, receiptPath: file && (await receipts.upload(clientId, id, file)) };
  }

  /** Its id is gone with it: whatever of it is still on its way is refused. */
  async function takeBack(attempt: Attempt): Promise<void> {
    try {
      await deletePaymentClaimRow(attempt.id, auth.current);
    } catch (error) {
      // He is told of it, and what he sends next is another payment.
      if (isAlreadyDecided(error)) attempts.delete(attempt);
      throw error;
    }
    attempts.delete(attempt);
    if (attempt.receiptPath) await receipts.remove(attempt.receiptPath);
  }

  async function send(form: ClaimForm): Promise<PaymentClaim> {
    const { amount, paidOn, file } = form;
    const isMeant = (claim: PaymentClaim) => claim.amount === amount && claim.paidOn === paidOn;
    for (const attempt of attempts) {
      const stored = await selectRowById('payment_claims', attempt.id, auth.current);
      const claim = stored && fromPaymentClaimRow(stored);
      if (claim && isMeant(claim) && attempt.file === file) return claim;
      if (claim) await takeBack(attempt);
    }
    // Under the same id, a first attempt that is still on its way can't become a second claim.
    const attempt = [...attempts].find((earlier) => earlier.file === file) ?? (await newAttempt(file));
    attempts.add(attempt);

    const { id, receiptPath } = attempt;
    const createdAt = new Date().toISOString();
    const claim: PaymentClaim = {
      id,
      clientId,
      amount,
      paidOn,
      receiptPath,
      status: 'pending',
      createdAt,
      resolvedAt: null,
    };
    let sent: PaymentClaim;
    try {
      sent = await insertPaymentClaim(claim, coachId, auth.current);
    } catch (error) {
      if (isRefusal(error) && !isUniqueViolation(error)) {
        attempts.delete(attempt);
        if (receiptPath) await receipts.remove(receiptPath);
      }
      throw error;
    }
    // An earlier attempt may have arrived only now, just before this one.
    return isMeant(sent) ? sent : send(form);
  }

  return async (form) => {
    for (const attempt of attempts) if (form.listed?.some(({ id }) => id === attempt.id)) attempts.delete(attempt);
    const claim = await send(form);
    attempts.clear();
    return claim;
  };
}

/** Fails when the coach has decided meanwhile; the receipt is to be removed only after a success. */
export function deletePaymentClaimRow(claimId: string, session: RestSession): Promise<void> {
  return deleteUndecidedRow('payment_claims', claimId, session);
}

async function insertPaymentClaim(claim: PaymentClaim, coachId: string, session: RestSession): Promise<PaymentClaim> {
  const stored = await insertOrFind('payment_claims', [toPaymentClaimRow(claim, coachId)], session);
  return stored ? fromPaymentClaimRow(stored) : claim;
}
