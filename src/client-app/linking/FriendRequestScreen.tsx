import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import type { AuthSessionRef } from '@/core/auth/authSession';
import { fetchMyFriendRequest, type MyFriendRequest } from '@/core/linking/linkingCalls';
import { clearPendingInvite } from '@/core/linking/pendingInvite';
import { Button } from '@/ui/controls/Button';
import { SignOutLink, StepPage } from '@/ui/layout/StepPage';
import { Callout } from '@/ui/notices/Callout';
import { FriendRequestForm, RequestLinks } from './FriendRequestForm';

const FRIEND_REQUEST_POLL_MS = 15_000;

interface FriendRequestScreenProps {
  /** Of the friend's link. */
  readonly code: string | null;
  readonly initial: MyFriendRequest | null;
  readonly sessionRef: AuthSessionRef;
  readonly onLinked: () => void;
  readonly onUseCode: () => void;
  readonly onSignOut: () => void;
  /** The form for a coach's code, once he has chosen it. His request goes on waiting behind it. */
  readonly children: ReactNode;
}

/** A friend's link doesn't let anybody in: it asks the coach, and waits for his answer. */
export function FriendRequestScreen({ initial, onLinked, children, ...shared }: FriendRequestScreenProps) {
  const { sessionRef, onUseCode, onSignOut } = shared;
  const [request, setRequest] = useState(initial);
  const waiting = request?.status === 'pending';

  const onAnswer = useEffectEvent((answer: MyFriendRequest | null) => {
    // It is withdrawn when he joins another coach by a code, perhaps on another device.
    if (answer?.status !== 'accepted' && answer?.status !== 'withdrawn') return setRequest(answer);
    clearPendingInvite('friend');
    onLinked();
  });

  useEffect(() => {
    if (!waiting) return;
    let open = true;
    const timer = setInterval(() => {
      fetchMyFriendRequest(sessionRef.current.accessToken).then(
        (answer) => open && onAnswer(answer),
        // The next round asks again.
        () => {},
      );
    }, FRIEND_REQUEST_POLL_MS);
    return () => {
      open = false;
      clearInterval(timer);
    };
  }, [waiting, sessionRef]);

  if (children) return children;

  if (!request || request.status === 'withdrawn') {
    return <FriendRequestForm {...shared} onSent={(coachName) => setRequest({ status: 'pending', coachName })} />;
  }

  if (request.status === 'declined') {
    const links = <SignOutLink onClick={onSignOut} />;
    return (
      <StepPage icon="userX" title="Тренер не принял заявку" testId="friend-declined" links={links}>
        <Callout>Если договоритесь с тренером, попросите у него код — подключиться можно им.</Callout>
        <Button size="lg" data-testid="friend-use-code" onClick={onUseCode}>
          Ввести код тренера
        </Button>
      </StepPage>
    );
  }
  return (
    <StepPage icon="hourglass" title="Заявка у тренера" testId="friend-waiting" links={<RequestLinks {...shared} />}>
      <Callout tone="success">
        Тренер {request.coachName && `${request.coachName} `}увидит заявку в приложении. Как только примет её, здесь
        откроется ваше расписание.
      </Callout>
    </StepPage>
  );
}
