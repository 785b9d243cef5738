import { useEffect, useState } from 'react';
import { lookupClientInvite, lookupFriendLink } from '@/core/linking/linkingCalls';
import { type InviteKind, readPendingInvite } from '@/core/linking/pendingInvite';

export interface Invitation {
  readonly kind: InviteKind;
  /** Who invites; null until the server has said so, and when it couldn't. */
  readonly text: string | null;
}

/** The invitation that brought this person here, if one did. A coach's own invite goes before a friend's link. */
export function useInvitation(): Invitation | null {
  const [pending] = useState(readPendingCode);
  const [text, setText] = useState<string | null>(null);

  useEffect(() => {
    if (!pending) return;
    const describe = pending.kind === 'client' ? describeClientInvite : describeFriendLink;
    // The line is a courtesy: the linking screen checks the code again and reports what is wrong with it.
    describe(pending.code).then(setText, () => {});
  }, [pending]);

  return pending && { kind: pending.kind, text };
}

function readPendingCode(): { kind: InviteKind; code: string } | null {
  for (const kind of ['client', 'friend'] as const) {
    const code = readPendingInvite(kind);
    if (code) return { kind, code };
  }
  return null;
}

async function describeClientInvite(code: string): Promise<string | null> {
  const invite = await lookupClientInvite(code);
  return invite && `Вас приглашает тренер${invite.coachName ? ` ${invite.coachName}` : ''}.`;
}

async function describeFriendLink(code: string): Promise<string | null> {
  const link = await lookupFriendLink(code);
  return (
    link && `${link.referrerName || 'Друг'} зовёт вас заниматься${link.coachName ? `. Тренер: ${link.coachName}` : ''}.`
  );
}
