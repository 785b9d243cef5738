/*
 * Checks the rules for choosing notes, the matching of pictures to steps, the tip's sentence and
 * the tip's place. The rules run on a small table made up here, while the checks for each role run
 * on the real notes and pictures, so an edit to those data alone can fail them.
 */
import { existsSync } from 'node:fs';
import { describe, expect, test } from 'vitest';
import { reelFrames, reelKey, WHATS_NEW_SHOTS } from './reel/reelFrames';
import { placeTip } from './tour/tipPlacement';
import { tourTipText } from './tour/tourSteps';
import type { WhatsNewItem, WhatsNewTable } from './whatsNewItem';
import { WHATS_NEW_NOTES } from './whatsNewNotes';
import { filterReachableNotes, whatsNewHistory, whatsNewToShow } from './whatsNewRules';

const note = { icon: 'zap', title: 'Заметка', text: 'текст' } as const;
/**
 * The keys are out of order, and 11.9 stands beside 11.10, which a comparison as text would put
 * the wrong way round. For a client 14.0 is empty and drops out at once; 15 drops out only when
 * 'friends' is out of reach, and 11.9 then keeps one note of two.
 */
const TABLE: WhatsNewTable = {
  '10.5': { client: [note] },
  '11.9': { client: [note, { ...note, go: 'friends' }] },
  '15': { client: [{ ...note, go: 'friends' }] },
  '11.10': { client: [note] },
  '14.0': { coach: [note], client: [] },
};

test('the history compares versions as numbers, and leaves out what is empty or out of reach', () => {
  const history = whatsNewHistory('client', TABLE);
  expect(history.map(({ version }) => version)).toEqual(['15', '11.10', '11.9', '10.5']);
  expect(filterReachableNotes(history, (go) => go !== 'friends')).toEqual(
    ['11.10', '11.9', '10.5'].map((version) => ({ version, items: [note] })),
  );
});

// The last two rows give null for different reasons: 14.0 has an empty list for the client, and
// 14.2 is not in the table at all.
test.each([
  [null, '14.0', 'coach', [note]],
  ['10.5', '14.0', 'coach', [note]],
  ['14.0', '14.0', 'coach', null],
  [null, '14.0', 'client', null],
  [null, '14.2', 'coach', null],
] as const)('having seen %s, on %s a %s is shown %j', (seen, running, role, shown) => {
  expect(whatsNewToShow(seen, running, role, TABLE)).toEqual(shown);
});

describe.each(['coach', 'client'] as const)('the notes of a %s', (role) => {
  const history = whatsNewHistory(role, WHATS_NEW_NOTES);

  test('exist, because the chip is always drawn; each is of one kind, under a title of its own', () => {
    expect(history).not.toEqual([]);
    for (const { items } of history) {
      // The title is part of `reelKey`, so two notes of one version and role with the same title
      // would share their pictures.
      expect(new Set(items.map(({ title }) => title)).size).toBe(items.length);
      // Collects the notes that break the rule, so that a failure prints them. With `go` a note
      // may not have `how`, nor `show` and `spot` together; without `go` it may have neither
      // `show` nor `spot`.
      expect(items.filter(({ go, show, spot, how }) => (go ? how || (show && spot) : show || spot))).toEqual([]);
    }
  });

  test('have a picture for every step (npm run shots)', () => {
    const lacking = history.flatMap(({ version, items }) =>
      items.filter((item) => {
        const frames = reelFrames(item, WHATS_NEW_SHOTS[reelKey(version, role, item.title)]);
        // When `reelFrames` gives null, the optional call gives undefined, and the note counts as
        // lacking. A note without `show` passes. The path is relative to the directory in which
        // the tests run.
        return item.show && !frames?.every(({ src }) => existsSync(`public${src}`));
      }),
    );
    expect(lacking).toEqual([]);
  });
});

const SHOWN: WhatsNewItem = {
  ...note,
  show: [
    { tap: 'a', say: 'раз' },
    { look: 'b', say: 'два' },
  ],
};

test('pictures that were taken of other steps make no reel', () => {
  const shot = { src: '/a.jpg', box: { x: 0, y: 0, w: 1, h: 1 } };
  expect(reelFrames(SHOWN, [shot])).toBeNull();
  expect(reelFrames(SHOWN, [shot, shot])?.map(({ tap }) => tap)).toEqual([true, false]);
});

test.each<[WhatsNewItem, number, string]>([
  [note, -1, 'текст'],
  [{ ...SHOWN, where: 'где' }, -1, 'где'],
  [SHOWN, 1, 'два'],
  [{ ...note, spot: ['a', 'b'], hint: 'вот' }, 0, 'Нажмите на подсвеченное — новое на следующем экране.'],
  [{ ...note, spot: ['a', 'b'], hint: 'вот' }, 1, 'вот'],
  [{ ...note, spot: ['a'] }, 0, 'текст'],
])('the sentence of the tip, case %#', (item, step, sentence) => {
  expect(tourTipText(item, step)).toBe(sentence);
});

// In a view 390 wide the tip is 390 - 32 = 358 wide and its left edge is 16. In the first row the
// hole's centre is 130, so the arrow is at 130 - 16 - 9 = 105. In the second it would be at 5 and
// is held at 24. In the third the top of 916 is pulled back to 844 - 180 - 16 = 648.
test.each([
  ['below a control at the top', { top: 100, left: 100, height: 50 }, 390, { below: true, top: 166, arrow: 105 }],
  ['above one at the bottom', { top: 700, left: 0, height: 50 }, 390, { below: false, top: 504, arrow: 24 }],
  ['on the screen, by one taller than it', { top: -50, left: 0, height: 950 }, 390, { below: true, top: 648 }],
  ['by the control on a wide screen', { top: 100, left: 900, height: 50 }, 1280, { left: 690, arrow: 231 }],
])('the tip stands %s', (_, hole, width, place) => {
  expect(placeTip({ ...hole, width: 60 }, 180, { width, height: 844 })).toMatchObject(place);
});
