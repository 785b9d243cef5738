/*
 * Explains to an already connected client what came of the invite or friend link he opened. The
 * stored codes are read once, a coach's code is looked up, and the result picks the view: an offer
 * to switch when the invite is another coach's, otherwise a callout that can be closed. Stored
 * codes are cleared once the look-up has settled with a result, while the copies in state keep the
 * notice on screen. Accepting only hands the code to onSwitchCoach.
 */
import { useCallback, useEffect, useState } from 'react';
import { type InvitePreview, lookupClientInvite } from '@/core/linking/linkingCalls';
import { clearPendingInvite, readPendingInvite } from '@/core/linking/pendingInvite';
import { useLoaded } from '@/core/loading/useLoaded';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { SectionCard } from '@/ui/layout/SectionCard';
import { Callout } from '@/ui/notices/Callout';

interface OpenedLinkNoticeProps {
  readonly coachName: string | null;
  readonly onSwitchCoach: (code: string) => void;
}

/** Tells a client who has a coach what the link that he has just opened was for. A link alone never moves him. */
export function OpenedLinkNotice({ coachName, onSwitchCoach }: OpenedLinkNoticeProps) {
  // Read in the initialiser so that it happens once. The effect below clears the storage, and a
  // fresh read on a later render would find no code and take the notice away.
  const [{ code, friendCode }] = useState(() => ({
    code: readPendingInvite('client'),
    friendCode: readPendingInvite('friend'),
  }));
  const [dismissed, setDismissed] = useState(false);
  // Gives null without a call when there is no client code, and also when the look-up finds no
  // invite. The two are told apart below by testing code.
  const { value: invite, failed } = useLoaded(
    useCallback(async () => (code ? lookupClientInvite(code) : null), [code]),
  );

  // Told once. A code that could not be looked up waits for the next start.
  useEffect(() => {
    // Undefined means still loading or failed, and both leave the codes stored. Null is a result
    // as well and clears them, also when only a friend's code was there.
    if (invite === undefined) return;
    clearPendingInvite('client');
    clearPendingInvite('friend');
  }, [invite]);

  // Nothing shows before the look-up has ended one way or the other; a failure gets through so
  // that its text can be read.
  if (dismissed || !(code || friendCode) || (invite === undefined && !failed)) return null;

  // A switch is offered only for an invite that was found and does not carry the present coach's
  // name. Used, failed and own invites, and a friend's code alone, go on to the callout.
  if (code && invite && !isFromOwnCoach(invite, coachName)) {
    return (
      <SectionCard icon="swap" title={`Вас приглашает тренер ${invite.coachName ?? ''}`} testId="client-opened-link">
        <div className="stack">
          <p className="muted">
            Вы уже занимаетесь у другого тренера. Чтобы принять приглашение, нужно сменить тренера.
          </p>
          <div className="row row--wrap">
            <Button className="grow" onClick={() => onSwitchCoach(code)}>
              Принять
            </Button>
            <Button className="grow" variant="ghost" onClick={() => setDismissed(true)}>
              Остаться
            </Button>
          </div>
        </div>
      </SectionCard>
    );
  }

  const close = (
    <IconButton aria-label="Закрыть" onClick={() => setDismissed(true)}>
      <Icon name="close" size={20} />
    </IconButton>
  );
  return (
    <Callout action={close} testId="client-opened-link">
      {code ? inviteOutcome(invite) : 'Вы подключены к тренеру, заявка по ссылке друга больше не нужна.'}
    </Callout>
  );
}

/** A look-up gives only the name. The invite of a namesake can still be typed in under «Сменить тренера». */
function isFromOwnCoach(invite: InvitePreview, coachName: string | null): boolean {
  // An invite without a name counts as another coach's. Without the first test, null on both sides
  // would be equal and pass for the own coach.
  return invite.coachName !== null && invite.coachName === coachName;
}

/**
 * Tells three values apart: an invite, null for a code with no invite behind it, and undefined for
 * a failed look-up.
 */
function inviteOutcome(invite: InvitePreview | null | undefined): string {
  // Only the own coach's invite gets here, as one from another coach has already been turned into
  // the offer to switch.
  if (invite) {
    return 'Вы уже подключены к этому тренеру. Если приглашение для другого человека, выйдите из аккаунта и откройте ссылку ещё раз. Если оно для вас, но занятий не видно, попросите тренера объединить ваши карточки.';
  }
  if (invite === null) return 'Приглашение из ссылки уже использовано или отозвано. Вы по-прежнему у своего тренера.';
  return 'Не удалось проверить приглашение из ссылки. Проверьте связь и откройте её ещё раз.';
}
