import { type ReactNode, useEffect, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { fetchUserMetadata, PD_CONSENT_VERSION } from '@/core/auth/authEndpoints';
import { readBootAnswers, writeBootAnswers } from '@/core/auth/bootAnswers';
import { LoadingPage } from '@/ui/layout/LoadingPage';
import { PdConsentScreen } from './PdConsentScreen';
import { hasPdConsent, readPdConsentVersion } from './pdConsent';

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
    let open = true;
    fetchUserMetadata(sessionRef.current).then(
      (metadata) => {
        if (!open) return;
        if (!hasPdConsent(metadata, PD_CONSENT_VERSION)) {
          setPhase(readPdConsentVersion(metadata) ? 'renew' : 'needed');
          return;
        }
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
  return phase === 'checking' ? <LoadingPage /> : <PdConsentScreen renewal={phase === 'renew'} onRecorded={pass} />;
}

function rememberConsent(userId: string): void {
  writeBootAnswers(userId, { pdConsent: PD_CONSENT_VERSION });
}
