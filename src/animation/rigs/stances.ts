import {
  ANKLE_HEIGHT,
  BODY_DIMENSIONS,
  type Dimensions,
  FLOOR_GAP,
  LOWER_TRUNK,
  legLength,
  PALM_HEIGHT,
  SOLE_HEIGHT,
  standingPelvisHeight,
  UPPER_TRUNK,
} from '@/animation/figure/dimensions';
import { forwardOf, tiltedUp } from '@/animation/figure/directions';
import { bench } from '@/animation/figure/gear';
import { around, mirrored } from '@/animation/figure/sides';
import { along, direction, lerp, normalize, type Vec3, vec3, yz } from '@/animation/figure/vectors';

/** A straight trunk with the points that bars, hands and pads are placed from. */
export function trunk(pelvis: Vec3, towards: Vec3, body: Dimensions) {
  const up = normalize(towards);
  return {
    pelvis,
    up,
    fwd: forwardOf(up),
    top: along(pelvis, up, body.torso),
    shoulders: shoulderPoint(pelvis, up, body),
  };
}

export type Trunk = ReturnType<typeof trunk>;

/** The same for a body that hangs from, or is held up by, its arms. */
export function trunkBelow(top: Vec3, up: Vec3, body: Dimensions): Trunk {
  return trunk(along(top, up, -body.torso), up, body);
}

export function uprightTrunk(body: Dimensions, lean = 0): Trunk {
  return trunk(yz(standingPelvisHeight(body), 0), tiltedUp(lean), body);
}

/** Midway between the shoulders. */
export function shoulderPoint(pelvis: Vec3, up: Vec3, body: Dimensions = BODY_DIMENSIONS): Vec3 {
  return along(pelvis, normalize(up), body.torso - 2);
}

/** The top of a trunk that bends at the waist. */
export function chestPoint(pelvis: Vec3, up: Vec3, upperUp: Vec3, body: Dimensions): Vec3 {
  return along(pelvis, normalize(up), LOWER_TRUNK * body.torso, normalize(upperUp), UPPER_TRUNK * body.torso);
}

/** Both feet flat on the floor, the knees forward and so far out. */
export function planted(halfWidth: number, z: number, kneesOut = 0) {
  return { ankle: mirrored(halfWidth, ANKLE_HEIGHT, z), kneePole: mirrored(kneesOut, 0, 1) };
}

/** Both feet flat on the floor in front of someone who sits or lies. */
export function kneesUp(halfWidth: number, z: number, kneesOut = 0.2) {
  return { ankle: mirrored(halfWidth, ANKLE_HEIGHT, z), kneePole: mirrored(kneesOut, 1, 0.3) };
}

/** Both feet flat on something `rise` high. */
export function feetAt(halfWidth: number, z: number, rise = 0) {
  return { ankle: mirrored(halfWidth, rise + ANKLE_HEIGHT, z), toe: mirrored(halfWidth, rise + SOLE_HEIGHT, z + 18) };
}

export function standing(body: Dimensions, lean = 0) {
  const { pelvis, up } = uprightTrunk(body, lean);
  return { pelvis, up, ...planted(body.stance, 0) };
}

/** From an ankle at depth `z`: the shin leans forward by one angle, the thigh back by the other. */
export function legChain(z: number, shinAngle: number, thighAngle: number, body: Dimensions = BODY_DIMENSIONS) {
  const knee = along(yz(ANKLE_HEIGHT, z), tiltedUp(shinAngle), body.shin);
  return { knee, pelvis: along(knee, tiltedUp(-thighAngle), body.thigh) };
}

export const kneelingHeight = (body: Dimensions): number => FLOOR_GAP + body.rKnee;
export const lyingShinHeight = (body: Dimensions): number => FLOOR_GAP + body.rShin;

/** Hands that hang from the shoulders, as with dumbbells. */
export const hangingHands = (shoulders: Vec3, body: Dimensions) => around(shoulders, body.sw + 3, -59, 2);

export function armsCrossed(chest: Vec3, up: Vec3, body: Dimensions) {
  return { hand: around(along(chest, forwardOf(up), body.chestF + 3, up, -5), -8), elbowPole: mirrored(1, 0, 0) };
}

/** Elbows that point along `pole` and so far out. */
export const flared = (pole: Vec3, out: number) => around(pole, out);

export const FLAT_BENCH = bench(14, 42, -82, 26);

export function onFlatBench(body: Dimensions) {
  const { pelvis, up, top, shoulders } = trunk(yz(55, 18), yz(0.03, -1), body);
  return { lying: { pelvis, up, ...kneesUp(body.stance + 8, 60, 0.3) }, top, shoulders };
}

/** A straight body from the feet towards a point of height `y` over the hands. */
export function plankLine(y: number, body: Dimensions = BODY_DIMENSIONS) {
  const feet = yz(11, -100);
  const up = direction(feet, yz(y, 40));
  const pelvis = along(feet, up, legLength(body) - 1);
  return { up, pelvis, chest: along(pelvis, up, body.torso) };
}

/** The heights for `plankLine` at the top and at the bottom of a push-up. */
export const PLANK_HIGH = 64;
export const PLANK_LOW = 22;

export function inPlank(y: number, body: Dimensions, feetApart = 8) {
  const { pelvis, up } = plankLine(y, body);
  return {
    pelvis,
    up,
    ankle: mirrored(feetApart, 11, -100),
    toe: mirrored(feetApart, SOLE_HEIGHT, -96),
    kneePole: mirrored(0, -1, 0),
    elbowPole: mirrored(0.7, 0.2, -1),
  };
}

export function forearmsOnFloor(shoulders: Vec3, body: Dimensions) {
  return {
    hand: around(vec3(shoulders.x, 8, shoulders.z + body.farm - 1), body.sw - 7),
    elbowPole: mirrored(0.2, -1, -0.2),
  };
}

/**
 * Who lies on his side is posed standing, with +x for the height over the floor, and the camera rolls the picture.
 * He rests on the right forearm.
 */
export function onRightForearm(shoulders: Vec3, body: Dimensions) {
  return { hand: vec3(PALM_HEIGHT, shoulders.y, body.farm), elbowPole: vec3(-1, 0, -0.2) };
}

/** The effort of a held position grows a little with the phase. */
export const holdLoad = (phase: number, least = 0.5): number => lerp(least, 1, phase);

/** The pole of the right knee where that leg stands in front or alone. */
export const FRONT_KNEE = vec3(-0.1, 0, 1);
