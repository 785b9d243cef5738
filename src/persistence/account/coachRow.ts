/** The signed-in coach's own row: who he is, and where his data lives. */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { textOrNull } from '@/core/narrow';
import { eqFilter } from '@/core/rest/filters';
import { RestRequestError } from '@/core/rest/restErrors';
import { type Row, selectAll } from '@/core/rest/selectAll';
import { patchById } from '@/core/rest/writeRows';
import { type About, normalizeAbout } from '@/model/profile/about';
import type { Contacts } from '@/model/profile/contacts';
import { joinFullName } from '@/model/profile/personName';
import type { Profile, StoredProfile } from '@/model/profile/profileFields';
import { GENDERS } from '@/model/records/client';
import { asText, choiceIfAny, numberOrNull } from '@/persistence/rows/columns';

/**
 * Asks for the `id` alone, since only the presence of the row matters.
 */
export async function coachRowExists(sessionRef: AuthSessionRef, userId: string): Promise<boolean> {
  return (await readCoachRow(sessionRef, userId, 'id')) !== undefined;
}

/**
 * A missing row and a row with nothing filled in look the same here: the `{}` gives null in each
 * field. `coachRowExists` tells the two apart. An empty name in the database also comes out as
 * null.
 */
export async function fetchCoachProfile(sessionRef: AuthSessionRef, userId: string): Promise<StoredProfile> {
  const columns = 'display_name,first_name,last_name,birth_year,gender,birth_month,birth_day';
  const row = (await readCoachRow(sessionRef, userId, columns)) ?? {};
  return {
    displayName: textOrNull(row['display_name']) || null,
    firstName: textOrNull(row['first_name']) || null,
    lastName: textOrNull(row['last_name']) || null,
    birthYear: numberOrNull(row['birth_year']),
    gender: choiceIfAny(GENDERS, row['gender']) ?? null,
    birthMonth: numberOrNull(row['birth_month']),
    birthDay: numberOrNull(row['birth_day']),
  };
}

// What is not given to the three that save stays as it is: another device may have changed it.

export function saveCoachProfile(
  sessionRef: AuthSessionRef,
  userId: string,
  { firstName, lastName, ...profile }: Partial<Profile>,
): Promise<void> {
  // A field that the caller left out is undefined here, which is not the same as null.
  // `display_name` is made only when both names come in one call: with the first name alone the
  // `&&` ends at the missing last name and gives undefined, so the stored one is left as it is.
  const columns = {
    first_name: firstName,
    last_name: lastName,
    birth_year: profile.birthYear,
    gender: profile.gender,
    birth_month: profile.birthMonth,
    birth_day: profile.birthDay,
    display_name: firstName && lastName && joinFullName(firstName, lastName),
  };
  return patchById('coaches', userId, columns, sessionRef.current);
}

/**
 * Empty texts become null, so a caller has one value to check for "no contact".
 */
export async function fetchCoachContacts(sessionRef: AuthSessionRef, userId: string): Promise<Contacts> {
  const row = (await readCoachRow(sessionRef, userId, 'contact_telegram,contact_phone')) ?? {};
  return { telegram: textOrNull(row['contact_telegram']) || null, phone: textOrNull(row['contact_phone']) || null };
}

export function saveCoachContacts(
  sessionRef: AuthSessionRef,
  userId: string,
  contacts: Partial<Contacts>,
): Promise<void> {
  // Maps each field to its column without defaults: a `?? null` here would turn a contact that was
  // not given into one to be erased.
  const columns = { contact_telegram: contacts.telegram, contact_phone: contacts.phone };
  return patchById('coaches', userId, columns, sessionRef.current);
}

/**
 * The raw values go to `normalizeAbout` as they are, undefined when there is no row.
 */
export async function fetchCoachAbout(sessionRef: AuthSessionRef, userId: string): Promise<About> {
  const row = (await readCoachRow(sessionRef, userId, 'about_headline,about_motto')) ?? {};
  return normalizeAbout({ headline: row['about_headline'], motto: row['about_motto'] });
}

export function saveCoachAbout(sessionRef: AuthSessionRef, userId: string, about: Partial<About>): Promise<void> {
  return patchById('coaches', userId, { about_headline: about.headline, about_motto: about.motto }, sessionRef.current);
}

/** Only decides what is shown: the server checks it again at each of the operator's calls. */
export async function fetchIsAdmin(sessionRef: AuthSessionRef, userId: string): Promise<boolean> {
  // Only a real `true` counts: a missing row, null or a text such as "true" gives false.
  return (await readCoachRow(sessionRef, userId, 'is_admin'))?.['is_admin'] === true;
}

/** Anything but "pending" means that the coach has decided. */
export async function fetchMigrationStatus(sessionRef: AuthSessionRef, userId: string): Promise<string> {
  const row = await readCoachRow(sessionRef, userId, 'migration_status');
  // Here a missing row must not pass for an empty status: that would be something other than
  // "pending", and so would read as a decision already made.
  if (!row) throw new RestRequestError('Строка тренера не найдена в Supabase (coaches)', 404);
  return asText(row['migration_status']);
}

/**
 * The type admits only the two decisions, so "pending" can't be set again through this function.
 */
export function setMigrationStatus(
  sessionRef: AuthSessionRef,
  userId: string,
  status: 'migrated' | 'started_fresh',
): Promise<void> {
  return patchById('coaches', userId, { migration_status: status }, sessionRef.current);
}

/**
 * The common way of all reads above. `columns` is a comma-separated list that goes into the query
 * as it stands; a column read from the row must be named in it, or it comes out as undefined. No
 * row gives undefined, and each caller decides what that means.
 */
async function readCoachRow(sessionRef: AuthSessionRef, userId: string, columns: string): Promise<Row | undefined> {
  const [row] = await selectAll('coaches', `${eqFilter('id', userId)}&select=${columns}`, sessionRef.current);
  return row;
}
