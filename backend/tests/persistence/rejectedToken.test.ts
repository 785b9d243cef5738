/*
 * Six calls that need an access token are sent with a rejected one, first with no way to get
 * another and then with a provider that has a valid token. The calls take the token in different
 * forms: a whole session, an object holding the current session, or the bare string.
 */
import { afterEach, expect, test } from 'vitest';
import { fetchUserMetadata } from '@/core/auth/authEndpoints';
import { fetchMyFriendRequest } from '@/core/linking/linkingCalls';
import { setAccessTokenProvider } from '@/core/rest/restRequest';
import { sendFeedback } from '@/help/feedback/sendFeedback';
import { uploadAvatar } from '@/persistence/files/avatarStorage';
import { downloadPhotoObject } from '@/persistence/files/photoObjects';
import { callClientTelegramApi } from '@/persistence/services/telegramApi';
import { authOf, setUpApplication } from './application';

const application = setUpApplication();
// The provider is shared by the whole module, so it is cleared lest it serve a later test.
afterEach(() => setAccessTokenProvider(null));

test('whatever is refused for its token is sent again with a newer one', async () => {
  const { coach, client } = await application.people();
  const session = { ...authOf(client).current, accessToken: 'rejected' };
  const options = { baseUrl: application.backend().url };
  const outcomes = async () => {
    const settled = await Promise.allSettled([
      uploadAvatar(session, client.id, new Blob(['photo'])),
      downloadPhotoObject({ current: session }, `${coach.id}/none.jpg`),
      sendFeedback({ message: 'Привет', role: 'client' }, session.accessToken, options),
      callClientTelegramApi(
        { action: 'notify-coach', coachId: coach.id, lines: ['Привет'] },
        session.accessToken,
        options,
      ),
      fetchMyFriendRequest(session.accessToken),
      fetchUserMetadata(session),
    ]);
    return settled.map(({ status }) => status);
  };

  expect(await outcomes()).toEqual(Array(6).fill('rejected'));
  // It returns a token only when forced, so success proves that each call asked again after the
  // refusal.
  setAccessTokenProvider(async (force) => (force ? client.accessToken : null));
  expect(await outcomes()).toEqual(Array(6).fill('fulfilled'));
});
