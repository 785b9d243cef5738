/** The application's own client code against the real backend: the two must speak the same language. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { fetchUserMetadata, PD_CONSENT_VERSION, recordPdConsent } from '@/core/auth/authEndpoints';
import { pointAtBackend } from '@/core/config/backendSettings';
import {
  fetchMyFriendRequest,
  lookupClientInvite,
  lookupFriendLink,
  redeemInvite,
  sendFriendRequest,
  switchCoach,
} from '@/core/linking/linkingCalls';
import { deleteAllExcept, deleteUnlessReferenced } from '@/core/rest/deleteRows';
import { eqFilter } from '@/core/rest/filters';
import { selectAll } from '@/core/rest/selectAll';
import { insertRows, upsertRows } from '@/core/rest/writeRows';
import {
  acceptFriendRequestRemote,
  fetchFriendCode,
  fetchMyFriends,
  listFriendRequests,
} from '@/persistence/friends/friendRequestCalls';
import { startTestBackend, type TestBackend, type TestUser } from './local/testBackend';

let backend: TestBackend;

beforeAll(async () => {
  backend = await startTestBackend();
  // The client calls below are given no server address, so the started backend has to be set
  // before the first test runs.
  pointAtBackend(backend);
});

afterAll(() => backend.close());

/**
 * Invites and friend links take the same argument: `code` is a coach's invite for `redeemInvite`
 * and `switchCoach`, and a client's friend code for `sendFriendRequest`.
 */
function linkRequest(code: string, { accessToken }: TestUser, name: string) {
  return { code, name, initials: name.charAt(0), color: '#0f766e', consent: true, accessToken };
}

test('rows are upserted, read and deleted in groups, whatever their keys contain', async () => {
  const coach = await backend.signUp('coach');
  const own = eqFilter('coach_id', coach.id);
  // Commas, quotes, brackets, a backslash and an ampersand have a meaning of their own in a filter
  // or a query string, so a slip in quoting would show as a wrong set of rows.
  const keys = Array.from({ length: 350 }, (_, i) => `item:${i}, "(a+b)" \\ &`);
  // Compared as a set, so the order in which rows come back does not matter.
  const storedKeys = async () =>
    new Set((await selectAll('attention_snooze', own, coach)).map((row) => row['item_id']));
  await upsertRows(
    'attention_snooze',
    keys.map((item_id) => ({ coach_id: coach.id, item_id, snoozed_until: '2026-03-05', updated_at: '2026-03-01' })),
    coach,
  );

  // Here the list names the candidates for deletion: the first 150 of 350 go and the 200 from
  // index 150 on stay.
  await deleteUnlessReferenced('attention_snooze', own, keys.slice(0, 150), coach, 'item_id');
  expect(await storedKeys()).toEqual(new Set(keys.slice(150)));

  // Here the list names what stays, and each list lies within the one before: 200 rows shrink to
  // 120, then to 5.
  for (const kept of [keys.slice(230), keys.slice(345)]) {
    await deleteAllExcept('attention_snooze', own, kept, coach, 'item_id');
    expect(await storedKeys()).toEqual(new Set(kept));
  }
});

test('a later consent keeps the rest of the metadata', async () => {
  const user = await backend.signUp('client', { metadata: { pd_consent: '2020-01-01' } });
  const session = { ...user, userId: user.id };
  await recordPdConsent(session);
  // The exact comparison fails both when the role is lost and when the old consent value survives.
  expect(await fetchUserMetadata(session)).toEqual({ role: 'client', pd_consent: PD_CONSENT_VERSION });
});

test('a client comes by an invite and brings a friend', async () => {
  const [coach, maria, friend] = await Promise.all([
    backend.signUp('coach'),
    backend.signUp('client'),
    backend.signUp('client'),
  ]);
  const invite = 'AB12CD34EF';
  // The code is tried before its row exists, so the same text is first refused and later accepted.
  expect(await lookupClientInvite(invite)).toBeNull();
  await expect(redeemInvite(linkRequest(invite, maria, 'Мария'))).rejects.toThrow('Приглашение недействительно.');

  await insertRows('coach_invites', [{ code: invite, coach_id: coach.id }], coach);
  expect(await lookupClientInvite(invite)).toMatchObject({ isPersonal: false });
  const mariasCard = await redeemInvite(linkRequest(invite, maria, 'Мария'));
  // Maria has just joined this coach by the same code, so there is nobody to switch to.
  await expect(switchCoach(linkRequest(invite, maria, 'Мария'))).rejects.toThrow('Это код вашего нынешнего тренера');

  const code = await fetchFriendCode(maria);
  expect(await lookupFriendLink(code)).toMatchObject({ referrerName: 'Мария' });
  // A friend code is refused to a coach's account, even though the code itself is good.
  await expect(sendFriendRequest(linkRequest(code, coach, 'Алексей'))).rejects.toThrow('Это аккаунт тренера.');
  await sendFriendRequest(linkRequest(code, friend, 'Игорь'));
  const [request] = await listFriendRequests(coach.id, coach);
  expect(request).toMatchObject({
    name: 'Игорь',
    status: 'pending',
    referrerClientId: `c-${mariasCard}`,
    clientId: null,
  });

  // The request had no `clientId` while pending; accepting it yields the id of a card, with the
  // prefix `c-`. The fallback to empty text is there for the type, as the expectation above has
  // already failed if there is no request.
  expect(await acceptFriendRequestRemote(request?.id ?? '', coach)).toMatch(/^c-/);
  expect(await fetchMyFriendRequest(friend.accessToken)).toMatchObject({ status: 'accepted' });
  expect(await fetchMyFriends(maria)).toMatchObject([{ name: 'Игорь', status: 'accepted', gifted: false }]);
});
