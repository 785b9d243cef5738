/*
 * Picks out the friend requests still waiting for an answer, turns a request into a new client
 * card, and words the request's state for display.
 */
import type { Client, FriendRequest } from '@/model/records/client';
import type { LocalDate } from '@/model/records/values';

export function pendingFriendRequests(requests: readonly FriendRequest[]): FriendRequest[] {
  return requests.filter((request) => request.status === 'pending');
}

/**
 * The card takes just the name, initials and colour from the request. The caller supplies the id,
 * and `joinedAt` is the day passed in as `today`.
 */
export function clientFromFriendRequest(request: FriendRequest, id: string, today: LocalDate): Client {
  const { name, initials, color } = request;
  return {
    id,
    name,
    initials,
    color,
    goal: '',
    status: 'active',
    phone: '',
    sessionsLeft: 0,
    programId: null,
    joinedAt: today,
    tags: [],
  };
}

/** Whether the friend is a woman is not known. `gifted` is known only in the client's own list of friends. */
export function friendRequestStatusText(
  friend: Pick<FriendRequest, 'status' | 'wasClient'> & { readonly gifted?: boolean },
): string {
  switch (friend.status) {
    case 'pending':
      return 'ждёт тренера';
    case 'declined':
      return 'тренер не принял';
    case 'withdrawn':
      return 'подключён(а) иначе';
    case 'accepted':
      // Checked before `gifted`, so a former client is told there is no gift even if that flag is
      // set. An undefined `gifted` falls through to the plain "connected" text.
      if (friend.wasClient) return 'подключён(а) · уже был(а) клиентом, без подарка';
      return friend.gifted ? 'оплачено · вам подарок' : 'подключён(а)';
  }
}
