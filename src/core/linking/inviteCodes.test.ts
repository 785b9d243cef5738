/*
 * Checks how codes are read from a start parameter, an address or typed text. A parameter with the
 * matching letter wins over the path even when its code is bad, so `j-bad` gives null beside a
 * good address.
 */
import { expect, test } from 'vitest';
import {
  clientInviteLink,
  generateInviteCode,
  isInviteCode,
  parseClientInviteStart,
  parseFriendInviteStart,
} from './inviteCodes';
import { extractInviteCode } from './typedCodes';

const CODE = 'AB12CD34EF';

test.each([
  [null, '/j/ab12cd34ef', CODE, null],
  [null, '/f/ab12cd34ef/', null, CODE],
  [null, '/j/AB12CD34EO', null, null],
  [null, `/j/${CODE}/more`, null, null],
  ['f-ab12cd34ef', `/j/${CODE}`, CODE, CODE],
  ['j-bad', `/j/${CODE}`, null, null],
])('the start %s at %s', (startParam, path, client, friend) => {
  expect([parseClientInviteStart(startParam, path), parseFriendInviteStart(startParam, path)]).toEqual([
    client,
    friend,
  ]);
});

// In the last text the look-alike reading is `BAKAB12CD34EF`, too long, so the reading without
// Cyrillic is taken.
test.each([
  ' ab12-cd34-ef ',
  clientInviteLink(CODE),
  `https://example.com/j/${CODE}/?from=chat#top`,
  'АВ12СD34ЕF',
  `Ваш код: ${CODE}`,
])('the code is found in "%s"', (text) => {
  expect(extractInviteCode(text)).toBe(CODE);
});

test('generated codes are codes', () => {
  expect(Array.from({ length: 50 }, generateInviteCode).every(isInviteCode)).toBe(true);
});
