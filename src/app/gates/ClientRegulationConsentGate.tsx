import { type ReactNode, useCallback, useState } from 'react';
import { RegulationTerms } from '@/client-app/regulation/RegulationTerms';
import type { AuthSessionRef } from '@/core/auth/authSession';
import { useLoaded } from '@/core/loading/useLoaded';
import { httpStatusOf } from '@/core/rest/failureKinds';
import type { ClientUserAccount } from '@/model/profile/role';
import { needsRegulationConsent } from '@/model/regulation/policyVersions';
import { diffRegulation, regulationChanged } from '@/model/regulation/regulationChanges';
import { loadClientRegulationStatus, recordClientConsent } from '@/persistence/regulation/clientConsent';
import { Button } from '@/ui/controls/Button';
import { useSaving } from '@/ui/forms/useSaving';
import { FailurePage } from '@/ui/layout/FailurePage';
import { LoadingPage } from '@/ui/layout/LoadingPage';
import { SignOutLink, StepPage } from '@/ui/layout/StepPage';
import { Callout } from '@/ui/notices/Callout';
import { CONSENT_NOT_SAVED } from './pdConsent';

interface ClientRegulationConsentGateProps {
  readonly account: ClientUserAccount;
  readonly sessionRef: AuthSessionRef;
  readonly onSignOut: () => void;
  readonly children: ReactNode;
}

/** Lets a client through once he has accepted the latest version of his coach's rules. */
export function ClientRegulationConsentGate({
  account: { coachId, clientId },
  sessionRef,
  onSignOut,
  children,
}: ClientRegulationConsentGateProps) {
  const status = useLoaded(
    useCallback(
      () => loadClientRegulationStatus(coachId, clientId, sessionRef.current),
      [coachId, clientId, sessionRef],
    ),
  );
  const [retried, setRetried] = useState(false);
  const [accepted, setAccepted] = useState<typeof status.value>();
  const { saving, error, save } = useSaving(CONSENT_NOT_SAVED);

  function retry() {
    setRetried(true);
    status.reload();
  }

  async function accept(version: number) {
    await recordClientConsent(coachId, clientId, version, sessionRef.current).catch((failure: unknown) => {
      // He has accepted it on another device meanwhile.
      if (httpStatusOf(failure) !== 409) throw failure;
    });
    setAccepted(status.value);
  }

  if (!status.value) {
    if (!status.failed && !retried) return <LoadingPage />;
    return (
      <FailurePage onRetry={retry} wayOut={{ label: 'Выйти', onClick: onSignOut }}>
        Не удалось загрузить условия занятий. Проверьте связь и попробуйте снова.
      </FailurePage>
    );
  }

  const { version, snapshot, consentedVersions, consentedSnapshot } = status.value;
  if (accepted === status.value || version === null || !snapshot) return children;
  if (!needsRegulationConsent(version, consentedVersions)) return children;

  const changes = diffRegulation(consentedSnapshot, snapshot);
  return (
    <StepPage
      icon="notes"
      title="Условия занятий"
      lead={
        regulationChanged(changes)
          ? 'Условия занятий изменились. Новое и изменённое отмечено — остальное осталось прежним.'
          : 'Прочитайте, по каким правилам вы занимаетесь. Без этого приложение не откроется — занятия и оплата при этом не блокируются.'
      }
      testId="client-consent-screen"
      links={<SignOutLink disabled={saving} onClick={onSignOut} />}
    >
      <RegulationTerms policy={snapshot} changes={changes} />
      {error && <Callout tone="danger">{error}</Callout>}
      <Button
        size="lg"
        disabled={saving}
        data-testid="client-consent-accept"
        onClick={() => save(() => accept(version))}
      >
        {saving ? 'Сохраняю…' : 'Согласен'}
      </Button>
    </StepPage>
  );
}
