import { isOneOf } from '@/core/narrow';

/** The optional clauses of a regulation, in the order of the coach's grid. What they say is told by `REGULATION_CLAUSES`. */
export const CLAUSE_CODES = [
  'client_lateness',
  'no_show',
  'trainer_unavailable',
  'client_pause',
  'coach_leave_extends_expiry',
  'package_expiry_grace',
  'refund_on_termination_client',
  'overdue_payment_notify',
  'booking_adjacency',
  'prepaid_booking',
  'booking_lead_time',
] as const;

export type ClauseCode = (typeof CLAUSE_CODES)[number];

/** Codes that earlier versions stored, with their successors. */
const SUPERSEDED_CLAUSES: ReadonlyMap<string, ClauseCode> = new Map([
  ['trainer_initiated_transfer', 'trainer_unavailable'],
  ['refund_on_termination_coach', 'refund_on_termination_client'],
]);

function isKnownClauseCode(code: unknown): code is ClauseCode {
  return isOneOf(CLAUSE_CODES, code);
}

export function isClauseEnabled(policy: { readonly enabledClauses: readonly string[] }, code: ClauseCode): boolean {
  return policy.enabledClauses.includes(code);
}

/** Old codes give way to their successors; unknown and repeated ones are dropped; the order stays. */
export function normalizeRegulationClauses(codes: readonly unknown[]): ClauseCode[] {
  const current = codes.map((code) => (typeof code === 'string' && SUPERSEDED_CLAUSES.get(code)) || code);
  return [...new Set(current.filter(isKnownClauseCode))];
}

/** For a regulation or an override. An override without a list of its own inherits the coach's, so it gets none. */
export function normalizePolicyClauses<T extends object>(
  policy: T & { readonly enabledClauses?: readonly string[] },
): T {
  const codes = policy.enabledClauses;
  return codes ? { ...policy, enabledClauses: normalizeRegulationClauses(codes) } : policy;
}
