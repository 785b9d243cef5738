/*
 * Brings the friends in two steps. First the document gets a reward rule, a grant and the
 * requests, with nothing touched in the database. Later, inside the seeding's transaction, the
 * requests become rows, and only then does the applicant get a user whose id the pending row can
 * carry. The second step takes the state that the first returned.
 */
import { toDbId, toDbIdOrNull } from '@/core/ids/dbIds';
import { AVATAR_PALETTE } from '@/model/clients/avatarColor';
import type { AppState } from '@/model/records/appState';
import type { Client, FriendRequest } from '@/model/records/client';
import type { RewardGrant, RewardRule } from '@/model/records/reward';
import type { Queries } from '../../../backend/local/database';
import { inTurn } from '../document/chance';
import { instantAt, type Scene } from '../document/scene';
import { createLogin, type Login } from '../seedDatabase';
import { insert } from '../storeCoach';
import { grantOf } from './rewardsAndSales';

/**
 * Used for the pending request and again for the login, so that both bear the same name.
 */
const APPLICANT = { name: 'Лидия Корнеева', initials: 'ЛК', color: inTurn(AVATAR_PALETTE, 3) };

/** Places in the list of clients: one who came long ago, and the newcomer. */
const OLD_FRIEND = 7;
/**
 * Both places count from zero, so they mean the eighth and the eleventh client. With nine clients
 * there is an old friend but no newcomer.
 */
const NEW_FRIEND = 10;

/** The first client has brought three friends: for one she was rewarded, for one she is due, and one still asks. */
export function withFriends(scene: Scene, state: AppState): AppState {
  const { chance, openedAt } = scene;
  const [referrer] = state.clients;
  // Without clients nobody can have brought a friend, and the state goes back as it came.
  if (!referrer) return state;

  const rule: RewardRule = {
    id: chance.id('rr'),
    kind: 'friend',
    threshold: 1,
    reward: 'gift',
    percent: null,
    createdAt: openedAt,
  };
  // A function and not a constant, so that each request draws an id of its own.
  const sent = () => ({ id: chance.id('fr'), referrerClientId: referrer.id, wasClient: false });
  // The request is dated by the day the friend became a client: sent at 08:00 and answered at
  // 08:30. The client's id links it to the card.
  const accepted = ({ id, name, initials, color, joinedAt }: Client): FriendRequest => ({
    ...sent(),
    name,
    initials,
    color,
    status: 'accepted',
    clientId: id,
    createdAt: instantAt(joinedAt, '08:00'),
    resolvedAt: instantAt(joinedAt, '08:30'),
  });
  // For this kind of reward the period holds the friend's id instead of a month, which tells for
  // whom it was given. Only the old friend gets such a grant, and the lack of one for the newcomer
  // is what leaves that reward due.
  const rewarded = ({ id }: Client): RewardGrant => ({
    ...grantOf(scene, rule, referrer.id, instantAt(scene.day(-2), '10:00')),
    kind: 'friend',
    period: id,
  });
  // A place beyond the end of the list gives undefined, and the code below then leaves out that
  // friend's request and grant.
  const [oldFriend, newFriend] = [state.clients[OLD_FRIEND], state.clients[NEW_FRIEND]];

  return {
    ...state,
    rewardRules: [...state.rewardRules, rule],
    rewardGrants: [...state.rewardGrants, ...(oldFriend ? [rewarded(oldFriend)] : [])],
    friendRequests: [
      ...[oldFriend, newFriend].flatMap((friend) => (friend ? [accepted(friend)] : [])),
      { ...sent(), ...APPLICANT, status: 'pending', clientId: null, createdAt: scene.minutesAgo(70), resolvedAt: null },
    ],
  };
}

/** Only a request with a user behind it can be accepted, so the one who still asks gets a login. */
export async function storeFriendRequests(tx: Queries, coachId: string, state: AppState): Promise<Login[]> {
  const applicant = await createLogin(tx, 'client', APPLICANT.name, 'friend@seed.example');
  // Only a pending request points to the applicant's user. The accepted ones have none and are
  // tied to a client's card instead, while the pending one has no card yet.
  const rows = state.friendRequests.map((request) => ({
    id: toDbId(request.id),
    coach_id: coachId,
    referrer_client_id: toDbIdOrNull(request.referrerClientId),
    user_id: request.status === 'pending' ? applicant.id : null,
    name: request.name,
    initials: request.initials,
    color: request.color,
    status: request.status,
    client_id: toDbIdOrNull(request.clientId),
    created_at: request.createdAt,
    resolved_at: request.resolvedAt,
  }));
  await insert(tx, 'public.friend_requests', rows);
  return [{ ...applicant, about: "a client's friend, waiting for the coach's answer" }];
}
