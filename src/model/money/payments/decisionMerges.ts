import type { DecisionStatus, ProgramPurchase } from '@/model/records/payment';
import { mergeByStatus } from '@/model/slices/mergeByStatus';

const CLAIM_STATUS_ORDER: Readonly<Record<DecisionStatus, number>> = { pending: 0, confirmed: 1, rejected: 1 };

/** Serves package purchases too: the coach's decision stays while the server still reports them pending. */
export function mergePaymentClaims<T extends { readonly id: string; readonly status: DecisionStatus }>(
  stored: readonly T[],
  incoming: readonly T[],
): readonly T[] {
  return mergeByStatus(stored, incoming, CLAIM_STATUS_ORDER);
}

export function mergeProgramPurchases(
  stored: readonly ProgramPurchase[],
  incoming: readonly ProgramPurchase[],
): readonly ProgramPurchase[] {
  return mergeByStatus(stored, incoming, { active: 0, refunded: 1 });
}
