/*
 * Checks what is made of a person's own details: the profile form, initials, Telegram names, phone
 * numbers, contact links and the lines under a name. The profile tests start from one valid form
 * and its stored twin, and each case changes only the fields that it is about. The current year is
 * passed in as 2025, so the ages don't move with the clock.
 */
import { expect, test } from 'vitest';
import { normalizeAbout } from './about';
import {
  contactLinks,
  formatPhone,
  normalizePhone,
  normalizeTelegramUsername,
  parseContacts,
  reachablePhone,
} from './contacts';
import { initialsOf } from './personName';
import { isProfileComplete, profileFormFrom, validateProfileFields } from './profileFields';

/**
 * As typed: all texts, with spaces around the first name that the check has to trim.
 */
const FORM = {
  firstName: ' Анна ',
  lastName: 'Орлова',
  birthYear: '1991',
  gender: 'female',
  birthMonth: '2',
  birthDay: '29',
};
const PROFILE = {
  firstName: 'Анна',
  lastName: 'Орлова',
  birthYear: 1991,
  gender: 'female',
  birthMonth: 2,
  birthDay: 29,
} as const;

// 2025 and 1991 are both common years, so the day passes only because the check leaves the year
// out of it.
test('29 February is a birthday in any year', () => {
  expect(validateProfileFields(FORM, 2025)).toEqual({ ok: true, value: PROFILE });
});

// The errors are compared whole, so a case also proves that the untouched fields raise none. In
// the last one the 31st isn't refused while no month is chosen.
test.each([
  [
    { firstName: ' ', lastName: 'я'.repeat(61) },
    { firstName: 'Укажите имя', lastName: 'Слишком длинная фамилия' },
  ],
  [{ birthYear: '91' }, { birthYear: 'Год рождения — четыре цифры, например 1990' }],
  [{ birthYear: '2010' }, { birthYear: 'Проверьте год рождения: получается 15 лет' }],
  [{ birthMonth: '4', birthDay: '31' }, { birthDay: 'В этом месяце нет такого дня' }],
  [
    { birthMonth: '', birthDay: '31', gender: '' },
    { birthMonth: 'Выберите месяц', gender: 'Укажите пол' },
  ],
])('a profile with %j is refused', (changes, errors) => {
  expect(validateProfileFields({ ...FORM, ...changes }, 2025)).toEqual({ ok: false, errors });
});

// The form may be filled from the display name, but the coach has to confirm the two names himself
// before the profile counts as complete.
test('a display name fills the form, but does not complete the profile', () => {
  const stored = { ...PROFILE, firstName: null, lastName: null, displayName: 'Анна  де Орлова' };
  expect(profileFormFrom(stored)).toMatchObject({ firstName: 'Анна', lastName: 'де Орлова' });
  expect(isProfileComplete(stored, 2025)).toBe(false);
  expect(isProfileComplete({ ...stored, ...PROFILE }, 2025)).toBe(true);
});

// Only the first two words count, and the emoji, two UTF-16 units long, stays in one piece.
test('initials', () => {
  expect(['анна мария орлова', 'анна', ' ', '💪 Олег'].map(initialsOf)).toEqual(['АМ', 'А', '?', '💪О']);
});

test.each([
  ['HTTPS://www.t.me/anna_fit', 'anna_fit'],
  [' @anna_fit ', 'anna_fit'],
  ['anna', 'invalid'],
  ['1anna_fit', 'invalid'],
  ['@', null],
])('the Telegram name in "%s"', (typed, name) => {
  expect(normalizeTelegramUsername(typed)).toBe(name);
});

// An 8 before ten more digits is swapped for 7. In «812 123 45 67» the 8 belongs to the ten digits
// and a 7 is put before it. After a "+" nothing is changed.
test.each([
  ['8 (916) 123-45-67', '79161234567'],
  ['812 123 45 67', '78121234567'],
  ['+8 916 123 45 67', '89161234567'],
  ['12345', 'invalid'],
  [' ', null],
])('the phone number in "%s"', (typed, digits) => {
  expect(normalizePhone(typed)).toBe(digits);
  expect(reachablePhone(typed)).toBe(digits === 'invalid' ? null : digits);
});

// «../x» doesn't pass as a user name and is dropped while parsing, so it never gets into a link.
test('Telegram is reached by the phone number only when there is no user name', () => {
  const urls = (telegram: string) =>
    contactLinks(parseContacts({ telegram, phone: '79161234567' })).map(({ url }) => url);
  expect(urls('../x')).toEqual(['tel:+79161234567', 'https://wa.me/79161234567', 'https://t.me/+79161234567']);
  expect(urls('anna_fit')).toEqual(['https://t.me/anna_fit', 'tel:+79161234567', 'https://wa.me/79161234567']);
  expect(['79161234567', '4915112345678'].map(formatPhone)).toEqual(['+7 916 123-45-67', '+4915112345678']);
});

// The headline is 61 characters long once tidied; the cut at 60 ends on a space, which goes too. A
// motto that isn't text becomes null.
test('the lines under a name are tidied and cut', () => {
  expect(normalizeAbout({ headline: ` ${'а'.repeat(59)}\n б`, motto: 7 })).toEqual({
    headline: 'а'.repeat(59),
    motto: null,
  });
});
