/*
 * Builds squat, lunge and step-up poses from a phase and body dimensions. Most set the pelvis and
 * trunk lean first, keep the supporting feet at fixed spots, and then hang or rack the load from
 * the resulting shoulders, leaving the knees to be bent towards the given poles. Four squats share
 * one helper that sinks from standing to a given bottom; the Smith squat, thruster and jump need
 * extra timing or solving. Phase 1 is the low end, and in the jump and step-up phase 0 is the
 * highest point.
 */
import {
  ANKLE_HEIGHT,
  armLength,
  type Dimensions,
  legLength,
  SOLE_HEIGHT,
  standingPelvisHeight,
} from '@/animation/figure/dimensions';
import { cosDeg, swung, tiltedUp, toDegrees } from '@/animation/figure/directions';
import { bench, dumbbells } from '@/animation/figure/gear';
import type { PoseGenerator } from '@/animation/figure/poseSpec';
import { around, mirrored } from '@/animation/figure/sides';
import {
  add,
  along,
  atX,
  eased,
  lerp,
  lerp3,
  remainingReach,
  shift,
  smoothStep,
  type Vec3,
  vec3,
  yz,
} from '@/animation/figure/vectors';
import { backRack, chestHoldPoint, frontRack, holdingBar } from '@/animation/rigs/holds';
import { keyframes, leaning, withArms } from '@/animation/rigs/keyframes';
import { rackFrame } from '@/animation/rigs/machineParts';
import { FRONT_KNEE, hangingHands, planted, type Trunk, trunk } from '@/animation/rigs/stances';

export const squatPose: PoseGenerator = (phase, body) => {
  // The bottom pelvis and the lean form a pair: sitting back to z -22 is balanced by tipping
  // forward 38 degrees. Altering one alone moves the bar away from over the feet.
  const { pelvis, up, fwd, shoulders } = sinking(phase, body, yz(50, -22), 38);
  return {
    pelvis,
    up,
    load: phase,
    ...planted(body.stance, 0, 0.35),
    ...backRack(along(shoulders, fwd, -6), body.sw + 6),
  };
};

export const gobletSquatPose: PoseGenerator = (phase, body) => {
  const { pelvis, up } = sinking(phase, body, yz(40, -13), 20);
  const weight = chestHoldPoint(pelvis, up, body);
  return {
    pelvis,
    up,
    load: phase,
    ...planted(body.stance + 5, 0, 0.45),
    hand: around(weight, 6, 13),
    elbowPole: mirrored(0.25, -1, 0.1),
    gear: [{ type: 'kettlebell', c: weight }],
  };
};

export const frontSquatPose: PoseGenerator = (phase, body) => {
  const { pelvis, up } = sinking(phase, body, yz(44, -12), 22);
  return { pelvis, up, load: phase, ...planted(body.stance + 3, 0, 0.4), ...frontRack(pelvis, up, body) };
};

export const overheadSquatPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, shoulders } = sinking(phase, body, yz(46, -18), 26);
  // Keeps the bar at z 0, above the line of the feet, however far the shoulders travel. Its height
  // is what the arm has left after 26 sideways and the shoulder's own z offset, so the arms stay
  // nearly straight.
  const bar = yz(shoulders.y + remainingReach(armLength(body) - 1.5, 26, shoulders.z), 0);
  return {
    pelvis,
    up,
    load: phase,
    ...planted(body.stance + 4, 0, 0.45),
    ...holdingBar(bar, body.sw + 26, mirrored(1, 0, -0.3)),
  };
};

export const smithSquatPose: PoseGenerator = (phase, body) => {
  const track = -4;
  const pelvis = lerp3(yz(standingPelvisHeight(body), 0), yz(52, -16), phase);
  // The lean that keeps the bar on its track; each step comes ten times closer.
  let lean = 0;
  // The bar sits 6 behind the shoulders, so its z is pelvis.z + (torso - 2) * sin(lean) - 6 *
  // cos(lean). Setting that to the track gives this formula, but lean is on both sides, hence the
  // repetition. At phase 1 pelvis.z is -16; with a torso of 50, say, the first pass takes asin(18
  // / 48), about 22 degrees, and the next about 21.5. The cap at 1 keeps asin from returning NaN
  // on a short torso.
  for (let step = 0; step < 6; step++)
    lean = toDegrees(Math.asin(Math.min(1, (track - pelvis.z + 6 * cosDeg(lean)) / (body.torso - 2))));
  const { up, fwd, shoulders } = trunk(pelvis, tiltedUp(lean), body);
  // hold brings its own gear, so the pose must list gear after spreading it and repeat hold.gear,
  // or either the frame or the bar would be lost.
  const hold = backRack(along(shoulders, fwd, -6), body.sw + 8);
  return {
    pelvis,
    up,
    load: phase,
    ...planted(body.stance + 2, 14, 0.35),
    ...hold,
    gear: [...rackFrame(track, 215), ...hold.gear],
  };
};

/** From the lockout overhead the bar comes down past the face, then the squat follows. */
export const thrusterPose: PoseGenerator = (phase, body) => {
  const lowering = smoothStep(0, 0.4, phase);
  const squat = smoothStep(0.35, 1, phase);
  // A pulse that is full from 0.2 to 0.3 and gone by 0.45. At its peak the trunk leans back 7
  // degrees and the head 17, while the squat has not yet begun. The load below takes the larger of
  // two efforts: 0.6 overhead at phase 0, close to 0 near 0.4, and 1 at the bottom.
  const dodge = smoothStep(0.05, 0.2, phase) * (1 - smoothStep(0.3, 0.45, phase));
  const { pelvis, up, shoulders } = trunk(
    lerp3(yz(standingPelvisHeight(body), 0), yz(48, -16), squat),
    tiltedUp(24 * squat - 7 * dodge),
    body,
  );
  const bar = add(shoulders, lerp3(yz(armLength(body) - 3, 3), yz(7, 11), lowering));
  return {
    pelvis,
    up,
    headUp: tiltedUp(24 * squat - 17 * dodge),
    load: Math.max(squat, 0.6 * (1 - lowering)),
    ...planted(body.stance + 2, 0, 0.35),
    ...holdingBar(bar, body.sw + 6, mirrored(0.1, -1, 0.5)),
  };
};

/** Phase 0 is the top of the jump. */
export const squatJumpPose: PoseGenerator = (phase, body) => {
  // Flight ends at 0.25, exactly where the squat starts, so the knees do not sink until the toes
  // are down. Pelvis, ankles and toes all add the same flight and leave the floor together. The
  // heels come down later, between 0.25 and 0.4.
  const flight = 26 * (1 - smoothStep(0, 0.25, phase));
  const squat = smoothStep(0.25, 1, phase);
  const ankleY = lerp(13, ANKLE_HEIGHT, smoothStep(0.25, 0.4, phase)) + flight;
  const { pelvis, up, shoulders } = trunk(yz(lerp(106, 54, squat) + flight, -20 * squat), tiltedUp(34 * squat), body);
  return {
    pelvis,
    up,
    load: squat,
    ankle: mirrored(body.stance, ankleY, 0),
    toe: mirrored(body.stance, SOLE_HEIGHT + flight, 16),
    kneePole: mirrored(0.3, 0, 1),
    hand: around(along(shoulders, swung(lerp(170, -40, eased(phase))), 59), 3),
    elbowPole: mirrored(0.3, 0, -1),
    gear: [],
  };
};

export const pistolSquatPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, shoulders } = trunk(
    lerp3(yz(standingPelvisHeight(body), 0), yz(40, -20), phase),
    tiltedUp(lerp(4, 40, phase)),
    body,
  );
  // The free leg swings from its hip at a length 2 short of full, rising from 25 to 80 degrees so
  // that it clears the floor as the pelvis drops.
  const freeAnkle = along(atX(pelvis, body.hipW), swung(lerp(25, 80, phase)), legLength(body) - 2);
  return {
    pelvis,
    up,
    load: phase,
    ankle: { L: freeAnkle, R: vec3(2 - body.hipW, ANKLE_HEIGHT, 0) },
    toe: { L: shift(freeAnkle, 0, 5, 15) },
    kneePole: { L: yz(1, 0.2), R: FRONT_KNEE },
    hand: around(shoulders, 8, -lerp(40, 4, phase), lerp(30, 56, phase)),
    elbowPole: mirrored(0.4, -1, 0),
    gear: [],
  };
};

export const lungePose: PoseGenerator = (phase, body) => {
  // Both feet stay planted and only the trunk moves. The low point is tied to the shin length plus
  // 8, so the rear knee comes near the floor on differently sized bodies.
  const { pelvis, up, shoulders } = trunk(
    yz(lerp(standingPelvisHeight(body) - 8, body.shin + 8, phase), -3),
    tiltedUp(4),
    body,
  );
  const x = 0.6 * body.stance;
  return {
    pelvis,
    up,
    load: phase,
    ankle: { L: vec3(x, 15, -44), R: vec3(-x, ANKLE_HEIGHT, 36) },
    toe: { L: vec3(x, SOLE_HEIGHT, -28) },
    kneePole: { L: yz(-1, 0.5), R: FRONT_KNEE },
    hand: mirrored(body.sw + 3, shoulders.y - armLength(body) + 3, 1),
    elbowPole: mirrored(0.2, 0, -1),
    gear: [dumbbells('neutral')],
  };
};

export const bulgarianSplitSquatPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, shoulders } = trunk(yz(lerp(90, 54, phase), -6), tiltedUp(lerp(4, 12, phase)), body);
  // The rear foot is matched to the bench below: its top is at 45, the toe at 46 and the ankle at
  // 50. Move them together.
  const x = 0.6 * body.stance;
  return {
    pelvis,
    up,
    load: phase,
    ankle: { L: vec3(x, 50, -64), R: vec3(-x, ANKLE_HEIGHT, 32) },
    toe: { L: vec3(x, 46, -80) },
    kneePole: { L: yz(-1, 0.2), R: FRONT_KNEE },
    hand: hangingHands(shoulders, body),
    elbowPole: mirrored(0.2, 0, -1),
    gear: [bench(14, 45, -98, -58), dumbbells('neutral')],
  };
};

/** Phase 0 is standing on the box. */
export const stepUpPose: PoseGenerator = (phase, body) => {
  // The right foot stays on the box in each key. Its ankle at 54 and toe at 49.2 are the floor
  // values 9 and 4.2 raised by the box height of 45, as are the left foot's in the last key.
  const key = (y: number, z: number, lean: number, load: number, ankle: Vec3, toe: Vec3) =>
    withArms(body, {
      ...leaning(y, z, lean),
      load,
      ankle: { L: ankle, R: vec3(-8, 54, 30) },
      toe: { L: toe, R: vec3(-8, 49.2, 48) },
      arms: (shoulders) => hangingHands(shoulders, body),
      gear: [bench(26, 45, 10, 60), dumbbells('neutral')],
    });
  // The keys are written in climbing order, from floor to box, so the phase is reversed. Phase 0
  // reads the last key and phase 1 the first.
  return keyframes(1 - phase, [
    [0, key(90, -2, 22, 1, vec3(8, 9, -16), vec3(8, 4.2, 2))],
    [0.5, key(133, 22, 10, 0.8, vec3(8, 46, 4), vec3(8, 40, 18))],
    [1, key(45 + standingPelvisHeight(body), 28, 2, 0.3, vec3(8, 54, 28), vec3(8, 49.2, 46))],
  ]);
};

export const lateralLungePose: PoseGenerator = (phase, body) => {
  // The pelvis moves to negative x, over the right foot, while the ankles stay at 36 on either
  // side, so the right knee bends and the left leg lengthens.
  const { pelvis, up, fwd, shoulders } = trunk(lerp3(yz(98, 0), vec3(-26, 52, -14), phase), tiltedUp(34 * phase), body);
  return {
    pelvis,
    up,
    load: phase,
    ankle: mirrored(36, ANKLE_HEIGHT, 0),
    toe: mirrored(40, SOLE_HEIGHT, 17),
    kneePole: { L: vec3(0.2, 0, 1), R: vec3(-0.3, 0, 1) },
    hand: around(along(shoulders, fwd, 26), 4, -12),
    elbowPole: mirrored(1, -0.5, 0),
    gear: [],
  };
};

function sinking(phase: number, body: Dimensions, bottom: Vec3, lean: number): Trunk {
  return trunk(lerp3(yz(standingPelvisHeight(body), 0), bottom, phase), tiltedUp(lean * phase), body);
}
