/** Friend requests as the coach who decides them and the client who invited see them. */

import { fromDbId, fromDbIdOrNull, toDbId, toDbIdOrNull } from '@/core/ids/dbIds';
import { isOneOf, isRecord, listOf, textOrNull } from '@/core/narrow';
import { callRpc, callRpcVoid, type RestSession } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { FRIEND_REQUEST_STATUSES, type FriendRequest } from '@/model/records/client';
import { selectCoachRows } from '@/persistence/coach/tableReads';

interface MyFriend extends Pick<FriendRequest, 'id' | 'name' | 'status' | 'wasClient' | 'createdAt'> {
  /** The coach has granted the reward for this friend. */
  readonly gifted: boolean;
}

/** The code of the signed-in client's link for friends; empty when he has none. */
export async function fetchFriendCode(session: RestSession): Promise<string> {
  return textOrNull(await callRpc('friend_code', {}, session)) ?? '';
}

export async function fetchMyFriends(session: RestSession): Promise<MyFriend[]> {
  const rows = listOf(await callRpc('my_friends', {}, session)).filter(isRecord);
  return rows.map((row) => ({ ...sharedFields(row), gifted: row['gifted'] === true }));
}

/** Newest first, without the withdrawn ones. */
export async function listFriendRequests(coachId: string, session: RestSession): Promise<FriendRequest[]> {
  const rows = await selectCoachRows('friend_requests', coachId, 'order=created_at.desc', session);
  return rows.filter((row) => row['status'] !== 'withdrawn').map(fromFriendRequestRow);
}

/** The local id of the card that the server made or linked; null when the request is gone. */
export async function acceptFriendRequestRemote(requestId: string, session: RestSession): Promise<string | null> {
  const cardId = textOrNull(await callRpc('accept_friend_request', { p_id: toDbId(requestId) }, session));
  return cardId ? fromDbId('c', cardId) : null;
}

export function declineFriendRequestRemote(requestId: string, session: RestSession): Promise<void> {
  return callRpcVoid('decline_friend_request', { p_id: toDbId(requestId) }, session);
}

export function toFriendRequestRow(request: FriendRequest, coachId: string) {
  return {
    id: toDbId(request.id),
    coach_id: coachId,
    referrer_client_id: toDbIdOrNull(request.referrerClientId),
    name: request.name,
    initials: request.initials,
    color: request.color,
    status: request.status,
    was_client: request.wasClient,
    client_id: toDbIdOrNull(request.clientId),
    created_at: request.createdAt,
    resolved_at: request.resolvedAt,
  };
}

function fromFriendRequestRow(row: Row): FriendRequest {
  const shared = sharedFields(row);
  return {
    ...shared,
    id: fromDbId('fr', shared.id),
    referrerClientId: fromDbIdOrNull('c', textOrNull(row['referrer_client_id'])),
    initials: textOrNull(row['initials']) ?? '',
    color: textOrNull(row['color']) ?? '',
    clientId: fromDbIdOrNull('c', textOrNull(row['client_id'])),
    resolvedAt: textOrNull(row['resolved_at']),
  };
}

function sharedFields(row: Row): Omit<MyFriend, 'gifted'> {
  return {
    id: textOrNull(row['id']) ?? '',
    name: textOrNull(row['name']) ?? '',
    status: isOneOf(FRIEND_REQUEST_STATUSES, row['status']) ? row['status'] : 'pending',
    wasClient: row['was_client'] === true,
    createdAt: textOrNull(row['created_at']) ?? '',
  };
}
