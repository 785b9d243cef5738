import { type FormEvent, useCallback, useState } from 'react';
import type { AuthSessionRef } from '@/core/auth/authSession';
import { lookupFriendLink, sendFriendRequest } from '@/core/linking/linkingCalls';
import { useLoaded } from '@/core/loading/useLoaded';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { Checkbox } from '@/ui/forms/Checkbox';
import { FormField } from '@/ui/forms/FormField';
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
  const lookup = useLoaded(useCallback(async () => (code ? lookupFriendLink(code) : null), [code]));
  const [name, setName] = useState('');
  const [consent, setConsent] = useState(false);
  const [sending, setSending] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const link = lookup.value;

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

  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!name.trim()) return setError('Напишите, как вас зовут — так тренер увидит заявку.');
    if (!consent) return setError('Без согласия заявку не отправить.');
    setError(null);
    setSending(true);
    sendFriendRequest(linkRequest(code, name, sessionRef)).then(
      () => onSent(link?.coachName ?? null),
      (failure: unknown) => {
        setError(linkFailureText(failure, 'Не удалось отправить заявку.'));
        setSending(false);
      },
    );
  };

  const disabled = sending || !link;
  const links = (
    <>
      <Button variant="link" data-testid="friend-use-code-link" onClick={onUseCode}>
        У меня есть код тренера
      </Button>
      <SignOutLink onClick={onSignOut} />
    </>
  );
  const retry = (
    <Button variant="link" onClick={lookup.reload}>
      Повторить
    </Button>
  );

  return (
    <StepPage {...HEADING} links={links}>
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
      <form className="stack" noValidate onSubmit={submit}>
        <Card variant="section">
          <FormField label="Как вас зовут">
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
        </Card>
        <Button type="submit" size="lg" disabled={disabled} data-testid="friend-connect-send">
          {sending ? 'Отправляю…' : 'Отправить заявку'}
        </Button>
      </form>
      {error && <Callout tone="danger">{error}</Callout>}
    </StepPage>
  );
}
