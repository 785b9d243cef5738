import { useCallback, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { readBootAnswers, writeBootAnswers } from '@/core/auth/bootAnswers';
import { useLoaded } from '@/core/loading/useLoaded';
import { type About, normalizeAbout } from '@/model/profile/about';
import type { Contacts } from '@/model/profile/contacts';
import { joinFullName } from '@/model/profile/personName';
import { type Profile, type ProfileForm, profileFormFrom, type StoredProfile } from '@/model/profile/profileFields';
import type { Gender } from '@/model/records/client';
import {
  fetchCoachAbout,
  fetchCoachContacts,
  fetchCoachProfile,
  saveCoachAbout,
  saveCoachContacts,
  saveCoachProfile,
} from '@/persistence/account/coachRow';

/** A part is undefined until the server has told it. */
interface CardParts {
  readonly profile?: StoredProfile | undefined;
  readonly contacts?: Contacts | undefined;
  readonly about?: About | undefined;
}

export interface CoachCard extends CardParts {
  readonly name: string;
  readonly gender: Gender | undefined;
  readonly form: ProfileForm | undefined;
  /** The server's, else what this device remembers. */
  readonly shownAbout: About | undefined;
  retryFailed(): void;
  /** Three requests, one after another; a part that is not given stays as the server has it. */
  save(profile: Profile, contacts: Contacts | undefined, about: About | undefined): Promise<void>;
}

/** Who the coach is. The three parts load each on its own, and a failed load is silent. */
export function useCoachCard(): CoachCard {
  const auth = useAuthSessionRef();
  const { userId } = auth.current;
  const [remembered] = useState(() => readBootAnswers(userId));
  const [written, setWritten] = useState<CardParts>({});
  const loads = {
    profile: useLoaded(useCallback(() => fetchCoachProfile(auth, userId), [auth, userId])),
    contacts: useLoaded(useCallback(() => fetchCoachContacts(auth, userId), [auth, userId])),
    about: useLoaded(
      useCallback(async () => {
        const coachAbout = await fetchCoachAbout(auth, userId);
        writeBootAnswers(userId, { coachAbout });
        return coachAbout;
      }, [auth, userId]),
    ),
  };
  const { profile = loads.profile.value, contacts = loads.contacts.value, about = loads.about.value } = written;
  const form = profile && profileFormFrom(profile);

  return {
    profile,
    contacts,
    about,
    form,
    name: (form && joinFullName(form.firstName, form.lastName)) || remembered.coachName || 'Тренер',
    gender: profile?.gender ?? remembered.coachGender,
    shownAbout: about ?? (remembered.coachAbout && normalizeAbout(remembered.coachAbout)),
    retryFailed() {
      for (const load of Object.values(loads)) if (load.failed) load.reload();
    },
    async save(newProfile, newContacts, newAbout) {
      await saveCoachProfile(auth, userId, newProfile);
      const coachName = joinFullName(newProfile.firstName, newProfile.lastName);
      writeBootAnswers(userId, { coachName, coachGender: newProfile.gender });
      setWritten((parts) => ({ ...parts, profile: { ...newProfile, displayName: coachName } }));
      if (newContacts) {
        await saveCoachContacts(auth, userId, newContacts);
        setWritten((parts) => ({ ...parts, contacts: newContacts }));
      }
      if (newAbout) {
        await saveCoachAbout(auth, userId, newAbout);
        writeBootAnswers(userId, { coachAbout: newAbout });
        setWritten((parts) => ({ ...parts, about: newAbout }));
      }
    },
  };
}
