/*
 * Keeps the coach's invitation codes in the `coach_invites` table: a code is inserted, listed
 * while it is open, and closed by a time stamp. The code itself comes from the caller.
 */
import { toDbIdOrNull } from '@/core/ids/dbIds';
import { eqFilter } from '@/core/rest/filters';
import type { RestSession } from '@/core/rest/restRequest';
import { selectAll } from '@/core/rest/selectAll';
import { insertRows, patchByColumn } from '@/core/rest/writeRows';
import type { Instant } from '@/model/records/values';
import { asText, idOrNull } from '@/persistence/rows/columns';

export const INVITE_SHARE_TEXT = 'Приглашение в Kestrova — откройте ссылку, чтобы подключиться.';

interface CoachInvite {
  readonly code: string;
  /** The card that the code is bound to, for one use. Null: the general link, for anybody. */
  readonly clientId: string | null;
  readonly createdAt: Instant;
}

/** Newest first. */
export async function listOpenInvites(session: RestSession, coachId: string): Promise<CoachInvite[]> {
  // Open means neither revoked nor redeemed. The server applies both tests, so closed invitations
  // are not even transferred.
  const open = `${eqFilter('coach_id', coachId)}&revoked_at=is.null&redeemed_at=is.null`;
  const rows = await selectAll(
    'coach_invites',
    `select=code,client_id,created_at&${open}&order=created_at.desc`,
    session,
  );
  return rows.map((row) => ({
    code: asText(row['code']),
    clientId: idOrNull('c', row['client_id']),
    createdAt: asText(row['created_at']),
  }));
}

export function createInvite(
  session: RestSession,
  coachId: string,
  code: string,
  clientId: string | null,
): Promise<void> {
  // The card's id is converted to the database's form here, and `listOpenInvites` converts it
  // back.
  return insertRows('coach_invites', [{ code, coach_id: coachId, client_id: toDbIdOrNull(clientId) }], session);
}

export function revokeInvite(session: RestSession, code: string): Promise<void> {
  // The row stays and gets the device's time. For `listOpenInvites` the exact time doesn't matter:
  // any value but null takes the code off the list.
  return patchByColumn('coach_invites', 'code', code, { revoked_at: new Date().toISOString() }, session);
}
