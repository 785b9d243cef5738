/*
 * Assembles the coach's name, gender, profile form, contacts and about text from three server
 * loads, the answers remembered on this device, and what was saved since mounting. For each part a
 * saved value covers a loaded one; remembered answers step in for the name, gender and about text.
 * Saving compares the new values with that merged state and sends just the differences. After each
 * successful request the part is recorded locally, so the card is up to date without another load.
 */
import { useCallback, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { readBootAnswers, writeBootAnswers } from '@/core/auth/bootAnswers';
import { useLoaded } from '@/core/loading/useLoaded';
import { type About, emptyAbout, normalizeAbout } from '@/model/profile/about';
import { type Contacts, emptyContacts } from '@/model/profile/contacts';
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

export interface CoachCard {
  /**
   * Never empty: a blank full name falls through to the remembered one and then to a general word.
   */
  readonly name: string;
  readonly gender: Gender | undefined;
  /** Undefined until the server has told it, like the contacts. */
  readonly form: ProfileForm | undefined;
  readonly contacts: Contacts | undefined;
  /** The server's, else what this device remembers. */
  readonly shownAbout: About | undefined;
  /**
   * Touches just the loads marked as failed; those that succeeded or are still running are left
   * alone.
   */
  retryFailed(): void;
  /** Sends what differs from this card, in at most three requests, one after another: the rest may be old. */
  save(profile: Profile, contacts: Contacts, about: About): Promise<void>;
}

/**
 * Fills the gaps when a profile was saved but never loaded.
 */
const NO_PROFILE: StoredProfile = {
  displayName: null,
  firstName: null,
  lastName: null,
  birthYear: null,
  gender: null,
  birthMonth: null,
  birthDay: null,
};
/** Each is only right together with the other. */
const COMPANIONS: Readonly<Record<string, string>> = {
  firstName: 'lastName',
  lastName: 'firstName',
  birthMonth: 'birthDay',
  birthDay: 'birthMonth',
};
/**
 * Serves as the starting state, with nothing saved yet, and its keys are the part names
 * noteWritten accepts.
 */
const NOTHING: { profile: Partial<Profile>; contacts: Partial<Contacts>; about: Partial<About> } = {
  profile: {},
  contacts: {},
  about: {},
};

/** Who the coach is. The three parts load each on its own, and a failed load is silent. */
export function useCoachCard(): CoachCard {
  const auth = useAuthSessionRef();
  const { userId } = auth.current;
  // The initialiser runs once per mount, so later writeBootAnswers calls do not change what is
  // held here.
  const [remembered] = useState(() => readBootAnswers(userId));
  const [written, setWritten] = useState(NOTHING);
  // useCallback keeps each loader the same function until auth or userId changes. Here auth is the
  // ref itself, so a new value inside it does not make a new loader.
  const loads = {
    profile: useLoaded(useCallback(() => fetchCoachProfile(auth, userId), [auth, userId])),
    contacts: useLoaded(useCallback(() => fetchCoachContacts(auth, userId), [auth, userId])),
    about: useLoaded(
      useCallback(async () => {
        const coachAbout = await fetchCoachAbout(auth, userId);
        // Keeps the fresh answer on the device, to be shown at a later start before the server
        // replies.
        writeBootAnswers(userId, { coachAbout });
        return coachAbout;
      }, [auth, userId]),
    ),
  };
  const profile = withWritten(NO_PROFILE, loads.profile.value, written.profile);
  const contacts = withWritten(emptyContacts, loads.contacts.value, written.contacts);
  const about = withWritten(emptyAbout, loads.about.value, written.about);
  const form = profile && profileFormFrom(profile);
  const shownAbout = about ?? (remembered.coachAbout && normalizeAbout(remembered.coachAbout));

  return {
    form,
    contacts,
    name: (form && joinFullName(form.firstName, form.lastName)) || remembered.coachName || 'Тренер',
    gender: profile?.gender ?? remembered.coachGender,
    shownAbout,
    retryFailed() {
      for (const load of Object.values(loads)) if (load.failed) load.reload();
    },
    async save(newProfile, newContacts, newAbout) {
      // All differences are worked out before the first request, against the state of the render
      // that created this function.
      const changes = {
        profile: changesOf(newProfile, profile),
        contacts: changesOf(newContacts, contacts ?? emptyContacts),
        about: changesOf(newAbout, shownAbout ?? emptyAbout),
      };
      // The updater form matters: the calls are separated by awaits, and spreading an older state
      // would drop the part noted before.
      const noteWritten = (part: keyof typeof NOTHING) =>
        setWritten((parts) => ({ ...parts, [part]: { ...parts[part], ...changes[part] } }));
      // Each part is noted right after its own request. If contacts then fail, the profile is
      // already recorded, and a repeated save from the updated card goes on from the contacts.
      if (!isEmpty(changes.profile)) {
        await saveCoachProfile(auth, userId, changes.profile);
        const coachName = joinFullName(newProfile.firstName, newProfile.lastName);
        writeBootAnswers(userId, { coachName, coachGender: newProfile.gender });
        noteWritten('profile');
      }
      if (!isEmpty(changes.contacts)) {
        await saveCoachContacts(auth, userId, changes.contacts);
        noteWritten('contacts');
      }
      if (!isEmpty(changes.about)) {
        await saveCoachAbout(auth, userId, changes.about);
        writeBootAnswers(userId, { coachAbout: newAbout });
        noteWritten('about');
      }
    },
  };
}

/**
 * Undefined means that nothing is known about the part. Otherwise later layers win: a loaded phone
 * with a newly saved one on top gives the saved one, even if a reload brings the old value.
 */
function withWritten<Part extends object>(none: Part, loaded: Part | undefined, written: Partial<Part>) {
  return loaded || !isEmpty(written) ? { ...none, ...loaded, ...written } : undefined;
}

/** Of what the server has not told, all that is filled in. */
function changesOf<Part extends object>(part: Part, known: object = {}): Partial<Part> {
  // A field without a companion asks for the name '', which neither object has, so the answer is
  // "no difference".
  const differs = (name = '') => Reflect.get(part, name) !== Reflect.get(known, name);
  const changed = { ...part };
  // Changing birthDay from 5 to 6 with birthMonth still 3 keeps both: the month is equal, but its
  // companion differs.
  for (const name in part) if (!differs(name) && !differs(COMPANIONS[name])) delete changed[name];
  return changed;
}

function isEmpty(changes: object): boolean {
  return Object.keys(changes).length === 0;
}
