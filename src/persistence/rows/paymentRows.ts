/** Payments, and what a client sends for the coach to decide: claims and purchases. */

import { toDbId, toDbIdOrNull } from '@/core/ids/dbIds';
import { textOrNull } from '@/core/narrow';
import type { Row } from '@/core/rest/selectAll';
import {
  DECISION_STATUSES,
  PAYMENT_KINDS,
  PAYMENT_METHODS,
  PAYMENT_STATUSES,
  type PackagePurchase,
  type Payment,
  type PaymentClaim,
  PROGRAM_PURCHASE_STATUSES,
  type ProgramPurchase,
} from '@/model/records/payment';
import { asId, asNumber, asText, choiceIfAny, idOrNull, numberOrNull } from './columns';
import { asSessionType } from './serviceRows';

/**
 * A payment without a kind is stored as 'payment', the same value that fromPaymentRow gives a row
 * whose kind is null, so both directions agree.
 */
export function toPaymentRow(payment: Payment, coachId: string) {
  return {
    id: toDbId(payment.id),
    coach_id: coachId,
    client_id: toDbId(payment.clientId),
    contract_id: toDbIdOrNull(payment.contractId),
    amount: payment.amount,
    paid_at: payment.paidAt,
    method: payment.method,
    status: payment.status,
    kind: payment.kind ?? 'payment',
    note: payment.note,
    created_at: payment.createdAt || null,
  };
}

/**
 * An unknown status reads as 'pending', so a payment is not taken for a settled one by mistake. An
 * unknown method becomes 'other'.
 */
export function fromPaymentRow(row: Row): Payment {
  return {
    id: asId('pay', row['id']),
    clientId: asId('c', row['client_id']),
    contractId: idOrNull('ac', row['contract_id']),
    amount: asNumber(row['amount']),
    paidAt: asText(row['paid_at']),
    method: choiceIfAny(PAYMENT_METHODS, row['method']) ?? 'other',
    status: choiceIfAny(PAYMENT_STATUSES, row['status']) ?? 'pending',
    kind: choiceIfAny(PAYMENT_KINDS, row['kind']) ?? 'payment',
    note: asText(row['note']),
    createdAt: asText(row['created_at']),
  };
}

/** The note is the coach's own. */
export function fromClientPaymentRow(row: Row): Payment {
  // The empty note comes after the spread and so replaces whatever note the row holds. The rest is
  // read just as for the coach, so a new payment field shows up here too unless it is blanked in
  // the same way.
  return fromPaymentRow({ ...row, note: '' });
}

/**
 * Meant for a claim being sent in: the status is 'pending' whatever the record says, and
 * resolved_at is left out of the row.
 */
export function toPaymentClaimRow(claim: PaymentClaim, coachId: string) {
  return {
    id: toDbId(claim.id),
    coach_id: coachId,
    client_id: toDbId(claim.clientId),
    amount: claim.amount,
    paid_on: claim.paidOn,
    receipt_path: claim.receiptPath,
    status: 'pending',
    created_at: claim.createdAt,
  };
}

/** A claim with the coach's answer. */
export function toWholePaymentClaimRow(claim: PaymentClaim, coachId: string) {
  // The status must follow the spread to replace the fixed 'pending'. For a claim not yet decided,
  // resolved_at is sent as it stands in the record.
  return { ...toPaymentClaimRow(claim, coachId), status: claim.status, resolved_at: claim.resolvedAt };
}

/**
 * An unknown status counts as undecided, like that of a package purchase below.
 */
export function fromPaymentClaimRow(row: Row): PaymentClaim {
  return {
    id: asId('pcl', row['id']),
    clientId: asId('c', row['client_id']),
    amount: asNumber(row['amount']),
    paidOn: asText(row['paid_on']),
    receiptPath: textOrNull(row['receipt_path']),
    status: choiceIfAny(DECISION_STATUSES, row['status']) ?? 'pending',
    createdAt: asText(row['created_at']),
    resolvedAt: textOrNull(row['resolved_at']),
  };
}

/** A buyer sends only the package's id: the terms are the server's to fill in. */
export function toWholePackagePurchaseRow(purchase: PackagePurchase, coachId: string) {
  // The name, number of sessions, price and expiry are written from the purchase itself, not
  // looked up through variant_id, which may be null.
  return {
    id: toDbId(purchase.id),
    coach_id: coachId,
    client_id: toDbId(purchase.clientId),
    variant_id: toDbIdOrNull(purchase.variantId),
    variant_name: purchase.variantName,
    sessions_count: purchase.sessionsCount,
    price: purchase.price,
    expiry_days: purchase.expiryDays,
    session_type: purchase.sessionType,
    status: purchase.status,
    contract_id: toDbIdOrNull(purchase.contractId),
    created_at: purchase.createdAt,
    resolved_at: purchase.resolvedAt,
  };
}

/**
 * The terms come from the purchase's own columns, so a row whose variant_id is null still reads
 * with its name and price. expiryDays stays null when the row has no number, which keeps it apart
 * from 0.
 */
export function fromPackagePurchaseRow(row: Row): PackagePurchase {
  return {
    id: asId('pp', row['id']),
    clientId: asId('c', row['client_id']),
    variantId: idOrNull('sv', row['variant_id']),
    variantName: asText(row['variant_name']),
    sessionsCount: asNumber(row['sessions_count']),
    price: asNumber(row['price']),
    expiryDays: numberOrNull(row['expiry_days']),
    sessionType: asSessionType(row['session_type']),
    status: choiceIfAny(DECISION_STATUSES, row['status']) ?? 'pending',
    contractId: idOrNull('ac', row['contract_id']),
    createdAt: asText(row['created_at']),
    resolvedAt: textOrNull(row['resolved_at']),
  };
}

/**
 * Here the program's id may be null while program_name and price still say what was bought.
 */
export function toWholeProgramPurchaseRow(purchase: ProgramPurchase, coachId: string) {
  return {
    id: toDbId(purchase.id),
    coach_id: coachId,
    client_id: toDbId(purchase.clientId),
    program_id: toDbIdOrNull(purchase.programId),
    program_name: purchase.programName,
    price: purchase.price,
    status: purchase.status,
    created_at: purchase.createdAt,
    refunded_at: purchase.refundedAt,
  };
}

/**
 * Unlike claims and package purchases, this has statuses of its own and falls back to 'active',
 * not 'pending': there is no decision of the coach to wait for.
 */
export function fromProgramPurchaseRow(row: Row): ProgramPurchase {
  return {
    id: asId('prp', row['id']),
    clientId: asId('c', row['client_id']),
    programId: idOrNull('p', row['program_id']),
    programName: asText(row['program_name']),
    price: asNumber(row['price']),
    status: choiceIfAny(PROGRAM_PURCHASE_STATUSES, row['status']) ?? 'active',
    createdAt: asText(row['created_at']),
    refundedAt: textOrNull(row['refunded_at']),
  };
}
