/*
 * Checks the street from its plans to its scene: the drawn SVG, the lines of the card, the reading
 * of the remembered state, and the change, timeline and frames that follow from it. The scene
 * tests go through the real steps in turn, without React or a clock, and ask for the frame at a
 * chosen time.
 */
import { assert, describe, expect, it } from 'vitest';
import { createMemoryStorage } from '@/core/storage/keyValueStorage';
import { STREET_PIECE_COUNT, type StreetState } from '@/model/street/streetState';
import { renderStreet } from './renderStreet';
import { sceneFrame } from './scene/sceneFrame';
import { loadStreetSeenState, type StreetSeenState } from './scene/seenStreet';
import { streetBuildDiff } from './scene/streetChange';
import { streetBuildTimeline } from './scene/streetTimeline';
import { streetCardModel } from './streetCardModel';
import { STREET_PIECES, STREET_PLOTS } from './streetPlots';

/**
 * A calm street with so many pieces; a test names only what differs.
 */
const state = (placed: number, more: Partial<StreetState> = {}): StreetState => ({
  placed,
  cracked: null,
  frozen: false,
  streak: 0,
  week: { held: 0, missed: false },
  events: [],
  ...more,
});
/**
 * The fields of an event that these tests do not look at. A later count overrides this one.
 */
const cause = { sessionId: 'se1', date: '2026-03-02', count: 1 };

it('the five plans keep their lengths and their order: devices remember pieces by index', () => {
  expect(STREET_PLOTS.map(({ plan }) => plan.length)).toEqual([60, 57, 67, 62, 52]);
  expect(STREET_PIECES).toHaveLength(STREET_PIECE_COUNT);
  // A few names from different houses, so that a swap that keeps the lengths has a chance of being
  // noticed.
  expect([15, 24, 72, 128, 216, 297].map((index) => STREET_PIECES[index]?.name)).toEqual([
    'Дверная коробка',
    'Секция кладки',
    'Стекло фасада',
    'Каменный портал',
    'Решётчатое окно',
    'Подсветка бассейна',
  ]);
});

it('the street shows signs on empty plots and cracks only on standing pieces', () => {
  // Splitting gives one part more than there are matches.
  const count = (svg: string, what: string) => svg.split(what).length - 1;
  expect([0, 60, 61].map((placed) => count(renderStreet(placed), 'УЧАСТОК'))).toEqual([5, 4, 3]);
  // With 62 pieces placed, 61 is the index of the last one standing and 62 is still to come.
  expect([61, 62].map((piece) => count(renderStreet(62, { cracked: [piece] }), 'data-crack'))).toEqual([1, 0]);
  // The drawing is text built from numbers, where a bad sum or a missing value would show up as
  // one of these words.
  for (const frozen of [false, true]) expect(renderStreet(STREET_PIECE_COUNT, { frozen })).not.toMatch(/NaN|undefined/);
});

it.each([
  [0, 'Первая тренировка заложит фундамент дома №1'],
  [60, 'Дом №1 построен · дальше участок №2'],
  [61, 'Дом №2 · деталь 1 из 57'],
  [298, 'Вся улица построена'],
])('with %d pieces the card says «%s»', (placed, line) => expect(streetCardModel(state(placed)).line).toBe(line));

it('only an unfinished street promises a reward for the week', () => {
  expect([297, 298].map((placed) => streetCardModel(state(placed)).weekHint)).toEqual([
    'ещё 3 без пропусков — награда ×3',
    null,
  ]);
});

// 298 is one past the last index, so the crack is dropped, and a frost must be exactly true. Bad
// JSON counts as a first visit.
it.each([
  ['{"placed":3,"cracked":298,"frozen":1}', { placed: 3, cracked: null, frozen: false }],
  ['{"placed":-1}', null],
  ['{', null],
])('the stored %s is read as %j', (text, seen) => {
  const storage = createMemoryStorage({ 'kestrova:client-seen-street:v1::v2::c1': text });
  expect(loadStreetSeenState('c1', storage)).toEqual(seen);
});

describe('the scene', () => {
  function play(seen: Partial<StreetSeenState>, now: StreetState) {
    // What the client saw is an empty, unfrozen street unless the test says otherwise.
    const change = streetBuildDiff(now, { ...state(0), ...seen });
    assert(change);
    const timeline = streetBuildTimeline(change);
    return {
      segments: timeline.segs.map(({ kind, t0, t1 }) => `${kind} ${t0}-${t1}`),
      banners: timeline.banners.map(({ at, num, words }) =>
        [at, num, words].filter((part) => part !== undefined).join(' '),
      ),
      at: (elapsed: number) => sceneFrame(change, timeline, now.cracked, elapsed),
    };
  }

  it('is left out on a first visit, after a mere frost, and when pieces were taken away', () => {
    // Seen 7 and now 5 gives a start held down to 5, equal to the end, so nothing falls.
    expect([null, state(5, { frozen: true }), state(7)].map((seen) => streetBuildDiff(state(5), seen))).toEqual([
      null,
      null,
      null,
    ]);
  });

  it('drops only the three newest pieces, and still tells of a streak among the older ones', () => {
    // The fall starts at max(2, 12 − 3) = 9. Piece 4 is older than that but newer than the last
    // visit, so its streak of 5 still counts.
    const { segments, banners, at } = play(
      { placed: 2 },
      state(12, { streak: 6, events: [{ kind: 'piece', piece: 4, streak: 5, ...cause }] }),
    );
    expect(segments).toEqual(['pieces 0-3000', 'pull 3000-4400']);
    expect(banners).toEqual(['4400 5 тренировок подряд']);
    // At 850 ms the first piece has settled and the second starts only at 900. By 9000 the scene
    // is long over and all twelve stand.
    expect([0, 850, 1000, 9000].map((time) => [at(time).standing, at(time).falling?.piece])).toEqual([
      [9, 9],
      [10, undefined],
      [10, 10],
      [12, undefined],
    ]);
  });

  // A streak of 5 is more than the present 1, so a miss came in between. A bonus event repeats a
  // streak and never announces one.
  it.each<[string, Partial<StreetState>, string[]]>([
    ['a miss has ended', { streak: 1, events: [{ kind: 'piece', piece: 6, streak: 5, ...cause }] }, []],
    [
      'was told before its reward came',
      { streak: 3, events: [{ kind: 'bonus', piece: 7, streak: 3, ...cause }] },
      ['0 ×3 неделя без пропусков'],
    ],
  ])('tells of no streak that %s', (_, now, banners) => {
    expect(play({ placed: 6 }, state(8, now)).banners).toEqual(banners);
  });

  it('repairs, rewards, cracks, finishes a house and begins the next, in this order', () => {
    // The reward covers pieces 59 and 60: the last of the first house and the first of the second.
    const events = [{ kind: 'bonus', piece: 59, streak: 2, ...cause, count: 2 }] as const;
    const { segments, banners, at } = play({ placed: 58, cracked: 57 }, state(61, { cracked: 60, events }));
    // The gap from 1700 to 3900 is the 2200 ms of the bonus banner; the pull lasts 2400 because a
    // house is finished.
    expect(segments).toEqual(['repair 0-1700', 'pieces 3900-6900', 'crack 6900-8400', 'pull 8400-10800']);
    expect(banners).toEqual([
      '1000 Трещина заделана',
      '1700 ×3 неделя без пропусков',
      '7500 Пропуск — трещина',
      '10800 №1 дом построен!',
      '13800 Дом №2',
    ]);
    // 2000 lies in that gap, before the first fall.
    expect(at(2000).falling).toBeUndefined();
    // The overview takes in two plots of 600 and a margin of 60, so 1260 wide; the height is 1260
    // × 440 / 600 = 924, and the top 452 − 924 = −472.
    expect(at(10800)).toMatchObject({
      standing: 61,
      crack: 60,
      view: [-30, expect.closeTo(-472), 1260, expect.closeTo(924)],
    });
  });
});
