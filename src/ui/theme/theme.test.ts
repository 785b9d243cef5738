/*
 * Pins down how stored look settings are read and what CSS comes out of them, along with the
 * calendar edges of the holidays. Cases about stored values go through an in-memory storage; the
 * rest call the functions directly with literal values.
 */
import { expect, test } from 'vitest';
import { createMemoryStorage } from '@/core/storage/keyValueStorage';
import { appearanceCss } from './appearanceCss';
import { APPEARANCE_STORAGE_KEY, isReadableText, readAppearance } from './appearanceOverrides';
import { backgroundCss } from './backgrounds';
import { holidayFor } from './holiday';
import { APPEARANCE_ACCENT_SWATCHES, APPEARANCE_TEXT_SWATCHES } from './palettes';
import { readTheme, THEME_STORAGE_KEY } from './themes';

// One bad member costs only itself, while broken JSON costs everything. Names such as
// 'constructor' are there because every object inherits them: a lookup with plain `in` would take
// them for presets.
test.each([
  [
    '{"accent":"#DC2626","font":"lora","blocks":"glass","background":"dusk"}',
    { accent: '#DC2626', font: 'lora', blocks: 'glass', background: 'dusk' },
  ],
  ['{"accent":"red","ring":"#38bdf8","font":"exo","size":2}', { ring: '#38bdf8' }],
  ['{"background":"gradient:#000000,#ffffff"}', { background: 'gradient:#000000,#ffffff' }],
  ['{"background":"gradient:#000000"}', {}],
  ['{"background":"constructor","blocks":"toString","font":"__proto__"}', {}],
  ['[1', {}],
])('stored overrides %s keep only their valid members', (stored, overrides) => {
  // Strict equality also fails on a rejected member left behind as `undefined`, which `toEqual`
  // would let pass.
  expect(readAppearance(createMemoryStorage({ [APPEARANCE_STORAGE_KEY]: stored }))).toStrictEqual(overrides);
});

test('an unknown stored theme reads as the default', () => {
  const read = (stored: string) => readTheme(createMemoryStorage({ [THEME_STORAGE_KEY]: stored }));
  expect([read('soft-mint'), read('graphite')]).toEqual(['soft-mint', 'midnight']);
});

test('only the light accents get dark text on their buttons', () => {
  // These two lie above the 0.179 luminance limit of `isLightColor`: `#f97316` has about 0.32,
  // while `#dc2626` stays just below with about 0.17.
  const darkText = APPEARANCE_ACCENT_SWATCHES.filter((accent) =>
    appearanceCss({ accent }, true).includes('--color-on-primary: #151a24'),
  );
  expect(darkText).toEqual(['#f97316', '#eab308']);
});

test('a text colour is judged against the blocks that it will stand on', () => {
  // The theme is dark in both calls, so the white surface alone turns the list round.
  const readable = (surface: { surface?: string }) =>
    APPEARANCE_TEXT_SWATCHES.filter((color) => isReadableText(color, surface, true));
  expect(readable({})).toEqual(['#ffffff', '#fde68a', '#bae6fd', '#bbf7d0', '#fbcfe8']);
  expect(readable({ surface: '#ffffff' })).toEqual(['#151a24', '#1e3a8a', '#7c2d12', '#14532d', '#4c1d95']);
});

// Text outranks surface, and surface outranks theme: in the last row white text gets the dark veil
// in spite of a white surface and a light theme.
test.each([
  [{}, true, 'dark'],
  [{}, false, 'light'],
  [{ surface: '#ffffff' }, true, 'light'],
  [{ text: '#151a24' }, true, 'light'],
  [{ surface: '#ffffff', text: '#ffffff' }, false, 'dark'],
])('the veil over a background follows the text: %o, dark theme %s', (overrides, dark, veil) => {
  // The prefix stops before the alpha, so the strength of the veil may change without breaking the
  // test.
  const color = veil === 'light' ? 'rgba(255, 255, 255, ' : 'rgba(6, 10, 20, ';
  expect(appearanceCss({ ...overrides, background: 'dusk' }, dark)).toContain(color);
});

test('a stored picture cannot break out into the stylesheet', () => {
  // The quote, the line break and the backslash are encoded; `)`, `;` and `{` may stay, as inside
  // the quotes they end nothing.
  expect(backgroundCss('data:image/png");}\nbody{x:"\\')).toBe(
    'url("data:image/png%22);}%0Abody{x:%22%5C") center / cover no-repeat',
  );
});

// Each period is tried on its first and last day and on the days just outside.
test.each([
  [10, 24, null],
  [10, 25, 'halloween'],
  [11, 1, 'halloween'],
  [11, 2, null],
  [12, 19, null],
  [12, 20, 'newyear'],
  [1, 14, 'newyear'],
  [1, 15, null],
])('month %i, day %i is dressed as %s', (month, day, holiday) => {
  // `Date` counts months from 0. The year is arbitrary, since `holidayFor` reads only month and
  // day.
  expect(holidayFor(new Date(2030, month - 1, day))).toBe(holiday);
});
