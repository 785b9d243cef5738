/*
 * Computes frames of hip-hinge lifts, rows and hip thrusts from a phase and the body's dimensions.
 * For the standing lifts, leg angles give the pelvis, the trunk leans from there, and the load is
 * hung from the shoulders or laid on the back. The rows keep the trunk still and move the weight,
 * and the hip thrusts swing the trunk about a point on the bench. Shared helpers hold what related
 * lifts have in common, so a change in one of them shows in its whole group.
 */
import { ANKLE_HEIGHT, armLength, type Dimensions, legLength, PALM_HEIGHT } from '@/animation/figure/dimensions';
import { cosDeg, forwardOf, raised, sinDeg, swung, tiltedUp, toDegrees } from '@/animation/figure/directions';
import { barbell, beam, bench, dumbbells, pad, post } from '@/animation/figure/gear';
import type { PoseGenerator, PoseSpec } from '@/animation/figure/poseSpec';
import { around, mirrored } from '@/animation/figure/sides';
import {
  AXIS_X,
  along,
  atX,
  direction,
  distance,
  lerp,
  lerp3,
  ORIGIN,
  remainingReach,
  shift,
  smoothStep,
  type Vec3,
  vec3,
  yz,
} from '@/animation/figure/vectors';
import { backRack, hangingBarPoint, hingeBase, holdingBar } from '@/animation/rigs/holds';
import { keyframes } from '@/animation/rigs/keyframes';
import { leverPoint, platePair } from '@/animation/rigs/machineParts';
import { FRONT_KNEE, flared, kneesUp, legChain, planted, shoulderPoint, trunk } from '@/animation/rigs/stances';

/** On the way up the shins straighten first, then the thighs, the trunk last. */
export const deadliftPose: PoseGenerator = (phase, body) => {
  // Phase 1 is the bar at its lowest and phase 0 is standing, so the timing below is written
  // against the reversed value.
  const rise = 1 - phase;
  const upright = toDegrees(Math.atan2(-2, 93));
  const shinAngle = lerp(11, upright + 4, smoothStep(0, 0.45, rise));
  // The three ranges overlap on purpose. At a rise of 0.45 the shins are done, the thighs are
  // partway and the trunk, held at 68 degrees until 0.35, has just begun to straighten.
  const thighAngle = lerp(84, 4 - upright, smoothStep(0.1, 0.9, rise));
  return barAlongLegs(
    phase,
    body,
    legChain(2, shinAngle, thighAngle, body).pelvis,
    68 * (1 - smoothStep(0.35, 1, rise)),
  );
};

/**
 * The shin angle is constant at 3 degrees; the descent comes from the thighs and the trunk, which
 * reaches 72 degrees.
 */
export const rdlPose: PoseGenerator = (phase, body) =>
  barAlongLegs(phase, body, legChain(2, 3, lerp(5, 38, phase), body).pelvis, 72 * phase);

function barAlongLegs(load: number, body: Dimensions, pelvis: Vec3, lean: number): PoseSpec {
  const { up, shoulders } = trunk(pelvis, tiltedUp(lean), body);
  // The bar keeps z at 14, so it travels straight up and down close to the legs. Its height is
  // whatever the arm has left after covering the shoulders' forward offset, which keeps the arms
  // nearly straight at any lean.
  const bar = yz(shoulders.y - remainingReach(armLength(body) - 1, shoulders.z - 14), 14);
  return {
    pelvis,
    up,
    load,
    ...planted(body.stance - 3, 2, 0.2),
    ...holdingBar(bar, body.stance + 5, mirrored(0.4, 0, -1)),
  };
}

export const sumoDeadliftPose: PoseGenerator = (phase, body) => sumoHold(phase, body, body.sw - 3);

/** Phase 0 is the bar at the chin. */
export const sumoHighPullPose: PoseGenerator = (phase, body) => {
  const grip = body.sw - 6;
  const stood = sumoHold(0, body, grip);
  const chin = shift(shoulderPoint(stood.pelvis, stood.up, body), 0, 2, 13);
  // Time is reversed: phase 1 reads key 0, the low hold, phase 0.4 reads the standing key and
  // phase 0 the chin. The last key copies the standing one, so legs and trunk rest while the arms
  // pull.
  return keyframes(1 - phase, [
    [0, sumoHold(1, body, grip)],
    [0.6, stood],
    [1, { ...stood, load: 0.9, ...holdingBar(chin, grip, mirrored(1, 1, -0.3)) }],
  ]);
};

function sumoHold(phase: number, body: Dimensions, halfGrip: number): PoseSpec {
  const base = hingeBase(phase, body);
  // The same half grip must reach both calls, since the bar's hanging point and the hands on it
  // are worked out from it separately.
  return {
    ...base,
    load: phase,
    ...holdingBar(hangingBarPoint(base.pelvis, base.up, halfGrip, 14, body), halfGrip, mirrored(0.4, 0, -1)),
  };
}

export const goodMorningPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, fwd, top } = trunk(legChain(2, 3, lerp(5, 32, phase), body).pelvis, tiltedUp(75 * phase), body);
  return { pelvis, up, load: phase, ...planted(body.stance, 2, 0.2), ...backRack(along(top, fwd, -6), body.sw + 6) };
};

export const singleLegRdlPose: PoseGenerator = (phase, body) => {
  const lean = 78 * phase;
  const { pelvis, up, shoulders } = trunk(legChain(0, 3, lerp(5, 32, phase), body).pelvis, tiltedUp(lean), body);
  // The free leg swings back 4 degrees more than the trunk leans, ending at 82, almost in line
  // with it. Its toe offset turns with the lean, from pointing ahead to pointing down.
  const freeAnkle = along(atX(pelvis, body.hipW), swung(-(lean + 4)), legLength(body) - 3);
  return {
    pelvis,
    up,
    load: phase,
    ankle: { L: freeAnkle, R: vec3(-body.hipW, ANKLE_HEIGHT, 0) },
    toe: { L: shift(freeAnkle, 0, -5 - 8 * sinDeg(lean), 16 * cosDeg(lean)) },
    kneePole: { L: raised(-lean), R: FRONT_KNEE },
    hand: around(shoulders, body.sw + 2, -59),
    elbowPole: mirrored(0.3, 0, -1),
    gear: [dumbbells(AXIS_X, 'R')],
  };
};

export const bentRowPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, fwd, shoulders } = trunk(legChain(2, 10, 36, body).pelvis, tiltedUp(50), body);
  const belly = along(pelvis, up, 29, fwd, body.waistF + 4);
  // Both ends share the belly's z, so the bar rises vertically: from where a reach of 60 lets it
  // hang up to the belly's height.
  const bar = yz(lerp(shoulders.y - remainingReach(60, shoulders.z - belly.z), belly.y, phase), belly.z);
  return {
    pelvis,
    up,
    load: phase,
    ...planted(body.stance - 1, 2, 0.2),
    ...holdingBar(bar, body.sw + 5, rowingElbows(up, 0.25)),
  };
};

/**
 * Points out of the back and slightly towards the hips, so the elbows travel behind the trunk
 * whatever its lean.
 */
export const rowingElbows = (up: Vec3, out: number) => flared(along(ORIGIN, forwardOf(up), -1, up, -0.4), out);

/** The left knee and hand are on the bench. */
export const dbRowPose: PoseGenerator = (phase, body) => {
  const benchY = 44;
  // The pelvis height adds up the bench, the knee's radius and the thigh, which stands the left
  // thigh almost upright on its knee.
  const { pelvis, up, fwd, top, shoulders } = trunk(yz(benchY + body.rKnee + body.thigh - 1, -14), tiltedUp(82), body);
  const shinEnd = pelvis.z + 2 - body.shin;
  const weight = lerp3(shift(shoulders, 0, 2 - armLength(body), 0), along(pelvis, up, 27, fwd, -2), phase);
  return {
    pelvis,
    up,
    load: phase,
    ankle: {
      L: vec3(body.hipW, benchY + body.rShin, shinEnd + 1),
      R: vec3(-(body.stance + 8), ANKLE_HEIGHT, pelvis.z - 6),
    },
    toe: { L: vec3(body.hipW, benchY + 2, shinEnd - 14) },
    kneePole: { L: yz(-1, 0.3), R: vec3(-0.2, 0, 1) },
    hand: { L: vec3(body.sw - 2, benchY + PALM_HEIGHT, top.z), R: atX(weight, -(body.sw + 3)) },
    elbowPole: { L: vec3(0.2, 0, -1), R: vec3(-0.2, 0.4, -1) },
    gear: [bench(14, benchY, -80, 60), dumbbells('neutral', 'R')],
  };
};

/**
 * Both hip thrusts use it. Its near edge at z -40 and top at 40 lie just under the point (48, -46)
 * that bridging aims the back at.
 */
const THRUST_BENCH = bench(16, 40, -92, -40);

export const hipThrustPose: PoseGenerator = (phase, body) => {
  const { bridge, onHips } = bridging(phase, body, 48, 40);
  const bar = onHips(9);
  return { ...bridge, hand: around(bar, body.sw + 6), gear: [THRUST_BENCH, barbell(bar)] };
};

export const hipThrustMachinePose: PoseGenerator = (phase, body) => {
  const { bridge, onHips } = bridging(phase, body, 54, 48);
  const [hinge, hipPad] = [yz(54, -48), onHips(8)];
  // Drawn from hinge to pad on both sides, outside the hips, so the arms tilt as the pad rises
  // with the pelvis.
  const leverArms = [-1, 1].map((side) =>
    beam(atX(hinge, side * (body.hipW + 24)), atX(hipPad, side * (body.hipW + 24))),
  );
  const plates = platePair(leverPoint(hinge, hipPad, distance(hinge, hipPad) + 6, 6, body.hipW + 32));
  return {
    ...bridge,
    hand: around(hipPad, body.sw + 6, 3, -4),
    gear: [THRUST_BENCH, ...leverArms, post(hinge), pad(hipPad, 7, 24), ...plates],
  };
};

/** The upper back stays on the bench while the pelvis rises to `topY`. */
function bridging(phase: number, body: Dimensions, topY: number, feetZ: number) {
  const pelvis = lerp3(yz(22, -8), yz(topY, 2), phase);
  // The trunk aims at a fixed point, so lifting the pelvis turns it. With topY at 48 both ends are
  // 48 high at phase 1 and the trunk is exactly level.
  const up = direction(pelvis, yz(48, -46));
  return {
    bridge: { pelvis, up, load: phase, ...kneesUp(body.stance - 2, feetZ), elbowPole: mirrored(0.5, -1, -0.2) },
    // The offset is taken along the trunk's own front, so bar or pad stays on the hips while they
    // turn. The gap is added to the waist's depth.
    onHips: (gap: number) => along(pelvis, forwardOf(up), body.waistF + gap, up, 4),
  };
}
