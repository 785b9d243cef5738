/*
 * Connects a person to a coach by invite code, either for the first time or in place of his
 * present coach. On a first link the Applicant from ConnectFields goes straight to link; on a
 * switch it waits in confirming until the dialog is accepted. Once the server has made the link,
 * the stored invite is cleared, the gender is saved and, if asked for, the history is copied. The
 * stage decides what can be pressed meanwhile and whether the page about uncopied history replaces
 * the form.
 */
import { useState } from 'react';
import { saveSeenSchedule } from '@/client-app/home/homeMemory';
import type { AuthSessionRef } from '@/core/auth/authSession';
import { redeemInvite, switchCoach } from '@/core/linking/linkingCalls';
import { clearPendingInvite } from '@/core/linking/pendingInvite';
import { FeedbackSheet } from '@/help/feedback/FeedbackSheet';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { leftWithCoachTexts } from '@/model/client-app/leftWithCoach';
import { rpcSetMyCard } from '@/persistence/client/myCard';
import { rpcCopyPastHistory } from '@/persistence/client/myPastHistory';
import { Button } from '@/ui/controls/Button';
import { phrase } from '@/ui/controls/Phrase';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { useBackGesture } from '@/ui/dialogs/useBackGesture';
import { SignOutLink, StepPage } from '@/ui/layout/StepPage';
import { Callout } from '@/ui/notices/Callout';
import { type Applicant, ConnectFields } from './ConnectFields';
import { linkFailureText, linkRequest } from './linkRequest';
import { useInviteCode } from './useInviteCode';

export interface ConnectFormProps {
  readonly sessionRef: AuthSessionRef;
  /**
   * Called after the link is made: directly, after the history is copied, or from the page that
   * reports a failed copy.
   */
  readonly onLinked: () => void;
  readonly onSignOut: () => void;
  /** Why somebody who had a coach stands here again. */
  readonly lostReason?: string | undefined;
  /** Given to a client who has a coach and is changing him. */
  readonly onCancel?: (() => void) | undefined;
  /** What he has with the coach whom he is changing. */
  readonly leaving?: LinkedBundle | null | undefined;
  /** The code of the link that brought him here. */
  readonly initialCode?: string | null | undefined;
}

const FIRST_LINK = {
  icon: 'link',
  title: 'Подключение к тренеру',
  lead: 'Введите код или вставьте ссылку, которую прислал тренер. Кода нет — попросите его у тренера: он создаёт ссылку в разделе «Клиенты».',
  testId: 'client-connect',
} as const;

const SWITCH = {
  icon: 'swap',
  title: 'Смена тренера',
  lead: 'Введите код или вставьте ссылку, которую прислал новый тренер. История у прежнего тренера останется у вас.',
  testId: 'client-switch-coach',
} as const;

export function ConnectForm(props: ConnectFormProps) {
  const { sessionRef, onLinked, onSignOut, lostReason, onCancel, leaving, initialCode } = props;
  // The presence of onCancel alone selects the mode: the server call, the texts, the confirmation
  // and the links at the foot all follow from it.
  const switching = onCancel !== undefined;
  const field = useInviteCode(initialCode ?? '');
  // Goes from 'form' to 'linking', and back to 'form' if the link fails. A failed copy of the
  // history leads to 'historyLeftBehind'. On success it stays at 'linking', so the form can't be
  // sent twice while the parent moves on.
  const [stage, setStage] = useState<'form' | 'linking' | 'historyLeftBehind'>('form');
  const [confirming, setConfirming] = useState<Applicant | null>(null);
  // Kept together with the code it belongs to. A failure for one code is hidden as soon as another
  // is typed and shows again if the first is put back.
  const [failure, setFailure] = useState<{ code: string; text: string } | null>(null);
  const [feedbackOpen, setFeedbackOpen] = useState(false);
  const coachName = field.verdict?.kind === 'found' ? field.verdict.preview.coachName : null;
  // Going back cancels only a switch that has not been sent; during linking the gesture is off,
  // just as the cancel link is disabled.
  useBackGesture(switching && stage === 'form', () => onCancel?.());

  async function link({ name, gender, takeHistory }: Applicant) {
    // Closes the dialog before the call, so that progress and a possible failure are seen on the
    // form beneath it.
    setConfirming(null);
    setFailure(null);
    setStage('linking');
    try {
      // Both calls take the same request, so the mode changes nothing but the function. This is
      // the one step whose failure returns him to the form.
      await (switching ? switchCoach : redeemInvite)(linkRequest(field.code, name, sessionRef));
    } catch (error) {
      // Field belongs to the render that started this call, so this is the code that was sent.
      setFailure({ code: field.code, text: linkFailureText(error, 'Не удалось подключиться.') });
      setStage('form');
      return;
    }
    // Runs only after success: a failed attempt leaves the stored invite in place for another try.
    clearPendingInvite('client');
    // Else he would read, on coming back one day, that the coach has cancelled them.
    if (leaving) saveSeenSchedule(leaving.client.id, []);
    // The link is made, and nothing that fails from here on may look as if it weren't.
    await rpcSetMyCard({ gender }, sessionRef.current).catch(() => {});
    // Reached whether or not the gender could be saved, since the step above swallows its error.
    if (!takeHistory) return onLinked();
    // The failure handler is the second argument of then, not a catch after it, so it answers for
    // the copy alone and not for an error thrown by onLinked.
    await rpcCopyPastHistory(null, sessionRef.current).then(onLinked, () => setStage('historyLeftBehind'));
  }

  // Stands after the hooks and replaces the whole form, because the link exists by now and the
  // code must not be sent again.
  if (stage === 'historyLeftBehind') return <HistoryLeftBehind onContinue={onLinked} />;

  const linking = stage === 'linking';
  // Somebody who is switching can only cancel, and not during the call. On a first link there is
  // no coach to return to, so feedback and signing out are offered instead.
  const links = switching ? (
    <Button variant="link" disabled={linking} onClick={onCancel}>
      Отмена
    </Button>
  ) : (
    <>
      <Button variant="link" data-testid="client-feedback-btn" onClick={() => setFeedbackOpen(true)}>
        Обратная связь
      </Button>
      <SignOutLink onClick={onSignOut} />
    </>
  );

  return (
    <StepPage {...(switching ? SWITCH : FIRST_LINK)} links={links}>
      {lostReason && (
        <Callout tone="warning" testId="client-link-lost">
          {lostReason}
        </Callout>
      )}
      <ConnectFields
        field={field}
        switching={switching}
        linking={linking}
        failure={failure?.code === field.code ? failure.text : null}
        onSubmit={switching ? setConfirming : link}
      />
      <ConfirmModal
        open={confirming !== null}
        title={coachName ? `Новый тренер — ${coachName}. Перейти?` : 'Перейти к новому тренеру?'}
        message="Прежний тренер больше не увидит ваши новые тренировки, замеры и анализы."
        warning="Ваша история у прежнего тренера останется — её видно в «Профиле»."
        confirmLabel="Перейти"
        variant="danger"
        onConfirm={() => confirming && link(confirming)}
        onCancel={() => setConfirming(null)}
      >
        {leaving && <LeftBehind data={leaving} />}
      </ConfirmModal>
      {!switching && <FeedbackSheet open={feedbackOpen} role="client" onClose={() => setFeedbackOpen(false)} />}
    </StepPage>
  );
}

/**
 * Shown inside the confirmation, so he reads what stays with the present coach before he agrees.
 * The texts serve as keys and therefore have to differ from one another.
 */
function LeftBehind({ data }: { readonly data: LinkedBundle }) {
  const texts = leftWithCoachTexts(data, new Date());
  return texts.map((text) => (
    <p key={text} data-testid="client-switch-left">
      {phrase(text)}
    </p>
  ));
}

/**
 * Offers only the way on, since the switch itself has succeeded. Its button makes the onLinked
 * call that the failed copy left out.
 */
function HistoryLeftBehind({ onContinue }: { readonly onContinue: () => void }) {
  return (
    <StepPage icon="check" title="Вы у нового тренера" testId="client-copy-history-failed">
      <Callout tone="warning">
        Историю передать не получилось. Это можно сделать позже: «Профиль» → «У прежнего тренера» → «Передать историю».
      </Callout>
      <Button size="lg" onClick={onContinue}>
        Продолжить
      </Button>
    </StepPage>
  );
}
