/** What ties a signed-in user to a card at a coach. */
export interface ClientUserAccount {
  readonly id: string;
  /** The coach's user id, a bare uuid; empty when he has deleted his account. */
  readonly coachId: string;
  readonly clientId: string;
  readonly status: string;
  /** The name that he gave himself; the one on the card is the coach's private label. */
  readonly selfName: string | null;
}

export interface ClientRole {
  readonly role: 'client' | 'revoked';
  readonly account: ClientUserAccount;
}

export type ResolvedRole = ClientRole | { readonly role: 'coach' } | { readonly role: 'unlinked' };

/** The account wins over a coach's row. */
export function resolveRole(account: ClientUserAccount | null, hasCoachRow: boolean): ResolvedRole {
  if (account) return { role: account.status === 'revoked' ? 'revoked' : 'client', account };
  return { role: hasCoachRow ? 'coach' : 'unlinked' };
}
