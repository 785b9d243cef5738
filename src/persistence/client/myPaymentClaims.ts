/** «Я оплатил». The sheet makes its sender once, when it opens, and calls it at every press of the button. */

import { createId } from '@/core/ids/createId';
import { isRefusal, isUniqueViolation } from '@/core/rest/restErrors';
import type { RestSession } from '@/core/rest/restRequest';
import type { PaymentClaim } from '@/model/records/payment';
import type { LocalDate, Money } from '@/model/records/values';
import { insertOrFind } from '@/persistence/coach/insertOrFind';
import { selectRowById } from '@/persistence/coach/tableReads';
import type { PaymentReceiptStorage } from '@/persistence/files/receiptStorage';
import { fromPaymentClaimRow, toPaymentClaimRow } from '@/persistence/rows/paymentRows';
import { deleteUndecidedRow } from './decidedRows';
import type { Buyer } from './myPurchases';

interface ClaimForm {
  readonly amount: Money;
  readonly paidOn: LocalDate;
  readonly file: Blob | null;
}

/** An insert of which nobody knows whether it arrived. */
interface Attempt extends Pick<PaymentClaim, 'id' | 'receiptPath'> {
  readonly file: Blob | null;
}

/** The sender gives the claim as it is stored: that of an earlier attempt, when one turns out to have arrived. */
export function createClaimSender(
  { auth, clientId, coachId }: Buyer,
  receipts: Pick<PaymentReceiptStorage, 'upload' | 'remove'>,
): (form: ClaimForm) => Promise<PaymentClaim> {
  const attempts = new Set<Attempt>();

  async function newAttempt(file: Blob | null): Promise<Attempt> {
    const id = createId('pcl');
    return { id, file, receiptPath: file && (await receipts.upload(clientId, id, file)) };
  }

  async function send({ amount, paidOn, file }: ClaimForm): Promise<PaymentClaim> {
    for (const { id } of attempts) {
      const stored = await selectRowById('payment_claims', id, auth.current);
      if (stored) return fromPaymentClaimRow(stored);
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
    try {
      return await insertPaymentClaim(claim, coachId, auth.current);
    } catch (error) {
      if (isRefusal(error) && !isUniqueViolation(error)) {
        attempts.delete(attempt);
        if (receiptPath) await receipts.remove(receiptPath);
      }
      throw error;
    }
  }

  return async (form) => {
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
