/*
 * Loads the state of the client's consent and shows either the children or the rules with a button
 * to accept them. The children appear when there are no rules to show, when the present version
 * needs no consent, or when nothing differs from what he accepted before. Accepting records the
 * version on the server first and only then opens the gate. While the loaded status has no
 * version, a live refresh looks for one.
 */
import { type ReactNode, useCallback, useState } from 'react';
import { RegulationTerms } from '@/client-app/regulation/RegulationTerms';
import type { AuthSessionRef } from '@/core/auth/authSession';
import { useLoaded } from '@/core/loading/useLoaded';
import { useLiveRefresh } from '@/core/polling/useLiveRefresh';
import { httpStatusOf } from '@/core/rest/failureKinds';
import type { ClientUserAccount } from '@/model/profile/role';
import { needsRegulationConsent } from '@/model/regulation/policyVersions';
import { diffRegulation, regulationChanged } from '@/model/regulation/regulationChanges';
import { loadClientRegulationStatus, recordClientConsent } from '@/persistence/regulation/clientConsent';
import { Button } from '@/ui/controls/Button';
import { isAnythingOpen } from '@/ui/dialogs/leaveGuard';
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

/** Lets a client through once he has accepted what the latest version of his coach's rules says. */
export function ClientRegulationConsentGate({
  account: { coachId, clientId },
  sessionRef,
  onSignOut,
  children,
}: ClientRegulationConsentGateProps) {
  const load = useCallback(
    () => loadClientRegulationStatus(coachId, clientId, sessionRef.current),
    [coachId, clientId, sessionRef],
  );
  const first = useLoaded(load);
  const [later, setLater] = useState<typeof first.value>();
  // A status found by the live refresh takes the place of the one loaded first.
  const status = later ?? first.value;
  // After the first retry the failure page stays up while loading runs again, instead of giving
  // way to the loading page.
  const [retried, setRetried] = useState(false);
  // Holds the very status object he accepted and is compared by identity, so a different status
  // goes through the checks below anew.
  const [accepted, setAccepted] = useState<typeof status>();
  const { saving, error, save } = useSaving(CONSENT_NOT_SAVED);

  // The coach's device writes the rules down for a client who has just joined, and he must not lose what he is typing.
  useLiveRefresh(async () => {
    // Checked before the request and again after it, because something may have been opened while
    // the answer was on its way.
    const news = isAnythingOpen() ? null : await load();
    if (news?.snapshot && !isAnythingOpen()) setLater(news);
    return true;
  }, status?.version === null);

  function retry() {
    setRetried(true);
    first.reload();
  }

  async function accept(version: number) {
    // Any failure but a 409 is thrown on to save, so the line after this isn't reached and the
    // gate stays closed.
    await recordClientConsent(coachId, clientId, version, sessionRef.current).catch((failure: unknown) => {
      // He has accepted it on another device meanwhile.
      if (httpStatusOf(failure) !== 409) throw failure;
    });
    setAccepted(status);
  }

  if (!status) {
    if (!first.failed && !retried) return <LoadingPage />;
    return (
      <FailurePage onRetry={retry} wayOut={{ label: 'Выйти', onClick: onSignOut }}>
        Не удалось загрузить условия занятий. Проверьте связь и попробуйте снова.
      </FailurePage>
    );
  }

  const { version, snapshot, consentedVersions, consentedSnapshot } = status;
  // Without a version or a snapshot there is nothing to agree to, so he passes.
  if (accepted === status || version === null || !snapshot) return children;
  if (!needsRegulationConsent(version, consentedVersions)) return children;

  // Compared with the snapshot he last consented to. If there is such a baseline and nothing
  // differs, he passes although the version is newer, and no consent is recorded for it.
  const changes = diffRegulation(consentedSnapshot, snapshot);
  // The coach has tried something out and taken it back.
  if (changes.hasBaseline && !regulationChanged(changes)) return children;
  return (
    <StepPage
      icon="notes"
      title="Условия занятий"
      lead={
        changes.hasBaseline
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
