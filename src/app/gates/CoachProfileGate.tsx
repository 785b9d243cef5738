/*
 * Holds the children back until the coach's profile is known to be complete. A remembered answer
 * opens the gate at once; otherwise the row is fetched, and its answer leads to the children or to
 * a form filled with what the row already has. Saving the form writes the row, then the remembered
 * answer, then opens the gate.
 */
import { type ReactNode, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { readBootAnswers, writeBootAnswers } from '@/core/auth/bootAnswers';
import { lazyPart } from '@/core/loading/lazyPart';
import { joinFullName } from '@/model/profile/personName';
import { isProfileComplete, type Profile, type ProfileForm, profileFormFrom } from '@/model/profile/profileFields';
import { fetchCoachProfile, saveCoachProfile } from '@/persistence/account/coachRow';
import { FailurePage } from '@/ui/layout/FailurePage';
import { LoadingPage } from '@/ui/layout/LoadingPage';
import { OnDemand } from '@/ui/layout/OnDemand';
import { useGateCheck } from './useGateCheck';

const formPart = lazyPart(() => import('./CoachAboutForm'));

type Phase = 'checking' | 'error' | 'ready' | { readonly draft: ProfileForm };

/** Asks a coach who he is, until his row says so. */
export function CoachProfileGate({ children }: { readonly children: ReactNode }) {
  const sessionRef = useAuthSessionRef();
  const { userId } = sessionRef.current;
  const isRemembered = () => readBootAnswers(userId).coachProfileFilled === true;
  const [phase, setPhase] = useState<Phase>(() => (isRemembered() ? 'ready' : 'checking'));

  const checkAgain = useGateCheck({
    isRemembered,
    ask: () => fetchCoachProfile(sessionRef, userId),
    onAnswer(profile) {
      const complete = isProfileComplete(profile, new Date().getFullYear());
      // Only a complete profile is remembered as true. An incomplete one gives undefined, which
      // isRemembered doesn't accept.
      writeBootAnswers(userId, { coachProfileFilled: complete || undefined });
      setPhase(complete ? 'ready' : { draft: profileFormFrom(profile) });
    },
    // A failed check matters only while he is waiting for it. It doesn't take away children or a
    // form already on the screen.
    onFailure: () => setPhase((now) => (now === 'checking' ? 'error' : now)),
  });

  function retry() {
    setPhase('checking');
    checkAgain();
  }

  async function save(profile: Profile) {
    // If this rejects, nothing is remembered and the form stays, with the failure passed to its
    // caller.
    await saveCoachProfile(sessionRef, userId, profile);
    const coachName = joinFullName(profile.firstName, profile.lastName);
    writeBootAnswers(userId, { coachProfileFilled: true, coachGender: profile.gender, coachName });
    setPhase('ready');
  }

  if (phase === 'ready') return children;
  if (phase === 'checking') return <LoadingPage />;
  // What is left is the object with the draft, so the phase itself carries the form's initial
  // values.
  if (phase !== 'error') {
    return (
      <OnDemand part={formPart}>
        {({ CoachAboutForm }) => <CoachAboutForm initial={phase.draft} onSave={save} />}
      </OnDemand>
    );
  }
  // The way out opens the gate without remembering anything, so the next mount starts with the
  // check again.
  return (
    <FailurePage onRetry={retry} wayOut={{ label: 'Продолжить', onClick: () => setPhase('ready') }}>
      Не удалось загрузить данные профиля. Проверьте связь и попробуйте снова.
    </FailurePage>
  );
}
