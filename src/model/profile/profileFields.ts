/*
 * Checks the profile form and converts between its texts and the stored values. The form holds
 * only strings; a Profile exists only as the result of a check without errors. Stored fields may
 * be null and turn into empty texts, so one check serves both what was typed and what was saved.
 * The current year is handed in by the caller, which keeps the check independent of the clock.
 */
import { isOneOf } from '@/core/narrow';
import { countWithPlural } from '@/core/text/plural';
import { GENDERS, type Gender } from '@/model/records/client';
import { splitFullName } from './personName';

export interface Profile {
  readonly firstName: string;
  readonly lastName: string;
  readonly birthYear: number;
  readonly gender: Gender;
  readonly birthMonth: number;
  readonly birthDay: number;
}

export type ProfileForm = { readonly [Field in keyof Profile]: string };
export type ProfileErrors = { readonly [Field in keyof Profile]?: string };
export type StoredProfile = { readonly [Field in keyof Profile]: Profile[Field] | null } & {
  readonly displayName: string | null;
};

type ProfileCheck =
  { readonly ok: true; readonly value: Profile } | { readonly ok: false; readonly errors: ProfileErrors };

const PROFILE_NAME_MAX = 60;
const MIN_AGE = 16;
const MAX_AGE = 100;

export function validateProfileFields(form: ProfileForm, currentYear: number): ProfileCheck {
  const firstName = form.firstName.trim();
  const lastName = form.lastName.trim();
  const gender = isOneOf(GENDERS, form.gender) ? form.gender : null;
  // Every field is judged, so that the form can show all its errors at once; null stands for a
  // field that is in order.
  const verdicts = {
    firstName: nameError(firstName, 'Укажите имя', 'Слишком длинное имя'),
    lastName: nameError(lastName, 'Укажите фамилию', 'Слишком длинная фамилия'),
    birthYear: birthYearError(form.birthYear.trim(), currentYear),
    gender: gender ? null : 'Укажите пол',
    birthDay: birthDayError(form),
    birthMonth: form.birthMonth ? null : 'Выберите месяц',
  };
  const errors = Object.entries(verdicts).filter(([, message]) => message !== null);
  // A missing gender already has its message among the errors; testing it again lets the compiler
  // see that it isn't null below.
  if (!gender || errors.length > 0) return { ok: false, errors: Object.fromEntries(errors) };

  // The untrimmed texts will do here, as Number ignores spaces at the ends.
  const born = {
    birthYear: Number(form.birthYear),
    birthMonth: Number(form.birthMonth),
    birthDay: Number(form.birthDay),
  };
  return { ok: true, value: { firstName, lastName, gender, ...born } };
}

/** A coach who has only a display name finds it split over the two name fields. */
export function profileFormFrom(stored: StoredProfile): ProfileForm {
  const displayed = splitFullName(stored.displayName);
  return {
    firstName: stored.firstName ?? displayed.firstName,
    lastName: stored.lastName ?? displayed.lastName,
    birthYear: String(stored.birthYear ?? ''),
    gender: stored.gender ?? '',
    birthMonth: String(stored.birthMonth ?? ''),
    birthDay: String(stored.birthDay ?? ''),
  };
}

/**
 * Without the display name, a missing first or last name stays empty and fails the check, instead
 * of being filled from a split nobody has confirmed.
 */
export function isProfileComplete(stored: StoredProfile, currentYear: number): boolean {
  return validateProfileFields(profileFormFrom({ ...stored, displayName: null }), currentYear).ok;
}

/** For a birthday, which has no year: February always has 29 days. */
export function daysInMonthOf(month: number): number {
  if (month === 2) return 29;
  // Also answers 31 for 0, which is what an empty month turns into.
  return [4, 6, 9, 11].includes(month) ? 30 : 31;
}

/**
 * The difference of the years alone, so it is one too high until the birthday.
 */
function ageFromBirthYear(birthYear: number, currentYear: number): number {
  return currentYear - birthYear;
}

function nameError(name: string, whenEmpty: string, whenLong: string): string | null {
  if (!name) return whenEmpty;
  return name.length > PROFILE_NAME_MAX ? whenLong : null;
}

function birthYearError(text: string, currentYear: number): string | null {
  if (!text) return 'Укажите год рождения';
  if (!/^\d{4}$/.test(text)) return 'Год рождения — четыре цифры, например 1990';
  const age = ageFromBirthYear(Number(text), currentYear);
  // Both limits are allowed: in 2025 the years 1925 to 2009 pass, and 2010 is refused with 15.
  return age < MIN_AGE || age > MAX_AGE
    ? `Проверьте год рождения: получается ${countWithPlural(age, 'год', 'года', 'лет')}`
    : null;
}

/**
 * While no month is chosen, days up to 31 pass: the month has its own error, and the day is judged
 * against it later.
 */
function birthDayError({ birthDay, birthMonth }: ProfileForm): string | null {
  if (!birthDay) return 'Выберите день';
  return Number(birthDay) > daysInMonthOf(Number(birthMonth)) ? 'В этом месяце нет такого дня' : null;
}
