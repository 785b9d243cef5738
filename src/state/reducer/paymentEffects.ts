/*
 * Handles the actions that change payments, payment claims, package purchases and program
 * purchases. Handlers read the current state and return new values for the slices they touch, or
 * UNCHANGED when the action no longer applies. Merges take in lists of incoming records, while
 * confirmations and rejections act on one stored record and first look at its present state, so a
 * late or repeated decision does not overturn an earlier one.
 */
import type { Patch } from '@/core/fields';
import { mergePaymentClaims, mergeProgramPurchases } from '@/model/money/payments/decisionMerges';
import { pricedAsPaid } from '@/model/money/payments/paidEarlier';
import { isOpenPackagePurchase } from '@/model/money/shop/packagePurchases';
import type { ById } from '@/model/records/action';
import type { PackagePurchase, Payment, PaymentClaim, ProgramPurchase } from '@/model/records/payment';
import type { Instant } from '@/model/records/values';
import { amendById, appended, findById, removeById, replaceById, upsertById } from '@/model/slices/listEdits';
import { type Effects, UNCHANGED } from './effect';

interface ClaimDecision {
  readonly claimId: string;
  readonly resolvedAt: Instant;
}

interface PurchaseDecision {
  readonly purchaseId: string;
  readonly resolvedAt: Instant;
}

export const paymentEffects = {
  ADD_PAYMENT: ({ payments }, payment: Payment) => ({ payments: appended(payments, [payment]) }),

  // pricedAsPaid is given the state from before this edit together with the new payment, so
  // payments and contracts are both worked out from the same old state. DELETE_PAYMENT makes the
  // same call without a payment.
  UPDATE_PAYMENT: (state, payment: Payment) => ({
    payments: replaceById(state.payments, payment),
    activeContracts: pricedAsPaid(state, payment.id, payment),
  }),

  DELETE_PAYMENT: (state, { id }: ById) => ({
    payments: removeById(state.payments, id),
    activeContracts: pricedAsPaid(state, id),
  }),

  MERGE_PAYMENT_CLAIMS: ({ paymentClaims }, incoming: readonly PaymentClaim[]) => ({
    paymentClaims: mergePaymentClaims(paymentClaims, incoming),
  }),

  // A poll may have brought the confirmed claim first: its payment is still needed.
  CONFIRM_PAYMENT_CLAIM: (
    { paymentClaims, payments },
    { claimId, payment, resolvedAt }: ClaimDecision & { payment: Payment },
  ) => {
    // An unknown or rejected claim adds no payment. A claim that is already confirmed still
    // passes, and keeps its own resolvedAt: stored at 10:00 and confirmed here with 10:05, it
    // stays at 10:00. The upsert keeps a repeated action from adding the payment twice.
    const claim = findById(paymentClaims, claimId);
    if (!claim || claim.status === 'rejected') return UNCHANGED;
    return {
      payments: upsertById(payments, payment),
      paymentClaims: amendById(paymentClaims, claimId, {
        status: 'confirmed',
        resolvedAt: claim.resolvedAt ?? resolvedAt,
      }),
    };
  },

  REJECT_PAYMENT_CLAIM: ({ paymentClaims }, { claimId, resolvedAt }: ClaimDecision) => ({
    paymentClaims: decide(paymentClaims, claimId, { status: 'rejected', resolvedAt }),
  }),

  MERGE_PACKAGE_PURCHASES: ({ packagePurchases }, incoming: readonly PackagePurchase[]) => ({
    packagePurchases: mergePaymentClaims(packagePurchases, incoming),
  }),

  CONFIRM_PACKAGE_PURCHASE: (
    { packagePurchases },
    { purchaseId, contractId, resolvedAt }: PurchaseDecision & { contractId: string },
  ) => ({
    packagePurchases: decide(packagePurchases, purchaseId, { status: 'confirmed', contractId, resolvedAt }),
  }),

  // Being open depends on the contracts as well as on the purchase, so decide, which looks at the
  // status alone, is not enough here.
  REJECT_PACKAGE_PURCHASE: ({ packagePurchases, activeContracts }, { purchaseId, resolvedAt }: PurchaseDecision) => {
    const purchase = findById(packagePurchases, purchaseId);
    return purchase && isOpenPackagePurchase(purchase, activeContracts)
      ? { packagePurchases: amendById(packagePurchases, purchaseId, { status: 'rejected', resolvedAt }) }
      : UNCHANGED;
  },

  MERGE_PROGRAM_PURCHASES: ({ programPurchases }, incoming: readonly ProgramPurchase[]) => ({
    programPurchases: mergeProgramPurchases(programPurchases, incoming),
  }),

  PROGRAM_PURCHASE_REFUNDED: ({ programPurchases }, purchase: ProgramPurchase) => ({
    programPurchases: replaceById(programPurchases, purchase),
  }),
} satisfies Effects;

/** What is decided once stays decided. */
function decide<T extends PaymentClaim | PackagePurchase>(
  list: readonly T[],
  id: string,
  decision: NoInfer<Patch<T>>,
): readonly T[] {
  // An unknown id or a status other than pending gives back the very same list, so a second
  // decision changes neither the status nor resolvedAt.
  return findById(list, id)?.status === 'pending' ? amendById(list, id, decision) : list;
}
