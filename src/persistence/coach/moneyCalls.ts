/** Claims and purchases: the lists, and the coach's decisions. */

import { toDbId, toDbIdOrNull } from '@/core/ids/dbIds';
import type { RestSession } from '@/core/rest/restRequest';
import { callRpc, callRpcVoid } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import type { PackagePurchase, Payment, ProgramPurchase } from '@/model/records/payment';
import { asRows } from '@/persistence/rows/columns';
import {
  fromPackagePurchaseRow,
  fromPaymentClaimRow,
  fromPaymentRow,
  fromProgramPurchaseRow,
} from '@/persistence/rows/paymentRows';
import { clientLoader, coachLoader } from './tableReads';

/**
 * Lists payment claims, package purchases and program purchases, newest first, and carries the
 * coach's decisions to server procedures. Each list is described once and given to two loaders,
 * one filtering by coach and one by client. Confirmations and refunds go through `callForRow` and
 * give back the changed record, while rejections give back nothing.
 */
const CLAIMS = ['payment_claims', 'order=created_at.desc', fromPaymentClaimRow] as const;
export const listCoachPaymentClaims = coachLoader(...CLAIMS);
export const listClientPaymentClaims = clientLoader(...CLAIMS);

/**
 * `as const` keeps this a tuple of three, which is what lets it be spread into the loaders' three
 * parameters; as a plain array it would not pass the type check.
 */
const PACKAGE_PURCHASES = ['package_purchases', 'order=created_at.desc', fromPackagePurchaseRow] as const;
export const listCoachPackagePurchases = coachLoader(...PACKAGE_PURCHASES);
export const listClientPackagePurchases = clientLoader(...PACKAGE_PURCHASES);

const PROGRAM_PURCHASES = ['program_purchases', 'order=created_at.desc', fromProgramPurchaseRow] as const;
export const listCoachProgramPurchases = coachLoader(...PROGRAM_PURCHASES);
export const listClientProgramPurchases = clientLoader(...PROGRAM_PURCHASES);

export async function rpcConfirmPaymentClaim(
  claimId: string,
  contractId: string | null,
  session: RestSession,
): Promise<Payment> {
  // A claim may be confirmed without a contract, so null is accepted here, unlike in the
  // confirmation of a package purchase.
  const args = { p_claim: toDbId(claimId), p_contract: toDbIdOrNull(contractId) };
  return fromPaymentRow(await callForRow('confirm_payment_claim', args, session, 'платёж не вернулся'));
}

export function rpcRejectPaymentClaim(claimId: string, session: RestSession): Promise<void> {
  return callRpcVoid('reject_payment_claim', { p_claim: toDbId(claimId) }, session);
}

/** Makes no package: the caller issues it under this contract id. */
export async function rpcConfirmPackagePurchase(
  purchaseId: string,
  contractId: string,
  session: RestSession,
): Promise<PackagePurchase> {
  // Both ids are converted for the database, so the contract that the caller issues later must
  // carry the same id as was given here.
  const args = { p_purchase: toDbId(purchaseId), p_contract: toDbId(contractId) };
  return fromPackagePurchaseRow(await callForRow('confirm_package_purchase', args, session, 'заявка не вернулась'));
}

export function rpcRejectPackagePurchase(
  purchaseId: string,
  contractId: string | null,
  session: RestSession,
): Promise<void> {
  const args = { p_purchase: toDbId(purchaseId), p_contract: toDbIdOrNull(contractId) };
  return callRpcVoid('reject_package_purchase', args, session);
}

export async function rpcRefundProgramPurchase(purchaseId: string, session: RestSession): Promise<ProgramPurchase> {
  const args = { p_purchase: toDbId(purchaseId) };
  return fromProgramPurchaseRow(await callForRow('refund_program_purchase', args, session, 'покупка не вернулась'));
}

/**
 * Takes the first row of the procedure's answer and ignores further ones. Without a row it throws,
 * for example "confirm_payment_claim: платёж не вернулся". That error comes after the server has
 * answered the call, so it does not prove that the decision was not stored.
 */
async function callForRow(procedure: string, args: object, session: RestSession, noRowText: string): Promise<Row> {
  const [row] = asRows(await callRpc(procedure, args, session));
  if (!row) throw new Error(`${procedure}: ${noRowText}`);
  return row;
}
