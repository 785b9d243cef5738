import { useCallback, useState } from 'react';
import { fetchMyFriendRequest, lookupFriendLink, type MyFriendRequest } from '@/core/linking/linkingCalls';
import { clearPendingInvite, readPendingInvite } from '@/core/linking/pendingInvite';
import { useLoaded } from '@/core/loading/useLoaded';
import { LoadingPage } from '@/ui/layout/LoadingPage';
import { ConnectForm, type ConnectFormProps } from './ConnectForm';
import { FriendRequestScreen } from './FriendRequestScreen';

/** Where a person becomes somebody's client: by the coach's code, or by a request that a friend's link opens. */
export function ConnectCoachScreen(props: ConnectFormProps) {
  return props.onCancel ? <ConnectForm {...props} /> : <EitherRoad {...props} />;
}

/** A coach's refusal no longer counts once a friend's link leads to another coach. */
async function openRequest(accessToken: string, friendCode: string | null): Promise<MyFriendRequest | null> {
  const request = await fetchMyFriendRequest(accessToken);
  if (request?.status !== 'declined' || !friendCode) return request;
  const link = await lookupFriendLink(friendCode).catch(() => null);
  return link && link.coachName !== request.coachName ? null : request;
}

function EitherRoad(props: ConnectFormProps) {
  const { sessionRef, onLinked, onSignOut } = props;
  const [pending] = useState(() => ({ invite: readPendingInvite('client'), friend: readPendingInvite('friend') }));
  const [codeChosen, setCodeChosen] = useState(false);
  const { value: request } = useLoaded(
    useCallback(
      () => openRequest(sessionRef.current.accessToken, pending.friend).catch(() => null),
      [sessionRef, pending.friend],
    ),
  );
  // An accepted request is history to somebody who stands here again: it led to a link that he has lost since.
  const standing = request?.status === 'pending' || request?.status === 'declined' ? request : null;

  function turnToCode() {
    clearPendingInvite('friend');
    setCodeChosen(true);
  }

  const codeForm = <ConnectForm {...props} initialCode={pending.invite} />;
  if (!(pending.friend || standing)) return codeForm;
  if (request === undefined) return <LoadingPage text="Проверяю заявку…" />;
  return (
    <FriendRequestScreen
      code={pending.friend}
      initial={standing}
      sessionRef={sessionRef}
      onLinked={onLinked}
      onUseCode={turnToCode}
      onSignOut={onSignOut}
    >
      {codeChosen && codeForm}
    </FriendRequestScreen>
  );
}
