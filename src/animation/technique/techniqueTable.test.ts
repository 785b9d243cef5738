/*
 * Checks the merged technique table as a whole, so an entry added to one of the exercise tables is
 * covered without a test of its own. The first test compares entries with each other and with the
 * list of built-in ids; the parameterised one applies one rule per row to every spec. Both reduce
 * their findings to a list that should be empty or equal to another, so a failure prints the
 * offending ids or sentences and not just a false.
 */
import { expect, it } from 'vitest';
import { BODY_DIMENSIONS } from '@/animation/figure/dimensions';
import { BUILTIN_EXERCISE_IDS } from '@/model/exercises/builtinExercises';
import type { TechniqueSpec } from './techniqueSpec';
import { findTechniqueSpec, TECHNIQUE_SPECS } from './techniqueTable';

/**
 * Pairs of id and spec, taken once at load and shared by all the tests, which only read them.
 */
const ENTRIES = Object.entries(TECHNIQUE_SPECS);

/**
 * Per role: the highest base, the lowest gain, the highest gain. The hold H(0.45, 0.35) of
 * 'bi-dead-hang' fits, while the same base on an A would fail, as helpers stop at 0.4.
 */
const RANGES = { P: [0.5, 0.2, 0.9], A: [0.4, 0.2, 0.6], H: [0.5, 0.1, 0.4] } as const;

/**
 * Both ends count as inside, so a label of exactly 13 characters still passes.
 */
const between = (value: number, least: number, most: number) => value >= least && value <= most;

it('every built-in exercise has a pose and words of its own, and no other id has any', () => {
  // Both sides are sorted because the table follows the order of its spreads, not that of the id
  // list. The ids are copied first, since sort works in place and would reorder the shared array.
  expect(ENTRIES.map(([id]) => id).sort()).toEqual([...BUILTIN_EXERCISE_IDS].sort());
  // Poses are compared by function identity: two exercises that share one generator make the set
  // smaller than the table.
  expect(new Set(ENTRIES.map(([, { pose }]) => pose)).size).toBe(ENTRIES.length);
  // Sentences are pooled across exercises, so a cue copied from another exercise counts as a
  // repeat even though labels such as 'Корпус' may recur there.
  const texts = ENTRIES.flatMap(([, { shots }]) => shots.map(({ text }) => text));
  // indexOf finds the first occurrence, so what remains is each later copy, and the failure
  // message shows the repeated sentence itself.
  expect(texts.filter((text, index) => texts.indexOf(text) !== index)).toEqual([]);
  // filter keeps an id only if a spec is found for it. 'constructor' is there because a lookup on
  // a plain object would find the inherited member. filter also passes an index and the array,
  // which findTechniqueSpec ignores.
  expect(['own-1', 'constructor', '', undefined].filter(findTechniqueSpec)).toEqual([]);
});

// Each row is a rule name, which fills the %s of the title, and a predicate that a spec must meet.
// The role rule joins the roles in listed order: 'bi-ohp' gives PAAHHH and passes, whereas PHA, or
// a list without a P, fails. A cue without joints must have an overlay; with joints it needs 2 to
// 7 of them. The bar rule runs the pose at phase 0, so the barbell has to be among the gear from
// the start of the movement.
it.each<[string, (spec: TechniqueSpec) => boolean]>([
  [
    'prime movers first, then helpers, then holders',
    ({ muscles }) =>
      /^P+A*H*$/.test(
        Object.values(muscles)
          .map(([role]) => role)
          .join(''),
      ),
  ],
  [
    'a glow that suits the role',
    ({ muscles }) =>
      Object.values(muscles).every(([role, base, gain]) => {
        const [mostBase, leastGain, mostGain] = RANGES[role];
        // The lowest base, 0.1, is the same for every role. The sum is not limited here: P(0.5,
        // 0.9) would pass, and muscleActivation would hold it at 1 from a load of about 0.56
        // upwards.
        return between(base, 0.1, mostBase) && between(gain, leastGain, mostGain);
      }),
  ],
  [
    'an overview and three or four cues',
    ({ shots: [first, ...cues] }) => first.step === 'Общий план' && between(cues.length, 3, 4),
  ],
  ['distinct labels', ({ shots }) => new Set(shots.map(({ step }) => step)).size === shots.length],
  [
    'words that fit the cue bar',
    ({ shots }) => shots.every(({ step, text }) => between(step.length, 3, 13) && between(text.length, 14, 76)),
  ],
  [
    'something to look at in each cue',
    ({ shots }) => shots.slice(1).every(({ focus, overlay }) => (focus ? between(focus.length, 2, 7) : overlay)),
  ],
  [
    'a bar where its path is marked',
    ({ shots, pose }) =>
      !shots.some(({ overlay }) => overlay?.kind === 'vline' && overlay.at === 'bar') ||
      pose(0, BODY_DIMENSIONS).gear.some(({ type }) => type === 'barbell'),
  ],
])('every entry has %s', (_, holds) => {
  // One test covers the whole table for its rule, and the ids of all entries that break it appear
  // in the failure together.
  expect(ENTRIES.filter(([, spec]) => !holds(spec)).map(([id]) => id)).toEqual([]);
});
