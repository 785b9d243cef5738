/*
 * Builds the figure, the limb targets and the drawn equipment for seated and kneeling gym machines
 * from body dimensions and a phase or an angle. The two row machines share one seat and chest pad,
 * ask the path for the handle ends once the shoulders are known, and hang the levers and frame
 * from the axle that comes back. The arm machines start from the shoulders instead: the pad slope
 * fixes the elbows, the angle fixes the grip, and a lever is laid over the forearms. The hip
 * machine and the kneeling platform place the knees first and derive the ankles, pads and beams
 * from them. No state is kept between calls, so a frame depends on its arguments alone.
 */
import type { Dimensions } from '@/animation/figure/dimensions';
import { cosDeg, raised, sinDeg, tiltedUp } from '@/animation/figure/directions';
import { beam, crossBar, type GearItem, handle, pad, post, rail, slab, stack } from '@/animation/figure/gear';
import type { PoseSpec } from '@/animation/figure/poseSpec';
import {
  around,
  bothSides,
  mirrored,
  ofSide,
  onBothSides,
  SIDES,
  type Sides,
  shiftBoth,
} from '@/animation/figure/sides';
import { along, atX, scale, shift, type Vec3, vec3, yz } from '@/animation/figure/vectors';
import { leaning } from './keyframes';
import {
  backrest,
  chestPad,
  leverBeams,
  leverPair,
  leverPoint,
  platePair,
  SEAT_HEIGHT,
  seat,
  seatedFeet,
  stackAside,
} from './machineParts';
import { trunk } from './stances';

/** Where the left hand's handle is at the two ends of its path, given the shoulders' middle. */
type HandlePath = (shoulders: Vec3) => readonly [far: Vec3, near: Vec3];

/**
 * The common start of both row machines. The trunk does not depend on `phase`, which only becomes
 * the load, so the body sits still through the repetition while the arms move. `shoulders` is
 * returned apart from `seated` because the handle path is measured from it and it is not a part of
 * the pose.
 */
function atChestPad(phase: number, body: Dimensions) {
  const { pelvis, up, top, shoulders } = trunk(yz(57, 0), tiltedUp(6), body);
  return {
    seated: { pelvis, up, load: phase, ...seatedFeet(pelvis, body, 40) },
    shoulders,
    chair: [seat(pelvis, SEAT_HEIGHT), ...chestPad(top, body)],
  };
}

/**
 * What distinguishes one weight stack row from another; the seat, the chest pad and the trunk are
 * the same for all of them.
 */
interface RowOptions {
  /**
   * A function and not two fixed points, because the shoulders depend on the body's dimensions and
   * are known only after the trunk has been placed.
   */
  readonly path: HandlePath;
  /** The axle is above the handles. */
  readonly hang: boolean;
  /**
   * Handed to the pose unchanged, so it has to suit the path: it decides which way the elbows
   * point as the arms bend.
   */
  readonly elbowPole: Sides<Vec3>;
}

/** A seated row on a weight stack. */
export function seatedLeverMachine(phase: number, body: Dimensions, { path, hang, elbowPole }: RowOptions): PoseSpec {
  const { seated, shoulders, chair } = atChestPad(phase, body);
  // The path's pair is spread into the first two arguments, so its order, far before near,
  // matters. The y sign follows `hang`: 1 for an axle over the handles, -1 for one under them.
  const { levers, hand, axle } = leverPair(...path(shoulders), 90, yz(hang ? 1 : -1, 0), phase);
  // As high as the axle but 116 in front of the shoulders, so the beam from here to a hanging axle
  // runs level. Only the hanging frame uses it.
  const upright = yz(axle.y, shoulders.z + 116);
  // A hanging axle has no post of its own under it: the post stands 20 beyond the stack (116
  // against 96) and the beam reaches back over the user. A low axle sits on its own post, so the
  // stack moves out to the side. The rail ends at the post's depth in both cases; move one and the
  // other has to follow.
  const frame = hang
    ? [stack(0, shoulders.z + 96, phase), post(upright), rail(-20, upright.z), beam(upright, axle)]
    : [...stackAside(62, shoulders.z + 34, phase), post(axle), rail(-20, axle.z)];
  return { ...seated, hand, elbowPole, gear: [...chair, ...frame, ...leverBeams(levers)] };
}

/** A seated row loaded with plates. */
export function plateLeverMachine(phase: number, body: Dimensions, path: HandlePath, low: boolean): PoseSpec {
  const { seated, shoulders, chair } = atChestPad(phase, body);
  // `low` changes the third argument and the axle's direction together: down and forward for the
  // low machine, almost straight up for the other. Keep the two choices paired.
  const { levers, hand, axle } = leverPair(...path(shoulders), low ? 64 : 92, low ? yz(-1, 1) : yz(1, 0.1), phase);
  // Computed from the axle and the current hand, so it turns with the lever as the phase moves the
  // hand. The side view comes from the right hand for both sides, and `x` alone places the result
  // across the machine; this relies on the hands being mirror images.
  const horn = (x: number) => leverPoint(axle, hand.R, low ? -3 : 0, -30, x);
  // The low axle is carried by a cross bar and a post 4 in front of it. The high one is reached
  // from a post 30 in front, by a level beam that ends 6 above the axle. The rail's end repeats
  // the post's offset, 4 or 30, so change them together.
  const frame = low
    ? [post(shift(axle, 0, 0, 4)), crossBar(axle, body.sw + 10), rail(-20, axle.z + 4)]
    : [post(shift(axle, 0, 6, 30)), beam(shift(axle, 0, 6, 30), shift(axle, 0, 6, 0)), rail(-20, axle.z + 30)];
  // The elbows point back, a little down and out. The extra beams run from the axle to the horn at
  // each hand's x, which keeps them in the plane of their own lever, while the plates are placed
  // from a horn further out, at the shoulder half-width plus 24.
  return {
    ...seated,
    hand,
    elbowPole: mirrored(0.3, -0.3, -1),
    gear: [
      ...chair,
      ...frame,
      ...leverBeams(levers),
      ...[hand.L.x, hand.R.x].map((x) => beam(atX(axle, x), horn(x))),
      ...platePair(horn(body.sw + 24), body.sw + (low ? 9 : 6)),
    ],
  };
}

/** Hands on level arcs about the shoulders: at 0° straight ahead, at 90° out to the sides. */
export function armArcs(angle: number, shoulders: Vec3, body: Dimensions, radius: number, drop: number) {
  // `drop` is the height relative to the shoulders, so a negative value puts the hands below them;
  // it does not depend on the angle, which keeps the arc level. With a radius of 60, an angle of
  // 30 gives 30 outward from the shoulder and about 52 forward.
  const hand = around(shoulders, body.sw + sinDeg(angle) * radius, drop, cosDeg(angle) * radius);
  // The pivots stand 4 behind the centre of the arc, so the drawn beam changes length slightly:
  // with a radius of 60 it is 64 at 0° and about 60.1 at 90°.
  const pivots = around(shoulders, body.sw, drop, -4);
  return { hand, gear: SIDES.flatMap((side) => [post(pivots[side]), beam(pivots[side], hand[side])]) };
}

/** Seated with the upper arms on a sloping pad and the forearms at `angle` above level. */
export function onArmPad(
  angle: number,
  phase: number,
  body: Dimensions,
  padTilt: number,
): { pose: PoseSpec; elbows: Vec3; grip: Vec3 } {
  const { pelvis, up, shoulders } = trunk(yz(62, -6), tiltedUp(12), body);
  // The slope runs forward and down by `padTilt`, and the normal is a quarter turn above it. With
  // a tilt of 40 they point 40 below level and 50 above it; both must use the same tilt or the pad
  // would not lie parallel to the arm.
  const [slope, padNormal] = [raised(-padTilt), raised(90 - padTilt)];
  // A point `far` down the slope from the shoulders, lowered from the arm's centre line by the
  // arm's radius and 0.5 more, so the arm rests on the pad and does not sink into it.
  const onPad = (far: number) => along(shoulders, slope, far, padNormal, -(body.rArm + 0.5));
  // Independent of `angle`, so the elbows stay put for the whole repetition and can serve as the
  // axis of a lever.
  const elbows = along(shoulders, slope, body.uarm);
  // The angle is measured from level, not from the upper arm: with a tilt of 40 the arm is
  // straight at -40, and a forearm at 90 is vertical.
  const grip = along(elbows, raised(angle), body.farm);
  const padEnd = onPad(body.uarm + 6);
  // The pad runs from 2 behind the shoulders to 16 past the elbows. Its support starts 13 under
  // the pad's surface, near the elbows, and leans 4 forward on its way to the floor.
  const gear = [
    seat(pelvis, 50),
    slab(onPad(-2), onPad(body.uarm + 16), 14, 24),
    beam(along(padEnd, padNormal, -13), yz(0, padEnd.z + 4)),
    rail(pelvis.z - 20, elbows.z + 40),
  ];
  // The elbows point against the pad's normal, that is into the pad, which agrees with the upper
  // arms lying on it.
  const arms = { hand: around(grip, body.sw), elbowPole: around(scale(padNormal, -1), 0) };
  // The elbows and the grip go out beside the pose so that a caller can add a lever without
  // working out the arm again.
  return { pose: { pelvis, up, load: phase, ...seatedFeet(pelvis, body, 40), ...arms, gear }, elbows, grip };
}

/** The same with a lever that turns with the forearms, and whatever loads it. */
export function armMachine(
  angle: number,
  phase: number,
  body: Dimensions,
  padTilt: number,
  frame = stackTower,
): PoseSpec {
  const { pose, elbows, grip } = onArmPad(angle, phase, body, padTilt);
  // The lever starts at the elbows' height and depth and ends at the grip's, so it follows the
  // forearm without an angle of its own. At 12 outside the shoulder half-width it passes beside
  // the arms and not through them.
  const leverArms = [-1, 1].map((side) => beam(atX(elbows, side * (body.sw + 12)), atX(grip, side * (body.sw + 12))));
  // The pad's own gear has to be spread in again, because `gear` replaces the list in `pose`. A
  // custom `frame` receives the elbows as its axle and the phase as its share of the load.
  return { ...pose, gear: [...pose.gear, ...frame(elbows, phase), ...leverArms, handle(grip, body.sw + 10)] };
}

/**
 * The default frame of an arm machine. Everything is placed by the depth of the axle, so the tower
 * keeps its distance when the body or the pad tilt changes: an axle at z 40 gives a stack at 96, a
 * rail from 80 to 116 and a post at 116.
 */
function stackTower(axle: Vec3, share: number): GearItem[] {
  const z = axle.z + 56;
  return [stack(0, z, share), post(yz(164, z + 20)), rail(axle.z + 40, z + 20)];
}

/** Seated with each thigh `angle` off straight ahead; the pads are between the knees for adduction. */
export function hipMachine(angle: number, phase: number, body: Dimensions, adduct: boolean): PoseSpec {
  const { pelvis, up } = leaning(58, -4, -16);
  const [sin, cos] = [sinDeg(angle), cosDeg(angle)];
  // The thigh turns in an almost level plane around the hip. For a thigh of 40 at 30° the knee is
  // 20 further out than the hip, about 34.6 forward and 1.2 down.
  const knees = around(pelvis, body.hipW + sin * body.thigh, -0.03 * body.thigh, cos * body.thigh);
  // The shin hangs nearly straight down and does not swing with the thigh. Taking 3 off its length
  // leaves room for the small shifts outward and forward: a shin of 40 has to span about 37.5, so
  // the ankle stays within reach.
  const ankle = bothSides((side) => shift(ofSide(knees, side), side * 2, -(body.shin - 3), 6));
  const legLever = (side: number) => {
    // The offset is level and at right angles to the thigh, so the pad stays flat against the knee
    // at any angle. At 0° it points straight outward; for adduction the sign turns it inward,
    // between the knees. Its length is the knee's radius plus 5.
    const kneePad = along(ofSide(knees, side), vec3(side * cos, 0, -sin), (adduct ? -1 : 1) * (body.rKnee + 5));
    // Shares x and z with the pad, so the lever runs level at a height of 36 from near the middle
    // of the seat and then goes vertically to the pad.
    const corner = vec3(kneePad.x, 36, kneePad.z);
    return [
      beam(vec3(side * 6, 36, pelvis.z + 8), corner),
      beam(corner, kneePad),
      pad(kneePad, 6.5, 0.5),
      pad(shift(ofSide(ankle, side), 0, -5, 4), 3, 9),
    ];
  };
  // The knee pole turns with the thigh, with 0.4 upward, so the knees keep pointing where the pads
  // are. The hands stay on fixed points beside the seat whatever the angle. Seat and backrest both
  // take the height 46 and have to agree.
  return {
    pelvis,
    up,
    load: phase,
    ankle,
    toe: bothSides((side) => shift(ofSide(ankle, side), side * 3, -2, 17)),
    kneePole: mirrored(sin, 0.4, cos),
    hand: mirrored(body.hipW + 24, 60, pelvis.z - 8),
    elbowPole: mirrored(1, -0.2, -0.4),
    gear: [
      seat(pelvis, 46),
      backrest(pelvis, up, 46, 72),
      ...stackAside(-74, pelvis.z - 30, phase),
      ...onBothSides(legLever),
    ],
  };
}

/** Kneeling on the platform of an assisted pull-up or dip, which hangs on a lever from a post behind. */
export function kneePadRig(pelvis: Vec3, body: Dimensions) {
  // One less than the thigh's length down and 3 forward, which keeps the knee within the thigh's
  // reach: for a thigh of 40 the distance is about 39.1.
  const knees = shift(pelvis, 0, -(body.thigh - 1), 3);
  const ankle = around(knees, body.hipW, 1, -(body.shin - 1));
  // Lowered by the knee's radius, so the knee's surface and not its centre touches the pad. The
  // platform therefore rises and sinks with the pelvis.
  const padTop = knees.y - body.rKnee;
  // The pad ends 7 behind the ankles, which are `shin - 1` behind the knees.
  const padBack = knees.z - body.shin - 6;
  // The depth is fixed and does not follow the pelvis, while the height stays 20 under the pad.
  const leverEnd = yz(padTop - 20, -95);
  // Two parts of a pose and not a whole one: `legs` holds limb targets and `platform` a list of
  // gear, while the pelvis, the trunk and the arms remain the caller's. The beam starts 6 below
  // the pad's top, the same number the slab is given.
  return {
    legs: { ankle, toe: shiftBoth(ankle, -2, -13), kneePole: mirrored(0, -1, 1) },
    platform: [
      slab(yz(padTop, padBack), yz(padTop, knees.z + 8), 6, 20),
      beam(yz(padTop - 6, padBack), leverEnd),
      post(leverEnd),
    ],
  };
}
