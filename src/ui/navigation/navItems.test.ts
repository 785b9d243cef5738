import { expect, test } from 'vitest';
import { navTabForScreen, visibleNavItems } from './navItems';
import type { ScreenId } from './screens';

const everything = () => true;
const withoutProfile = (screen: ScreenId) => ['dashboard', 'clients', 'settings'].includes(screen);

test.each([
  [false, everything, 'dashboard calendar clients finance profile'],
  [true, everything, 'dashboard calendar clients voice finance profile'],
  [true, withoutProfile, 'dashboard clients settings'],
])('the navigation offers only what is there (%#)', (voice, isBuilt, ids) => {
  expect(visibleNavItems(voice, isBuilt).map(({ id }) => id)).toEqual(ids.split(' '));
});

test.each([
  ['gymEquipment', everything, 'profile'],
  ['settings', everything, 'profile'],
  ['settings', withoutProfile, 'settings'],
  ['calendar', everything, 'calendar'],
  ['notes', everything, 'notes'],
] as const)('the item that is lit on %s (%#)', (screen, isBuilt, lit) => {
  expect(navTabForScreen(screen, isBuilt)).toBe(lit);
});
