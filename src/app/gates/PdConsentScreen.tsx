/*
 * Holds the user at a form until his consent to data processing is recorded, then hands control
 * back through onRecorded. Submitting with the box ticked sends the consent; submitting without it
 * only puts up an error. The saving flag and the error text both come from useSaving, and that one
 * flag locks the checkbox, the button and the sign-out link together while a request runs.
 */
import { type FormEvent, useState } from 'react';
import { PdConsentCheckbox } from '@/app/auth/PdConsentCheckbox';
import { useAuthActions, useAuthSessionRef } from '@/core/auth/authContext';
import { PD_CONSENT_VERSION, recordPdConsent } from '@/core/auth/authEndpoints';
import { formatPastDate } from '@/core/dates/dateTexts';
import { todayLocalDate } from '@/core/dates/localDate';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { useSaving } from '@/ui/forms/useSaving';
import { SignOutLink, StepPage } from '@/ui/layout/StepPage';
import { Callout } from '@/ui/notices/Callout';
import { CONSENT_NOT_SAVED } from './pdConsent';

interface PdConsentScreenProps {
  /** He has accepted an earlier text. */
  readonly renewal: boolean;
  /**
   * Called only once recordPdConsent has resolved; a rejection skips it.
   */
  readonly onRecorded: () => void;
}

export function PdConsentScreen({ renewal, onRecorded }: PdConsentScreenProps) {
  const sessionRef = useAuthSessionRef();
  const { signOut } = useAuthActions();
  const [ticked, setTicked] = useState(false);
  const { saving, error, setError, save } = useSaving(CONSENT_NOT_SAVED);

  // Unticking leaves a shown error in place. Ticking clears it, whether it was about the missing
  // tick or about a failed save.
  function tick(checked: boolean) {
    setTicked(checked);
    if (checked) setError(null);
  }

  function submit(event: FormEvent) {
    // Without this the browser would send the form itself and reload the page.
    event.preventDefault();
    // The session is taken from the ref at the moment of sending, so one replaced since the last
    // render is still picked up.
    if (ticked) void save(() => recordPdConsent(sessionRef.current).then(onRecorded));
    else setError('Без согласия на обработку данных продолжить нельзя');
  }

  return (
    <StepPage
      icon="shield"
      title="Согласие на обработку персональных данных"
      testId="pd-consent-screen"
      links={<SignOutLink disabled={saving} onClick={signOut} />}
    >
      {renewal && (
        <Callout testId="pd-consent-renew">
          Текст обновлён {formatPastDate(PD_CONSENT_VERSION, todayLocalDate())}. Прочитайте его ещё раз.
        </Callout>
      )}
      <form className="stack" onSubmit={submit}>
        <p className="muted">
          Чтобы продолжить работу в Kestrova, отметьте согласие ниже. Текст согласия и политику конфиденциальности можно
          перечитать в любой момент: у тренера — «Настройки → О приложении», у клиента — «Профиль → Настройки».
        </p>
        <Card>
          <PdConsentCheckbox checked={ticked} disabled={saving} onChange={tick} />
        </Card>
        {error && (
          <Callout tone="danger" testId="pd-consent-error">
            {error}
          </Callout>
        )}
        <Button type="submit" size="lg" disabled={saving} data-testid="pd-consent-submit">
          {saving ? 'Сохраняю…' : 'Продолжить'}
        </Button>
      </form>
    </StepPage>
  );
}
