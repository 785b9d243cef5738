/*
 * Places the muscles on a solved skeleton as lens shapes in world space, ready for a painter to
 * project. Each limb and trunk side is built from its joints, with sizes taken as shares of the
 * body's dimensions, and the abdomen is added once with side 0. The result is one flat list, from
 * which painters pick by side, key or host.
 */
import { BODY_DIMENSIONS } from '@/animation/figure/dimensions';
import { SIDE_FACTOR, SIDES, type Side } from '@/animation/figure/sides';
import { limbNormal, type Skeleton, sideJoints } from '@/animation/figure/skeleton';
import { AXIS_X, along, direction, lerp3, normalize, ORIGIN, scale, sub, type Vec3 } from '@/animation/figure/vectors';
import type { MuscleKey } from '@/animation/technique/muscles';

export type Host = 'thigh' | 'shin' | 'uarm' | 'farm' | 'torso';

/** A lens that lies `r` off the axis `a`–`b` on the side `n`, from the share `f0` of that axis to `f1`. */
export interface MuscleBelly {
  readonly key: MuscleKey;
  /** +1 left, -1 right, 0 the abdomen. */
  readonly side: number;
  readonly a: Vec3;
  readonly b: Vec3;
  /**
   * Of unit length, as `belliesOf` normalizes it; callers may pass any direction that is not zero.
   */
  readonly n: Vec3;
  readonly r: number;
  readonly w: number;
  /**
   * May lie outside 0 to 1, which extends the belly beyond the ends of its axis.
   */
  readonly f0: number;
  readonly f1: number;
  /** The part of the body that it is drawn with. */
  readonly host: Host;
}

const { rThigh, rCalf, rArm, rFore, rHip, hipW, waistW, waistF, chestF, backU, torso } = BODY_DIMENSIONS;

/**
 * Side and host are bound first, so that a group of bellies shares them; without shares a belly
 * covers its whole axis.
 */
const belliesOf =
  (side: number, host: Host) =>
  (key: MuscleKey, a: Vec3, b: Vec3, n: Vec3, r: number, w: number, f0 = 0, f1 = 1): MuscleBelly => ({
    key,
    side,
    a,
    b,
    n: normalize(n),
    r,
    w,
    f0,
    f1,
    host,
  });

/** The glute has no belly: it is drawn on the outline of the hip. */
export function muscleBellies(skeleton: Skeleton): MuscleBelly[] {
  const { pelvis, waist, chest, up, fwd, upperUp, upperFwd } = skeleton;
  const abdomen = belliesOf(0, 'torso');
  // The abdomen is split at the waist so that it can bend: the lower half follows the pelvis, the
  // upper half the chest. The shares 1.05 and -0.05 make the two overlap there, which avoids a
  // gap.
  return [
    ...SIDES.flatMap((side) => [...limbBellies(skeleton, side), ...trunkBellies(skeleton, side)]),
    abdomen('abs', along(pelvis, up, 5), waist, fwd, 0.75 * waistF, 0.4 * waistW, 0, 1.05),
    abdomen('abs', waist, along(chest, upperUp, -12), upperFwd, 0.8 * waistF, 0.4 * waistW, -0.05, 1),
  ];
}

function limbBellies(skeleton: Skeleton, side: Side): MuscleBelly[] {
  const { pelvis, up } = skeleton;
  const { hip, knee, ankle, shoulder, elbow, hand } = sideJoints(skeleton, side);
  const factor = SIDE_FACTOR[side];
  // Points away from the midline on both sides, because the factor is +1 on the left and -1 on the
  // right.
  const out = scale(AXIS_X, factor);
  const [thighFront, armFront] = [limbNormal(hip, knee), limbNormal(shoulder, elbow)];
  const [onThigh, onArm] = [belliesOf(factor, 'thigh'), belliesOf(factor, 'uarm')];
  const quad = onThigh('quad', hip, knee, thighFront, 0.55 * rThigh, 0.55 * rThigh, 0.12, 0.9);
  // The normal is taken from the ankle up, against the order used for the thigh, to get the back
  // of the shin; the belly's own axis still runs down from the knee.
  const calf = belliesOf(factor, 'shin')(
    'calf',
    knee,
    ankle,
    limbNormal(ankle, knee),
    0.5 * rCalf,
    0.7 * rCalf,
    0.08,
    0.6,
  );
  // Copies with the same shape under other keys, so that the side view can draw the far leg's
  // muscles apart from the near leg's. Only the left leg gets them, being the far one there.
  const rear: MuscleBelly[] = [
    { ...quad, key: 'quadRear' },
    { ...calf, key: 'calfRear' },
  ];
  // Shares count from the upper joint: on a thigh 40 long, the quad runs from 4.8 to 36. The delt
  // instead has its own axis, which starts 15% of the upper arm before the shoulder, so that it
  // caps the joint.
  return [
    quad,
    calf,
    ...(side === 'L' ? rear : []),
    onThigh('ham', hip, knee, scale(thighFront, -1), 0.55 * rThigh, 0.5 * rThigh, 0.3, 0.88),
    onThigh('add', hip, knee, sub(scale(thighFront, 0.3), out), 0.3 * rThigh, 0.35 * rThigh, 0.08, 0.45),
    onThigh(
      'gmed',
      along(pelvis, up, 11, out, hipW + 3),
      along(hip, out, 0.75 * rThigh, direction(hip, knee), 5),
      along(out, up, 0.3),
      4,
      5,
    ),
    onArm(
      'delt',
      lerp3(shoulder, elbow, -0.15),
      lerp3(shoulder, elbow, 0.4),
      along(out, armFront, 0.5),
      0.3 * rArm,
      0.9 * rArm,
    ),
    onArm('bic', shoulder, elbow, armFront, 0.55 * rArm, 0.55 * rArm, 0.3, 0.92),
    onArm('tri', shoulder, elbow, scale(armFront, -1), 0.55 * rArm, 0.55 * rArm, 0.22, 0.9),
    belliesOf(factor, 'farm')('fore', elbow, hand, limbNormal(elbow, hand), 0.5 * rFore, 0.55 * rFore, 0.05, 0.6),
  ];
}

function trunkBellies(skeleton: Skeleton, side: Side): MuscleBelly[] {
  const { pelvis, waist, chest, neck, up, fwd, upperUp, upperFwd, headUp } = skeleton;
  const shoulder = skeleton[`shoulder${side}`];
  const out = scale(AXIS_X, SIDE_FACTOR[side]);
  const onTrunk = belliesOf(SIDE_FACTOR[side], 'torso');
  // Points near the pelvis use its own axes and those higher up the chest's, so the erector and
  // the oblique stay attached at both ends when the spine bends. The trap's normal starts from the
  // origin because it is a pure direction, up and mostly back.
  return [
    onTrunk('pec', along(chest, upperUp, -14, out, 3), along(shoulder, upperUp, -3), upperFwd, 0.6 * chestF, 6),
    onTrunk(
      'lat',
      along(waist, upperUp, 2, out, waistW - 2),
      along(shoulder, upperUp, -7, out, -4),
      sub(out, upperFwd),
      0.55 * backU,
      6.5,
    ),
    onTrunk(
      'trap',
      along(neck, headUp, -6, out, 2),
      along(shoulder, upperUp, 2),
      along(ORIGIN, upperUp, 0.3, upperFwd, -0.7),
      0.5 * backU,
      4.5,
    ),
    onTrunk(
      'erector',
      along(pelvis, up, 3, out, 3),
      along(waist, upperUp, 0.3 * torso, out, 3),
      scale(fwd, -1),
      0.6 * rHip,
      3.8,
    ),
    onTrunk(
      'obl',
      along(pelvis, up, 8, out, waistW - 2),
      along(waist, upperUp, 6, out, waistW - 1),
      along(out, fwd, 0.5),
      0.35 * waistW,
      4,
    ),
  ];
}
