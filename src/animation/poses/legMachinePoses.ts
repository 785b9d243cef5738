/*
 * Draws frames of leg machines together with the person using them. Each pose fixes the joint that
 * the machine holds still, swings or slides the limb by phase, and builds the moving gear from the
 * same points so that pads and levers stay on the body. Helpers shared by similar machines return
 * the pose along with such points as the knee, roller or axle, and the callers add frames, stacks
 * or plates to them. Directions come in perpendicular pairs, one along the limb or track and one
 * across it.
 */
import { ANKLE_HEIGHT, type Dimensions, legLength } from '@/animation/figure/dimensions';
import { cosDeg, forwardOf, raised, sinDeg, supine, swung, tiltedUp } from '@/animation/figure/directions';
import { beam, bench, crossBar, pad, plate, post, rail, slab, stack } from '@/animation/figure/gear';
import type { PoseGenerator, PoseSpec } from '@/animation/figure/poseSpec';
import { around, mirrored, onBothSides } from '@/animation/figure/sides';
import {
  AXIS_Y,
  along,
  atX,
  distance,
  lerp,
  lerp3,
  normalize,
  remainingReach,
  scale,
  shift,
  type Vec3,
  vec3,
  yz,
} from '@/animation/figure/vectors';
import { leaning } from '@/animation/rigs/keyframes';
import { backrest, leverPoint, PLATE_RADIUS, platePair, stackBehind } from '@/animation/rigs/machineParts';
import { hipMachine } from '@/animation/rigs/machines';
import { legChain, trunk } from '@/animation/rigs/stances';

export const legPressPose: PoseGenerator = (phase, body) => {
  const { pose, sled, onTrack, travel } = onLegPress(phase, body, {
    y: 52,
    recline: 40,
    far: 90,
    near: 63,
    back: 66,
    track: 22,
  });
  // Replacing gear would drop the seat and back pad, so pose.gear is spread back into the new
  // list. The second beam ends at travel + 16, sliding between 106 and 79 on a track that runs
  // from 30 to 150.
  return {
    ...pose,
    gear: [
      beam(onTrack(30), onTrack(150)),
      beam(sled(8, 0), onTrack(travel + 16)),
      post(onTrack(30)),
      ...pose.gear,
      slab(sled(6, -24), sled(6, 26), 6, 30),
    ],
  };
};

export const legPress45Pose: PoseGenerator = (phase, body) => {
  const { pose, sled, onTrack, travel } = onLegPress(phase, body, {
    y: 46,
    recline: 34,
    far: 92,
    near: 62,
    back: 72,
    track: 24,
  });
  // The sled's beam ends between 110 and 80 on a track from 26 to 185, so it stays on the rail for
  // the whole movement. Sled, crossbar and plates are placed in the sled's frame and move as one.
  return {
    ...pose,
    gear: [
      beam(onTrack(26), onTrack(185)),
      beam(sled(10, 0), onTrack(travel + 18)),
      post(onTrack(185)),
      post(onTrack(26)),
      ...pose.gear,
      slab(sled(6, -26), sled(6, 28), 6, 30),
      crossBar(sled(10, 0), 34),
      ...onBothSides((side) => [plate(atX(sled(28, -10), side * 34), 20)]),
    ],
  };
};

/**
 * The seat height y and the recline fix the person. The distances far and near from hip to foot
 * apply at phase 0 and 1, back is how far the back pad reaches up the trunk, and track is how far
 * the rail lies below the line of the push.
 */
type LegPress = Record<'y' | 'recline' | 'far' | 'near' | 'back' | 'track', number>;

function onLegPress(phase: number, body: Dimensions, { y, recline, far, near, back, track }: LegPress) {
  const { pelvis, up, fwd } = trunk(yz(y, 0), supine(recline), body);
  // Push goes forward and up at 45 degrees, and across is square to it. The toes are offset along
  // across, which sets the soles flat against the sled.
  const [push, across] = [raised(45), raised(135)];
  // The larger distance comes first: legs extended at phase 0, knees bent at phase 1.
  const travel = lerp(far, near, phase);
  const feet = along(pelvis, push, travel, across, 4);
  const pose: PoseSpec = {
    pelvis,
    up,
    load: phase,
    ankle: around(feet, 16),
    toe: around(along(feet, across, 15, push, 5), 16),
    kneePole: mirrored(0.25, 0.8, -0.2),
    hand: around(pelvis, body.hipW + 16, -2, -8),
    elbowPole: mirrored(0.4, -0.2, -1),
    gear: [
      post(yz(y - 16, 0)),
      slab(yz(y - 13, -18), yz(y - 13, 16), 7, 20),
      slab(along(pelvis, fwd, -14, up, -6), along(pelvis, fwd, -14, up, back), 7, 20),
    ],
  };
  return {
    pose,
    travel,
    // This frame starts at the feet and travels with them, with a fixed 8 between ankle and plate.
    sled: (ahead: number, aside: number) => along(feet, push, 8 + ahead, across, aside),
    // This one starts at the pelvis, which phase does not move, so the rail and its posts stand
    // still.
    onTrack: (ahead: number) => along(pelvis, across, -track, push, ahead),
  };
}

/** A shin that swings about the knee against a roller: in front of it to straighten the leg, behind it to bend it. */
function shinOnRoller(knee: Vec3, angle: number, rollerSide: 'front' | 'back', body: Dimensions, toeDrop = 3) {
  // With the angle at 0 the shin hangs down and its front faces ahead. Both turn by the same angle
  // and stay perpendicular, so toe and roller keep their place on the shin.
  const [shin, front] = [swung(angle), raised(angle)];
  const isInFront = rollerSide === 'front';
  const ankle = along(knee, shin, body.shin - (isInFront ? 0.2 : 0.5));
  // The sign chooses the side of the shin, and the distance of its radius plus 5 keeps the
  // roller's centre outside the leg.
  return {
    ankle,
    toe: along(ankle, front, 14, shin, toeDrop),
    roller: along(knee, shin, body.shin - (isInFront ? 8 : 9), front, (isInFront ? 1 : -1) * (body.rShin + 5)),
  };
}

export const legCurlPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, top } = trunk(yz(74, -8), yz(-0.06, 1), body);
  const knee = along(pelvis, normalize(yz(-4, -48)), body.thigh);
  // The person lies face down, so -90 points the shin straight back. It goes from -98, just above
  // level, to -208, with the heel brought up and over towards the hips.
  const { ankle, toe, roller } = shinOnRoller(knee, -90 - lerp(8, 118, phase), 'back', body, 4);
  return {
    pelvis,
    up,
    load: phase,
    ankle: around(ankle, body.hipW),
    toe: around(toe, body.hipW),
    kneePole: mirrored(0, -1, 0),
    hand: mirrored(body.sw + 4, 67, top.z + 12),
    elbowPole: mirrored(0.6, -0.4, -0.4),
    gear: [bench(16, 62, knee.z + 8, top.z + 22), beam(knee, roller), pad(roller, 5.5, 20)],
  };
};

/** Seated with the thighs level and the hands on the grips beside the seat. */
function onLegSeat(
  load: number,
  body: Dimensions,
  z: number,
  lean: number,
  angle: number,
  rollerSide: 'front' | 'back',
) {
  const { pelvis, up } = leaning(60, z, lean);
  // Nearly level, dropping 1.5 for every 48 ahead. Neither pelvis nor knee depends on the shin's
  // angle, so the knee is a fixed pivot for the lever.
  const knee = along(pelvis, normalize(yz(-1.5, 48)), body.thigh);
  const { ankle, toe, roller } = shinOnRoller(knee, angle, rollerSide, body);
  const legs = { ankle: around(ankle, body.hipW), toe: around(toe, body.hipW), kneePole: mirrored(0, 1, 0.2) };
  const arms = {
    hand: around(pelvis, body.hipW + 16, 2, rollerSide === 'front' ? 4 : 6),
    elbowPole: mirrored(0.4, 0, -1),
  };
  return { seated: { pelvis, up, load, ...legs, ...arms }, knee, roller };
}

function legExtension(phase: number, body: Dimensions) {
  // The shin starts 4 degrees behind vertical and ends 4 degrees short of level.
  const { seated, knee, roller } = onLegSeat(phase, body, -14, -6, lerp(-4, 86, phase), 'front');
  const gear = [
    bench(18, 48, -34, knee.z - 4),
    slab(yz(50, -34), yz(120, -42), 7, 20),
    beam(knee, roller),
    pad(roller, 5.5, 20),
  ];
  return { pose: { ...seated, gear }, knee, roller };
}

export const legExtPose: PoseGenerator = (phase, body) => legExtension(phase, body).pose;

/**
 * Adds plates to the plain machine. They are set from the line between knee and roller, at 0.3 of
 * its length, so they swing with the shin.
 */
export const leverLegExtPose: PoseGenerator = (phase, body) => {
  const { pose, knee, roller } = legExtension(phase, body);
  return {
    ...pose,
    gear: [
      ...pose.gear,
      ...platePair(leverPoint(knee, roller, 0.3 * distance(knee, roller), 16, body.hipW + 30), body.hipW + 16),
    ],
  };
};

export const seatedLegCurlPose: PoseGenerator = (phase, body) => {
  // From 78 degrees, almost straight out, to -12, drawn back past vertical under the seat.
  const { seated, knee, roller } = onLegSeat(phase, body, -6, -14, 90 - lerp(12, 102, phase), 'back');
  // The pad presses on the thigh from above, just behind the knee. It is placed from the knee
  // alone and therefore does not move with the shin.
  const thighPad = shift(knee, 0, body.rKnee + 7, -9);
  const padPost = yz(thighPad.y, knee.z + 14);
  // One arm on either side, 17 outside the hips, so the legs pass between them.
  const leverArms = [-1, 1].map((side) =>
    beam(atX(knee, side * (body.hipW + 17)), atX(roller, side * (body.hipW + 17))),
  );
  return {
    ...seated,
    gear: [
      bench(18, 48, -26, knee.z - 6),
      backrest(seated.pelvis, seated.up, 48, 66),
      pad(thighPad, 6, 22),
      beam(thighPad, padPost),
      ...leverArms,
      pad(roller, 5.5, 20),
      ...stackBehind(-70, phase, padPost.z),
      post(padPost),
    ],
  };
};

export const standingLegCurlPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, shoulders } = trunk(yz(110, 0), tiltedUp(10), body);
  // Just the right leg works. Its knee hangs from the right hip and stays put while the shin
  // swings; the left foot stands raised on the platform.
  const knee = along(atX(pelvis, -body.hipW), swung(6), body.thigh);
  const { ankle, toe, roller } = shinOnRoller(knee, -lerp(6, 112, phase), 'back', body);
  const kneePad = shift(knee, 0, 9, body.rKnee + 6);
  // Negative x is the right side, and 16 beyond the hip keeps the lever clear of the working leg.
  const leverX = -(body.hipW + 16);
  return {
    pelvis,
    up,
    load: phase,
    ankle: { L: vec3(body.hipW + 2, 19, 2), R: ankle },
    toe: { L: vec3(body.hipW + 2, 14.2, 20), R: toe },
    kneePole: { L: vec3(0.1, 0, 1), R: vec3(-0.05, 0.2, 1) },
    hand: mirrored(body.sw + 4, shoulders.y - 24, 42),
    elbowPole: mirrored(0.4, -1, -0.2),
    gear: [
      pad(kneePad, 6, 9),
      beam(kneePad, yz(kneePad.y, 44)),
      beam(atX(knee, leverX), atX(roller, leverX)),
      pad(roller, 5.5, 9),
      post(yz(shoulders.y - 20, 44)),
      crossBar(yz(shoulders.y - 24, 44), body.sw + 8),
      stack(0, 76, phase),
      rail(-30, 76),
      bench(22, 10, -26, 30),
    ],
  };
};

/** The foot turns about its toe on the edge of a step. */
export const calfRaisePose: PoseGenerator = (phase, body) => {
  const angle = lerp(-25, 45, phase);
  // The ankle circles at a radius of 17. At -25 degrees it is about 13.8 high, below the toe's 16;
  // at 45 degrees it is about 33 high.
  const ankles = yz(21 + 17 * sinDeg(angle), 4 - 17 * cosDeg(angle));
  // The pelvis rides on the ankles at a fixed distance, so the legs stay straight and the whole
  // body, shoulder pad included, lifts with the heels.
  const pelvis = shift(ankles, 0, legLength(body) - 3, 0);
  const shoulderPad = shift(pelvis, 0, body.torso + 7, -2);
  return {
    pelvis,
    up: AXIS_Y,
    load: phase,
    ankle: around(ankles, 0.8 * body.stance),
    toe: mirrored(0.8 * body.stance, 16, 4),
    kneePole: mirrored(0, 0, 1),
    hand: around(shoulderPad, body.sw + 8, 2, 10),
    elbowPole: mirrored(1, -0.6, 0),
    gear: [
      bench(26, 12, -2, 30),
      post(yz(230, -40)),
      beam(yz(shoulderPad.y + 3, -40), shoulderPad),
      pad(shoulderPad, 6, 28),
    ],
  };
};

/**
 * This pair uses the same machine and differs in direction: here the angle closes from 38 to 6 as
 * phase rises, in the next it opens from 6 to 38. The final flag tells hipMachine which one it is.
 */
export const hipAdductionPose: PoseGenerator = (phase, body) => hipMachine(lerp(38, 6, phase), phase, body, true);
export const hipAbductionPose: PoseGenerator = (phase, body) => hipMachine(lerp(6, 38, phase), phase, body, false);

export const gluteKickbackPose: PoseGenerator = (phase, body) => {
  const { pose, frontZ } = kickback(phase, body);
  return { ...pose, gear: [...pose.gear, stack(0, frontZ + 30, phase)] };
};

export const leverGluteKickbackPose: PoseGenerator = (phase, body) => {
  const { pose, axle, leverEnd } = kickback(phase, body);
  // A point 0.7 of the way down the lever, so the plate swings with it. The sleeve sticks out 14
  // beyond the lever's side to carry the plate.
  const sleeve = lerp3(axle, leverEnd, 0.7);
  const sleeveEnd = atX(sleeve, -(body.hipW + 30));
  return { ...pose, gear: [...pose.gear, beam(sleeve, sleeveEnd), plate(sleeveEnd, PLATE_RADIUS)] };
};

function kickback(phase: number, body: Dimensions) {
  const { pelvis, up, shoulders } = trunk(legChain(4, 6, 10, body).pelvis, tiltedUp(38), body);
  const angle = lerp(16, -46, phase);
  // The ankle stays 84 from the hip while the leg goes from 16 degrees ahead to 46 behind, so the
  // foot follows an arc about the hip.
  const ankle = along(atX(pelvis, -body.hipW), swung(angle), 84);
  // Square to the leg on its rear side. The pad is placed along it and therefore stays behind the
  // foot at any angle.
  const behind = scale(raised(angle), -1);
  const footPad = along(ankle, behind, 9);
  // Both points take the same x, outside the right hip, which puts the lever in a plane parallel
  // to the leg with its axle level with the hip.
  const [axle, leverEnd] = [atX(pelvis, -(body.hipW + 16)), atX(footPad, -(body.hipW + 16))];
  // Hands, handle post and frame are set from here, within the arms' reach of the leaning
  // shoulders.
  const frontZ = shoulders.z + 34;
  const pose: PoseSpec = {
    pelvis,
    up,
    load: phase,
    ankle: { L: vec3(body.hipW + 2, ANKLE_HEIGHT, 4), R: ankle },
    toe: { R: along(ankle, behind, -3, swung(angle + 80), 15) },
    kneePole: { L: vec3(0.1, 0, 1), R: vec3(-0.05, -1, 0.4) },
    hand: mirrored(body.sw + 3, shoulders.y - 18, frontZ - 3),
    elbowPole: mirrored(0.3, -1, -0.3),
    gear: [
      beam(axle, leverEnd),
      pad(footPad, 4, 9),
      post(yz(shoulders.y - 12, frontZ)),
      crossBar(yz(shoulders.y - 18, frontZ), body.sw + 7),
      beam(yz(pelvis.y, frontZ), axle),
      rail(-10, frontZ + 30),
    ],
  };
  return { pose, axle, leverEnd, frontZ };
}

/** The shoulders ride on a long lever from a pivot behind. */
export const squatMachinePose: PoseGenerator = (phase, body) => {
  const pivot = yz(140, -170);
  const y = lerp(166, 118, phase);
  // Keeps the shoulders at one distance from the pivot, about 166, so they move on an arc. At
  // height 166 this gives z -6; at 140, level with the pivot, about -4; at 118, about -5.4.
  const shoulders = yz(y, pivot.z + remainingReach(distance(pivot, yz(166, -6)), y - pivot.y));
  const up = tiltedUp(lerp(6, 26, phase));
  const fwd = forwardOf(up);
  const yoke = along(shoulders, up, 9, fwd, -2);
  const onBackPad = (far: number) => along(shoulders, up, far, fwd, -(body.backU + 8));
  // The pelvis is derived downwards from the shoulders, since the machine dictates where those
  // are. The feet are fixed, so the legs take up the change in height.
  return {
    pelvis: along(shoulders, up, 2 - body.torso),
    up,
    load: phase,
    ankle: mirrored(body.stance + 2, 17, 4),
    toe: mirrored(body.stance + 2, 14.2, 22),
    kneePole: mirrored(0.3, 0, 1),
    hand: around(along(shoulders, fwd, 10), body.sw + 8, 4),
    elbowPole: mirrored(0.6, -1, -0.2),
    gear: [
      slab(yz(6, -24), yz(10, 36), 6, 26),
      slab(onBackPad(-44), onBackPad(4), 7, 18),
      beam(pivot, yoke),
      post(pivot),
      ...onBothSides((side) => [pad(atX(yoke, side * (body.sw - 5)), 6, 6)]),
      ...platePair(leverPoint(pivot, yoke, distance(pivot, yoke) - 30, 12, body.sw + 16)),
    ],
  };
};
