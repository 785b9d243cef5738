/*
 * Checks a friend's link and, once it is found, lets the person send a request to the coach behind
 * it. The lookup steers the page: a null result gives the dead-link page, a failure gives a retry,
 * and a found link names the coach and unlocks the fields. Name and consent are kept here, the
 * request itself is put together by linkRequest, and the coach's name goes up through onSent so
 * that the parent can show the waiting page.
 */
import { useCallback, useState } from 'react';
import type { AuthSessionRef } from '@/core/auth/authSession';
import { lookupFriendLink, sendFriendRequest } from '@/core/linking/linkingCalls';
import { useLoaded } from '@/core/loading/useLoaded';
import { isBlank } from '@/core/text/isBlank';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { Checkbox } from '@/ui/forms/Checkbox';
import { Form } from '@/ui/forms/Form';
import { FormField, FormProblem } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';
import { SignOutLink, StepPage } from '@/ui/layout/StepPage';
import { Callout } from '@/ui/notices/Callout';
import { CoachPreview } from './CoachPreview';
import { linkFailureText, linkRequest, SHARING_CONSENT_TEXT } from './linkRequest';

interface FriendRequestFormProps {
  readonly code: string | null;
  readonly sessionRef: AuthSessionRef;
  readonly onSent: (coachName: string | null) => void;
  readonly onUseCode: () => void;
  readonly onSignOut: () => void;
}

const HEADING = { icon: 'userPlus', title: 'Заявка тренеру', testId: 'friend-connect' } as const;

export function FriendRequestForm({ code, sessionRef, onSent, onUseCode, onSignOut }: FriendRequestFormProps) {
  // Without a code nothing is asked of the server and the result is null. useCallback keeps the
  // loader the same function between renders until the code changes.
  const lookup = useLoaded(useCallback(async () => (code ? lookupFriendLink(code) : null), [code]));
  const [name, setName] = useState('');
  // linkRequest isn't handed this value and writes consent: true by itself, so the tie between the
  // tick and the request is the FormProblem inside the form below.
  const [consent, setConsent] = useState(false);
  const link = lookup.value;

  // Strictly null: the link is dead. An undefined value means there is no answer yet, and must not
  // fall in here, or a good link would look dead while it is being checked. A missing code is
  // caught at once, before the lookup settles.
  if (link === null || !code) {
    return (
      <StepPage {...HEADING} links={<SignOutLink onClick={onSignOut} />}>
        <Callout tone="warning" testId="friend-link-dead">
          Ссылка больше не действует. Попросите друга прислать новую или подключитесь по коду тренера.
        </Callout>
        <Button size="lg" data-testid="friend-use-code" onClick={onUseCode}>
          Ввести код тренера
        </Button>
      </StepPage>
    );
  }

  // onSent runs only after the request has gone through; a rejection stays in the returned
  // promise, and the form words it with failureText.
  const submit = () =>
    sendFriendRequest(linkRequest(code, name, sessionRef)).then(() => onSent(link?.coachName ?? null));
  // True while the link is being checked, and after a failed check that left no link.
  const disabled = !link;
  const retry = (
    <Button variant="link" onClick={lookup.reload}>
      Повторить
    </Button>
  );

  return (
    <StepPage {...HEADING} links={<RequestLinks onUseCode={onUseCode} onSignOut={onSignOut} />}>
      {lookup.failed ? (
        <Callout tone="danger" action={retry}>
          Не удалось проверить ссылку. Проверьте связь и попробуйте снова.
        </Callout>
      ) : (
        <CoachPreview
          coachName={link?.coachName ?? null}
          title={link ? `Тренер ${link.coachName ?? ''}` : 'Проверяю ссылку…'}
          note={link ? `Вас пригласил(а) ${link.referrerName || 'друг'}. Тренер получит заявку и подключит вас.` : null}
          testId="friend-connect-who"
        />
      )}
      <Form
        inline
        submitLabel="Отправить заявку"
        busyLabel="Отправляю…"
        submitDisabled={disabled}
        submitTestId="friend-connect-send"
        failureText={(failure) => linkFailureText(failure, 'Не удалось отправить заявку.')}
        onSubmit={submit}
      >
        <Card variant="section">
          <FormField
            label="Как вас зовут"
            required
            problem={isBlank(name) && 'Напишите, как вас зовут — так тренер увидит заявку.'}
          >
            <TextInput
              value={name}
              autoComplete="name"
              disabled={disabled}
              data-testid="friend-connect-name"
              onChange={(event) => setName(event.target.value)}
            />
          </FormField>
          <Checkbox checked={consent} disabled={disabled} testId="friend-connect-consent" onChange={setConsent}>
            {SHARING_CONSENT_TEXT}
          </Checkbox>
          <FormProblem problem={!consent && 'Без согласия заявку не отправить.'} />
        </Card>
      </Form>
    </StepPage>
  );
}

/**
 * FriendRequestScreen shows the same two links under its waiting page, so a person can turn to a
 * coach's code before or after sending.
 */
export function RequestLinks({ onUseCode, onSignOut }: Pick<FriendRequestFormProps, 'onUseCode' | 'onSignOut'>) {
  return (
    <>
      <Button variant="link" data-testid="friend-use-code-link" onClick={onUseCode}>
        У меня есть код тренера
      </Button>
      <SignOutLink onClick={onSignOut} />
    </>
  );
}
