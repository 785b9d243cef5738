/*
 * Looks up the client account that belongs to a user and turns its row into the model's record, or
 * gives null when there is no row.
 */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { eqFilter } from '@/core/rest/filters';
import { selectAll } from '@/core/rest/selectAll';
import type { ClientUserAccount } from '@/model/profile/role';
import { asId, asText } from '@/persistence/rows/columns';

export async function fetchClientAccount(
  sessionRef: AuthSessionRef,
  userId: string,
): Promise<ClientUserAccount | null> {
  const [row] = await selectAll('client_accounts', eqFilter('user_id', userId), sessionRef.current);
  if (!row) return null;
  // A name of blanks only is trimmed to nothing and becomes null.
  return {
    id: asText(row['id']),
    coachId: asText(row['coach_id']),
    clientId: asId('c', row['client_id']),
    status: asText(row['status']),
    selfName: asText(row['self_name']).trim() || null,
  };
}
