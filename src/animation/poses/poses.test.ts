/*
 * Checks the exercise animations against anatomy, the floor and a few known positions. Every
 * technique is sampled once, at module load, into a flat list of solved moments, and the general
 * rules and the dumbbell check filter that list. The remaining tests call the pose functions
 * directly at chosen phases. A new technique in the table is therefore covered by the general
 * rules without any change here.
 */
import { expect, it } from 'vitest';
import { BODY_DIMENSIONS as body } from '@/animation/figure/dimensions';
import { SIDES } from '@/animation/figure/sides';
import { sideJoints, solveSkeleton } from '@/animation/figure/skeleton';
import { cross, direction, distance, vec3, yz } from '@/animation/figure/vectors';
import { TECHNIQUE_SPECS } from '@/animation/technique/techniqueTable';
import { BUILTIN_EXERCISES } from '@/model/exercises/builtinExercises';
import { isDumbbellExercise } from '@/model/exercises/dumbbellExercises';

const STEPS = 100;

/**
 * Both ends are included, so each exercise yields 101 moments. A pose function that throws fails
 * the whole module before a single test runs.
 */
const MOMENTS = Object.entries(TECHNIQUE_SPECS).flatMap(([id, spec]) =>
  Array.from({ length: STEPS + 1 }, (_, step) => {
    const pose = spec.pose(step / STEPS, body);
    const skeleton = solveSkeleton(pose);
    const limbs = SIDES.map((side) => ({ side, ...sideJoints(skeleton, side) }));
    // Who lies on his side has x for his height.
    const height = spec.camera?.roll ? ('x' as const) : ('y' as const);
    return { id, pose, skeleton, limbs, height };
  }),
);

type Moment = (typeof MOMENTS)[number];

/**
 * Collects numbers at any depth in property order, skipping strings, booleans and null. The cycle
 * test compares two such lists index by index and so relies on that order.
 */
function numbersIn(value: unknown): number[] {
  if (typeof value === 'number') return [value];
  return value && typeof value === 'object' ? Object.values(value).flatMap(numbersIn) : [];
}

/** With one ankle over the other knee, that shin turns about its own thigh. */
const CROSS_LEGGED = ['bi-mfr-glutes', 'bi-mfr-piriformis-ball'];

it.each<[string, (moment: Moment) => boolean]>([
  ['every number is finite', ({ pose, skeleton }) => numbersIn([pose, skeleton]).every(Number.isFinite)],
  ['the effort is between 0 and 1', ({ pose }) => pose.load >= 0 && pose.load <= 1],
  [
    'bones keep their length',
    ({ limbs }) =>
      limbs.every(({ hip, knee, ankle, shoulder, elbow, hand }) =>
        [
          distance(hip, knee) - body.thigh,
          distance(knee, ankle) - body.shin,
          distance(shoulder, elbow) - body.uarm,
          distance(elbow, hand) - body.farm,
        ].every((error) => Math.abs(error) < 1e-6),
      ),
  ],
  [
    'hands and feet reach what they hold and stand on',
    ({ pose, limbs }) =>
      limbs.every(
        ({ side, hand, ankle }) => distance(hand, pose.hand[side]) < 5 && distance(ankle, pose.ankle[side]) < 3,
      ),
  ],
  [
    'no joint is under the floor',
    ({ skeleton, limbs, height }) =>
      [skeleton.head, ...limbs.flatMap(({ knee, heel, toe, elbow, hand }) => [knee, heel, toe, elbow, hand])].every(
        (joint) => joint[height] > 0,
      ),
  ],
  [
    'no knee bends backwards',
    ({ id, limbs }) =>
      CROSS_LEGGED.includes(id) ||
      limbs.every(({ hip, knee, ankle }) => cross(direction(hip, knee), direction(knee, ankle)).x > -0.12),
  ],
])('in every exercise, at every phase, %s', { timeout: 30_000 }, (_, holds) => {
  // Comparing a list of ids with an empty one makes a failure name the exercises at fault, once
  // each, instead of just saying false.
  expect([...new Set(MOMENTS.filter((moment) => !holds(moment)).map(({ id }) => id))]).toEqual([]);
});

it('a weight counts twice where the figure holds two dumbbells', () => {
  // A pair that is marked with `only` is drawn as a single dumbbell and does not count. One moment
  // with both is enough.
  const drawnWithTwo = BUILTIN_EXERCISES.filter(
    ({ id, equipment }) =>
      equipment === 'Гантели' &&
      MOMENTS.some((moment) => moment.id === id && moment.pose.gear.some((it) => it.type === 'dumbbells' && !it.only)),
  );
  // Both lists are filtered from the same array, so they also agree in order. The fixed count must
  // be raised when another exercise with two dumbbells is added.
  expect(BUILTIN_EXERCISES.filter(isDumbbellExercise)).toEqual(drawnWithTwo);
  expect(drawnWithTwo).toHaveLength(14);
});

it('a cycle ends where it began, except the jump that travels', () => {
  // Skeleton and gear are compared at phases 0 and 1. A number missing at the end becomes NaN, for
  // which the comparison is false, so the negated test reports the cycle as open.
  const open = Object.entries(TECHNIQUE_SPECS).filter(([, { cyclic, pose }]) => {
    const numbersAt = (phase: number) => numbersIn([solveSkeleton(pose(phase, body)), pose(phase, body).gear]);
    const end = numbersAt(1);
    return cyclic && numbersAt(0).some((value, index) => !(Math.abs(value - (end[index] ?? Number.NaN)) < 1e-6));
  });
  expect(open.map(([id]) => id)).toEqual(['bi-broad-jump']);
});

// Reference positions for pelvis and bar. The deadlift's bar goes from 103.4 at the lockout to 21
// on the floor.
it.each([
  ['bi-deadlift', 0, yz(104.7, -0.2), yz(103.4, 14)],
  ['bi-deadlift', 1, yz(60.3, -37.8), yz(21, 14)],
  ['bi-power-clean', 0.1, yz(90.8, -30.1), yz(62.3, 14)],
  ['bi-power-clean', 0.32, yz(109, 4), yz(145.6, 12)],
  ['bi-power-clean', 0.45, yz(76, -10), yz(137.3, 14.3)],
  ['bi-power-snatch', 0.45, yz(74, -10), yz(184.9, 2)],
] as const)('%s at %d has its pelvis and bar in place', (id, phase, pelvis, bar) => {
  const pose = TECHNIQUE_SPECS[id].pose(phase, body);
  expect(distance(pose.pelvis, pelvis)).toBeLessThan(0.1);
  // Comparing with a one-element list also requires that the barbell is the only piece of gear.
  expect(pose.gear.map((item) => item.type === 'barbell' && distance(item.c, bar) < 0.1)).toEqual([true]);
});

it.each([
  ['bi-deep-squat-hold', 1, 'flat', 4.2],
  ['bi-plank', 0, 'on its toes', 9.1],
  ['bi-bird-dog', 0, 'with its instep down', 12.6],
] as const)('%s at %d has its foot %s', (id, phase, _, heel) => {
  // With 0 digits toBeCloseTo accepts a difference below 0.5, enough to tell the three foot
  // positions apart.
  expect(solveSkeleton(TECHNIQUE_SPECS[id].pose(phase, body)).heelR.y).toBeCloseTo(heel, 0);
});

it("a machine's handle runs on its lever's arc, and the stack comes down with it", () => {
  // The handle ends at the height it started from and is 1.6 lower halfway, where z is exactly in
  // the middle: an arc, not a straight push.
  const [far, half, near] = [0, 0.5, 1].map((phase) => TECHNIQUE_SPECS['bi-machine-chest-press'].pose(phase, body));
  const closeTo = (y: number, z: number) => vec3(-28, expect.closeTo(y, 1), expect.closeTo(z, 1));
  expect([far?.hand.R, half?.hand.R, near?.hand.R]).toEqual([
    closeTo(102.7, 40.9),
    closeTo(101.1, 23.4),
    closeTo(102.7, 5.9),
  ]);
  expect([far, near].map((pose) => pose?.gear.find((item) => item.type === 'stack')?.lift)).toEqual([18, 0]);
});
