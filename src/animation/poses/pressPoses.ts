/*
 * Builds free-weight and Smith pressing poses, along with flyes, a pullover and a skull crusher,
 * from a phase and body dimensions. Phase 0 is the extended end and phase 1 the lowered one. Most
 * poses take a bench, seat or standing trunk, interpolate a bar or hand position between two ends,
 * and spread the hands from it. Several variants start from another pose's result and override its
 * hands, elbows or gear, so a change to the flat, incline or dumbbell shoulder press also reaches
 * its variants.
 */
import { ANKLE_HEIGHT, armLength, type Dimensions } from '@/animation/figure/dimensions';
import { cosDeg, sinDeg, supine, tiltedUp } from '@/animation/figure/directions';
import { barbell, bench, dumbbell, dumbbells, post, slab } from '@/animation/figure/gear';
import type { PoseGenerator } from '@/animation/figure/poseSpec';
import { around, mirrored, onBothSides } from '@/animation/figure/sides';
import { solveSkeleton } from '@/animation/figure/skeleton';
import {
  AXIS_X,
  AXIS_Z,
  add,
  along,
  atX,
  eased,
  lerp,
  lerp3,
  normalize,
  ORIGIN,
  remainingReach,
  shift,
  smoothStep,
  vec3,
  yz,
} from '@/animation/figure/vectors';
import { holdingBar } from '@/animation/rigs/holds';
import { leaning } from '@/animation/rigs/keyframes';
import { ARM_REACH, backPadLine, backrest, rackFrame, seat, seatedFeet } from '@/animation/rigs/machineParts';
import {
  chestPoint,
  FLAT_BENCH,
  flared,
  kneesUp,
  onFlatBench,
  standing,
  trunk,
  uprightTrunk,
} from '@/animation/rigs/stances';

const HEAD_ON_BENCH = yz(0, -1);

export const benchPressPose: PoseGenerator = (phase, body) => {
  const { arched, chest } = archedOnBench(phase, body);
  // Both ends are offsets from the arched chest: locked out 3 short of arm length at phase 0, and
  // 3 clear of the chest front at phase 1, where the bar has also drifted from 2 to 8 in z.
  const bar = add(chest, lerp3(yz(armLength(body) - 3, 2), yz(body.chestF + 3, 8), phase));
  return { ...arched, hand: around(bar, body.sw + 13), gear: [FLAT_BENCH, barbell(bar)] };
};

export const closeGripBenchPose: PoseGenerator = (phase, body) => {
  const press = benchPressPose(phase, body);
  // Setting x to 0 on one hand recovers the bar's centre, which allows a new spread. The hands end
  // up 15 further in on each side while the barbell from the base press stays where it is.
  return { ...press, hand: around(atX(press.hand.R, 0), body.sw - 2), elbowPole: mirrored(0.25, -0.6, 0.7) };
};

export const smithBenchPressPose: PoseGenerator = (phase, body) => {
  const press = benchPressPose(phase, body);
  // The skeleton is solved from the free-bar press first, because the rail needs the actual chest
  // and shoulder positions. Its hands are then replaced: z stays at the bottom position's value
  // and only y is interpolated, which keeps the bar on a vertical line.
  const { chest, shoulderR } = solveSkeleton(press, body);
  const bottom = shift(chest, 0, body.chestF + 3, 8);
  const bar = yz(lerp(shoulderR.y + remainingReach(ARM_REACH, bottom.z - shoulderR.z, 13), bottom.y, phase), bottom.z);
  return { ...press, hand: around(bar, body.sw + 13), gear: [FLAT_BENCH, ...rackFrame(bar.z, 190), barbell(bar)] };
};

function archedOnBench(load: number, body: Dimensions) {
  const { lying } = onFlatBench(body);
  // The two directions make the arch: the lower trunk climbs 18 degrees towards the chest, and the
  // upper trunk has a negative y, so it slopes back down to the bench. The head gets its own level
  // direction, or it would follow that slope.
  const [up, upperUp] = [supine(18), yz(-0.82 * sinDeg(18), -cosDeg(18))];
  return {
    arched: { ...lying, up, upperUp, headUp: HEAD_ON_BENCH, load, elbowPole: mirrored(1, -0.6, 0.35) },
    chest: chestPoint(lying.pelvis, up, upperUp, body),
  };
}

export const dbBenchPressPose: PoseGenerator = (phase, body) => {
  const { lying, top, shoulders } = onFlatBench(body);
  const y = lerp(shoulders.y + ARM_REACH - 1, top.y + body.chestF - 2, phase);
  return {
    ...lying,
    headUp: HEAD_ON_BENCH,
    load: phase,
    hand: mirrored(body.sw + lerp(4, 16, phase), y, shoulders.z + lerp(4, 12, phase)),
    elbowPole: mirrored(1, -0.5, 0.35),
    gear: [FLAT_BENCH, dumbbells(normalize(vec3(1, 0, 0.9)))],
  };
};

export const inclineBenchPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, fwd, top, shoulders } = trunk(yz(59, 0), supine(38), body);
  const bar = lerp3(shift(shoulders, 0, armLength(body) - 4, 0), along(top, up, -7, fwd, body.chestF + 3), phase);
  const [padLow, padHigh] = backPadLine(pelvis, up, 46, 82);
  // The strut starts 62% of the way up the back pad, slightly under it, and drops straight to the
  // floor at the same z.
  const strut = shift(lerp3(padLow, padHigh, 0.62), 0, -6, -3);
  return {
    pelvis,
    up,
    load: phase,
    ...kneesUp(body.stance + 8, 58, 0.3),
    hand: around(bar, body.sw + 12),
    elbowPole: flared(along(ORIGIN, fwd, -0.6, up, -0.9), 0.5),
    gear: [bench(14, 46, padLow.z, 26), slab(padLow, padHigh, 7, 14), slab(strut, yz(0, strut.z), 5, 4), barbell(bar)],
  };
};

export const inclineDbPressPose: PoseGenerator = (phase, body) => {
  const press = inclineBenchPose(phase, body);
  // The hands keep the barbell path; only the gear is swapped, with the filter removing the bar by
  // its type.
  return { ...press, gear: [...press.gear.filter(({ type }) => type !== 'barbell'), dumbbells(AXIS_X)] };
};

export const dumbbellFlyPose: PoseGenerator = (phase, body) => {
  const { lying, shoulders } = onFlatBench(body);
  // The hands travel on a circle of radius 60.5 about the shoulders, so the elbow bend stays the
  // same throughout. At 10 degrees they are about 60 up and 11 out, at 84 degrees about 6 up and
  // 60 out.
  const angle = lerp(10, 84, phase);
  return {
    ...lying,
    load: phase,
    hand: around(shoulders, body.sw + sinDeg(angle) * 60.5, cosDeg(angle) * 60.5, 3),
    elbowPole: mirrored(0.6, -0.6, 0.3),
    gear: [FLAT_BENCH, dumbbells(AXIS_Z)],
  };
};

export const dbPulloverPose: PoseGenerator = (phase, body) => {
  const { lying, shoulders } = onFlatBench(body);
  const arms = tiltedUp(-lerp(8, 100, phase));
  return {
    ...lying,
    load: phase,
    hand: around(along(shoulders, arms, 59), 5),
    elbowPole: mirrored(1, 0, 0),
    gear: [FLAT_BENCH, dumbbell(along(shoulders, arms, 62), arms)],
  };
};

export const skullCrusherPose: PoseGenerator = (phase, body) => {
  const { lying, shoulders } = onFlatBench(body);
  // The upper arm holds at 14 degrees while only the forearm turns. At phase 0 both share one
  // direction and the arm is straight; at phase 1 the forearm is at 104, a right angle at the
  // elbow.
  const bar = along(shoulders, tiltedUp(-14), body.uarm, tiltedUp(-lerp(14, 104, phase)), body.farm);
  return {
    ...lying,
    headUp: HEAD_ON_BENCH,
    load: phase,
    hand: around(bar, body.sw - 5),
    elbowPole: mirrored(0.1, 1, 0.6),
    gear: [FLAT_BENCH, barbell(bar, 13)],
  };
};

/** Phase 1 is the bar at the shoulders; trunk and head lean back to let it pass. */
export const ohpPose: PoseGenerator = (phase, body) => {
  const lean = -7 * smoothStep(0, 0.5, phase);
  // Lockout is measured on the unleaned trunk, so the top of the bar path does not shift as the
  // lean grows. The bar's z stays at 4, and the body moves out of its way instead.
  const lockoutY = uprightTrunk(body).shoulders.y + armLength(body) - 3;
  const bar = yz(lerp(lockoutY, uprightTrunk(body, lean).shoulders.y + 7, phase), 4);
  return {
    ...standing(body, lean),
    headUp: tiltedUp(lean - 10 * smoothStep(0.25, 0.7, phase)),
    load: phase,
    ...holdingBar(bar, body.sw + 8, mirrored(0.1, -1, 0.5)),
  };
};

export const seatedBarbellPressPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, shoulders } = trunk(yz(56, -6), tiltedUp(-4), body);
  const bar = add(shoulders, lerp3(yz(ARM_REACH - 2, 3), yz(7, 11), phase));
  const uprights = onBothSides((side) => [post(vec3(side * 46, shoulders.y + 10, pelvis.z - 12))]);
  return {
    pelvis,
    up,
    load: phase,
    ...seatedFeet(pelvis, body, 40),
    hand: around(bar, body.sw + 8),
    elbowPole: mirrored(0.1, -1, 0.5),
    gear: [seat(pelvis, 44), backrest(pelvis, up, 44, 70), ...uprights, barbell(bar)],
  };
};

const PRESS_SEAT = bench(16, 44, -22, 14);

/**
 * The square root sends the hands outwards ahead of their descent, which bows the path. At phase
 * 0.25 they have covered half of the 19 sideways but only a quarter of the drop, so y is still
 * about 159.6. Heights and seat are fixed numbers, not scaled to the body.
 */
export const dbShoulderPressPose: PoseGenerator = (phase, body) => ({
  ...leaning(52, -6),
  load: phase,
  ankle: mirrored(body.stance + 4, ANKLE_HEIGHT, 38),
  kneePole: mirrored(0.2, 1, 0.4),
  hand: mirrored(body.sw + 9 + 19 * Math.sqrt(phase), lerp(168, 134.5, phase), 2),
  elbowPole: mirrored(1, -1, 0.1),
  gear: [PRESS_SEAT, dumbbells(AXIS_X)],
});

export const arnoldPressPose: PoseGenerator = (phase, body) => {
  // The start equals the dumbbell press at phase 0, whose seated body is reused below. Hand
  // positions follow the eased phase and the elbow poles the raw one, while the dumbbells flip to
  // neutral in a single step just past 0.5.
  const { x, y, z } = lerp3(vec3(body.sw + 9, 168, 2), vec3(body.sw - 5, 126, 16), eased(phase));
  return {
    ...dbShoulderPressPose(0, body),
    load: phase,
    hand: mirrored(x, y, z),
    elbowPole: mirrored(lerp(1, 0.15, phase), -1, lerp(0.1, 1.2, phase)),
    gear: [PRESS_SEAT, dumbbells(phase > 0.5 ? 'neutral' : AXIS_X)],
  };
};
