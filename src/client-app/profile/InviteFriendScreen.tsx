/*
 * Lets the client send a friend his invitation link, and lists the friends he has already invited
 * with the state of each request. The terms come from the reward rule, while the code and the
 * friends are loaded together. Sharing tries the device's own sheet first and falls back to
 * copying the link, with a toast to tell how that went.
 */
import { useCallback } from 'react';
import type { ClientScreenProps } from '@/client-app/shell/places';
import { SubPage } from '@/client-app/shell/SubPage';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { friendInviteLink } from '@/core/linking/inviteCodes';
import { useLoaded } from '@/core/loading/useLoaded';
import { copyText } from '@/core/text/copyText';
import { offeredFriendRule } from '@/model/client-app/rewardsView';
import { friendRequestStatusText } from '@/model/clients/friendRequests';
import type { RewardRule } from '@/model/records/reward';
import { friendInviteShareText, friendRewardTerms } from '@/model/rewards/friendTexts';
import { fetchFriendCode, fetchMyFriends } from '@/persistence/friends/friendRequestCalls';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { SectionTitle } from '@/ui/layout/Page';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { Callout } from '@/ui/notices/Callout';
import { useToast } from '@/ui/notices/ToastProvider';

export function InviteFriendScreen({ data, navigation }: ClientScreenProps) {
  // Without an offered rule only the titled page with its way back remains. FriendInvitation isn't
  // mounted then, so neither the code nor the friends are requested.
  const rule = offeredFriendRule(data.rewards);
  return (
    <SubPage title="Пригласить друга" testId="client-friends" onBack={() => navigation.go('profile')}>
      {rule && <FriendInvitation rule={rule} coachName={data.coachName} />}
    </SubPage>
  );
}

function FriendInvitation({ rule, coachName }: { readonly rule: RewardRule; readonly coachName: string | null }) {
  const auth = useAuthSessionRef();
  const { showToast } = useToast();
  // The two calls succeed or fail as one: if the friends can't be read, the code isn't available
  // either, and the error with its retry takes the button's place. The retry repeats both.
  const { value, failed, reload } = useLoaded(
    useCallback(() => Promise.all([fetchFriendCode(auth.current), fetchMyFriends(auth.current)]), [auth]),
  );
  // Until the answer arrives the code is an empty string, which keeps the button disabled and its
  // label at "Готовим ссылку…", and the list of friends is empty and hidden.
  const [code = '', friends = []] = value ?? [];

  async function share() {
    const link = friendInviteLink(code);
    // Goes first because browsers allow the share sheet only shortly after a tap; waiting for
    // something else before it could use that time up. The sheet gets the whole invitation text,
    // the clipboard below only the link.
    if (await offerShareSheet(friendInviteShareText(link, coachName))) return;
    if (await copyText(link)) showToast('Ссылка скопирована');
    else showToast('Скопировать не удалось — попробуйте ещё раз', 'error');
  }

  const retry = (
    <Button variant="link" data-testid="client-friends-retry" onClick={reload}>
      Повторить
    </Button>
  );
  return (
    <>
      <Card variant="section" className="next-session--hero">
        <div className="row">
          <ProfileRowIcon name="userPlus" tone="primary" size={24} />
        </div>
        <p data-testid="client-friends-terms">{friendRewardTerms(rule)} Друга подключит тренер.</p>
        {failed ? (
          <Callout tone="danger" action={retry} testId="client-friends-error">
            Не удалось загрузить ссылку. Проверьте связь.
          </Callout>
        ) : (
          <Button size="lg" disabled={!code} data-testid="client-friends-share" onClick={share}>
            {code ? 'Отправить ссылку другу' : 'Готовим ссылку…'}
          </Button>
        )}
      </Card>
      {friends.length > 0 && (
        <>
          <SectionTitle>Ваши друзья</SectionTitle>
          <Card variant="flat-list" data-testid="client-friends-list">
            {friends.map((friend) => (
              <ListRow key={friend.id} data-testid={`client-friend-${friend.id}`}>
                <RowText title={friend.name} note={friendRequestStatusText(friend)} />
              </ListRow>
            ))}
          </Card>
        </>
      )}
    </>
  );
}

/** False when the device has no share sheet, or it failed. Closing it is an answer too. */
async function offerShareSheet(text: string): Promise<boolean> {
  // navigator.share is missing in some browsers and outside secure contexts.
  if (typeof navigator.share !== 'function') return false;
  // Browsers reject with AbortError when the person closes the sheet. That counts as handled, so
  // the link isn't copied behind his back. Another rejection, such as NotAllowedError, gives false
  // and leads share() on to copying.
  return navigator.share({ text }).then(
    () => true,
    (error: unknown) => error instanceof DOMException && error.name === 'AbortError',
  );
}
