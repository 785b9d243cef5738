/*
 * Supplies the coach's name and gender from the remembered boot answers until the profile has been
 * fetched. The fetched answers are also written back, to be remembered for the same user.
 */
import { useCallback, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { type BootAnswers, readBootAnswers, writeBootAnswers } from '@/core/auth/bootAnswers';
import type { Patch } from '@/core/fields';
import { useLoaded } from '@/core/loading/useLoaded';
import { joinFullName } from '@/model/profile/personName';
import type { Gender } from '@/model/records/client';
import { fetchCoachProfile } from '@/persistence/account/coachRow';

interface CoachDisplayName {
  readonly name: string | undefined;
  readonly gender: Gender | undefined;
}

/** What this device remembers at once, then what the server says. A failed read changes nothing. */
export function useCoachDisplayName(): CoachDisplayName {
  const auth = useAuthSessionRef();
  const [remembered] = useState(() => readBootAnswers(auth.current.userId));
  // The user id is taken once, before the await, so the answers are stored under the user they
  // were fetched for even if the session changes meanwhile.
  const read = useCallback(async () => {
    const { userId } = auth.current;
    const { firstName, lastName, displayName, gender } = await fetchCoachProfile(auth, userId);
    // The joined name wins, then the trimmed displayName; a displayName of spaces alone ends as
    // undefined.
    const answers: Patch<BootAnswers> = {
      coachName: joinFullName(firstName, lastName) || displayName?.trim() || undefined,
      coachGender: gender ?? undefined,
    };
    writeBootAnswers(userId, answers);
    return answers;
  }, [auth]);
  // The answers are swapped whole, so a name the server lacks is not filled in from the remembered
  // one.
  const { coachName, coachGender } = useLoaded(read).value ?? remembered;
  return { name: coachName, gender: coachGender };
}
