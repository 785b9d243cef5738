/*
 * Checks three helpers of the partner link: the reading of typed codes, the window of the shared
 * schedule and the text of an invitation.
 */
import { expect, test } from 'vitest';
import { normalizePartnerCode } from './partnerCode';
import { partnerLinkDetail } from './partnerLinkTexts';
import { partnerScheduleWindow } from './partnerSchedule';

// Case, spaces, hyphens and Cyrillic look-alikes are forgiven. Eight characters fail by length;
// the last code has a valid length of ten and is still refused.
test.each([
  [' 7k3mq-9xz2a ', '7K3MQ9XZ2A'],
  ['ab12cd', 'AB12CD'],
  ['7к3мq9хz2а', '7K3MQ9XZ2A'],
  ['AB12CD34', null],
  ['7K3MQ9XZ2O', null],
])('the typed code «%s» is %s', (typed, code) => {
  expect(normalizePartnerCode(typed)).toBe(code);
});

test('a Sunday belongs to the second week of its window', () => {
  // The window is 28 days, Monday to Sunday, and the 29th closes its second week.
  expect(partnerScheduleWindow('2026-03-29')).toEqual({ from: '2026-03-16', to: '2026-04-12' });
});

test('an invitation names its last local day, when it has one', () => {
  // This instant falls on 12 March only in a time zone at least half an hour ahead of UTC.
  const link = { status: 'pending', direction: 'outgoing', since: '', expiresAt: '2026-03-11T23:30:00+00:00' } as const;
  expect(partnerLinkDetail(link)).toBe('Приглашение отправлено. Ждём ответа до 12 марта.');
  expect(partnerLinkDetail({ ...link, expiresAt: null })).toBe('Приглашение отправлено. Ждём ответа.');
});
