/*
 * Shows the children once the present consent is on record, and the consent screen otherwise. A
 * remembered version that matches skips the request; if not, the user's metadata is fetched and
 * compared. Acceptance found in the metadata or just given on the screen is remembered for the
 * next start.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { fetchUserMetadata, PD_CONSENT_VERSION } from '@/core/auth/authEndpoints';
import { readBootAnswers, writeBootAnswers } from '@/core/auth/bootAnswers';
import { lazyPart } from '@/core/loading/lazyPart';
import { LoadingPage } from '@/ui/layout/LoadingPage';
import { OnDemand } from '@/ui/layout/OnDemand';
import { hasPdConsent, readPdConsentVersion } from './pdConsent';

const screenPart = lazyPart(() => import('./PdConsentScreen'));

type Phase = 'checking' | 'needed' | 'renew' | 'ok';

/** Lets through those who have accepted the present text of the consent, and everybody while that can't be found out. */
export function PdConsentGate({ children }: { readonly children: ReactNode }) {
  const sessionRef = useAuthSessionRef();
  const { userId } = sessionRef.current;
  const [phase, setPhase] = useState<Phase>(() =>
    readBootAnswers(userId).pdConsent === PD_CONSENT_VERSION ? 'ok' : 'checking',
  );

  useEffect(() => {
    if (phase !== 'checking') return;
    // Cleared on cleanup, so an answer that arrives after unmounting or a change of user is
    // dropped.
    let open = true;
    fetchUserMetadata(sessionRef.current).then(
      (metadata) => {
        if (!open) return;
        if (!hasPdConsent(metadata, PD_CONSENT_VERSION)) {
          // Some recorded version, though not the present one, asks for a renewal; none at all
          // asks for a first consent.
          setPhase(readPdConsentVersion(metadata) ? 'renew' : 'needed');
          return;
        }
        // Remembered only on a real answer. The failure branch lets him in without this, so the
        // next mount asks again.
        rememberConsent(userId);
        setPhase('ok');
      },
      () => open && setPhase('ok'),
    );
    return () => {
      open = false;
    };
  }, [phase, sessionRef, userId]);

  function pass() {
    rememberConsent(userId);
    setPhase('ok');
  }

  if (phase === 'ok') return children;
  if (phase === 'checking') return <LoadingPage />;
  return (
    <OnDemand part={screenPart}>
      {({ PdConsentScreen }) => <PdConsentScreen renewal={phase === 'renew'} onRecorded={pass} />}
    </OnDemand>
  );
}

function rememberConsent(userId: string): void {
  // The version is stored, not a plain yes, so a new version makes the remembered answer stop
  // matching.
  writeBootAnswers(userId, { pdConsent: PD_CONSENT_VERSION });
}
