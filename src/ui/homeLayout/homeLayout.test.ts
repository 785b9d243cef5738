/*
 * Tests reading, saving and editing a layout with five blocks named a to e, so that an order can
 * be written as one short word. Storage is in memory, and broken contents are fed in as raw text.
 */
import { describe, expect, it } from 'vitest';
import { createMemoryStorage } from '@/core/storage/keyValueStorage';
import { BLOCK_BACKGROUND_SWATCHES, isLightBackground } from './blockBackground';
import { defaultHomeLayout, loadHomeLayout, saveHomeLayout } from './homeLayout';
import { moveLayoutBlock, setBlockBackground, toggleBlockHidden } from './layoutEdits';

const SCHEME = { storageKey: 'layout', blocks: [...'abcde'].map((id) => ({ id, label: id })) };
const DEFAULT = defaultHomeLayout(SCHEME);

const load = (text: string) => loadHomeLayout(createMemoryStorage({ layout: text }), SCHEME);

describe('a stored layout', () => {
  // In the fourth row d and a are kept; b and c then go in after a, and e after d, which gives
  // deabc. In the last row a has no neighbour before it and goes first.
  it.each([
    ['{', 'abcde'],
    ['["e"]', 'abcde'],
    ['{"order":["e"]}', 'abcde'],
    ['{"order":["d","a"]}', 'deabc'],
    ['{"order":["c",1,"x","c","b"]}', 'acdeb'],
  ])('%s is read as %s', (text, order) => {
    expect(load(text).order.join('')).toBe(order);
  });

  // Here `toString` is a name that every object inherits, so it must not pass for a preset's key.
  it('loses what is invalid, one entry at a time', () => {
    const bg = { a: 'dusk', b: 'gradient:#000000,#ffffff', c: '#14302a', d: 'toString', x: 'dusk' };
    expect(load(JSON.stringify({ hidden: ['b', 'x', 'b'], bg }))).toEqual({
      ...DEFAULT,
      hidden: ['b'],
      bg: { a: 'dusk', c: '#14302a' },
    });
  });

  it('is removed when every change has been undone by hand', () => {
    const storage = createMemoryStorage();
    const changed = setBlockBackground(toggleBlockHidden(DEFAULT, 'b'), 'a', 'sky');
    saveHomeLayout(storage, changed, SCHEME);
    expect(loadHomeLayout(storage, SCHEME)).toEqual(changed);
    saveHomeLayout(storage, setBlockBackground(toggleBlockHidden(changed, 'b'), 'a', undefined), SCHEME);
    expect(storage.getItem('layout')).toBeNull();
  });
});

// The columns are the block, the direction, the blocks to pass over, the fixed ones and the
// resulting order. In the seventh row a, d, e become d, a, e around the fixed b and c: dbcae.
it.each([
  ['a', 1, '', '', 'bacde'],
  ['a', 1, 'bc', '', 'bcdae'],
  ['e', -1, 'd', '', 'abecd'],
  ['c', 1, 'de', '', 'abdce'],
  ['a', -1, '', '', 'abcde'],
  ['x', 1, '', '', 'abcde'],
  ['a', 1, '', 'bc', 'dbcae'],
  ['d', 1, '', 'e', 'abcde'],
] as const)('moving %s by %i over "%s" with "%s" fixed gives %s', (id, direction, passOver, fixed, order) => {
  expect(moveLayoutBlock(DEFAULT, id, direction, new Set(passOver), new Set(fixed)).order.join('')).toBe(order);
});

it('puts dark text on the light swatches only', () => {
  expect(BLOCK_BACKGROUND_SWATCHES.filter(isLightBackground).join(' ')).toBe(
    '#ffffff #f3efe6 #e8f0fb #fde8ef sand sky lavender peach mint rose candy',
  );
});
