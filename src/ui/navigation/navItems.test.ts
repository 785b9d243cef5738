/*
 * Checks which navigation items are visible with the voice switch off and on, and which item id a
 * screen maps to.
 */
import { expect, test } from 'vitest';
import { navTabForScreen, visibleNavItems } from './navItems';

test.each([
  [false, 'dashboard calendar clients finance profile'],
  [true, 'dashboard calendar clients voice finance profile'],
])('the navigation with the voice switch %s', (voice, ids) => {
  // Comparing the whole list also pins the order of the items.
  expect(visibleNavItems(voice).map(({ id }) => id)).toEqual(ids.split(' '));
});

test.each([
  ['gymEquipment', 'profile'],
  ['settings', 'profile'],
  ['calendar', 'calendar'],
  ['notes', 'notes'],
] as const)('the item that is lit on %s', (screen, lit) => {
  expect(navTabForScreen(screen)).toBe(lit);
});
