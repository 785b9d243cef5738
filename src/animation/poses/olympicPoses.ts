/*
 * Builds barbell and dumbbell lifts as functions of phase and body dimensions. The clean and the
 * snatch supply only their grip, pull heights and two receiving positions; a common routine joins
 * these to the deadlift's poses and runs them as keyframes from the floor and back to it. The push
 * press instead reshapes the overhead press, and the devil press has its own keyframes with hops
 * between them. Hands and bar are computed together, so changing a trunk position also moves the
 * bar.
 */
import { armLength, type Dimensions, SOLE_HEIGHT, standingPelvisHeight } from '@/animation/figure/dimensions';
import { tiltedUp } from '@/animation/figure/directions';
import { barbell, dumbbells } from '@/animation/figure/gear';
import type { PoseGenerator, PoseSpec } from '@/animation/figure/poseSpec';
import { mirrored, shiftBoth } from '@/animation/figure/sides';
import { AXIS_X, atX, remainingReach, shift, smoothStep, yz } from '@/animation/figure/vectors';
import { frontRack, hangingBarPoint, holdingBar } from '@/animation/rigs/holds';
import { keyframes, leaning, reaching, withArms, withHops } from '@/animation/rigs/keyframes';
import { feetAt, inPlank, PLANK_HIGH, PLANK_LOW, trunk } from '@/animation/rigs/stances';
import { deadliftPose } from './hingePoses';
import { ohpPose } from './pressPoses';

export const powerCleanPose: PoseGenerator = (phase, body) => {
  const racked = (y: number, z: number, lean: number, load: number): PoseSpec => {
    const { pelvis, up } = leaning(y, z, lean);
    return {
      pelvis,
      up,
      load,
      ...feetAt(body.stance + 3, 0),
      kneePole: mirrored(0.4, 0, 1),
      ...frontRack(pelvis, up, body),
    };
  };
  // The clean is caught with the hips at 76 and then stood up to full height, with the bar on the
  // shoulders both times.
  return olympicLift(phase, body, {
    grip: body.sw + 5,
    aboveKnees: 0.25,
    highPull: 30,
    caught: racked(76, -10, 12, 0.9),
    stood: racked(standingPelvisHeight(body), 0, 0, 0.7),
  });
};

export const powerSnatchPose: PoseGenerator = (phase, body) => {
  const grip = body.sw + 26;
  const overhead = (y: number, z: number, lean: number, load: number): PoseSpec => {
    const { pelvis, up, shoulders } = trunk(yz(y, z), tiltedUp(lean), body);
    // The hands are 26 wider than the shoulders, so the arms slant and the bar is lower than a
    // full arm's length above them. If the reach were 60, the bar would be about 54 up. The 1.5
    // taken off keeps the elbows from locking out completely.
    const bar = shift(shoulders, 0, remainingReach(armLength(body) - 1.5, grip - body.sw), -2);
    return {
      pelvis,
      up,
      load,
      ...feetAt(body.stance + 4, 0),
      kneePole: mirrored(0.4, 0, 1),
      ...holdingBar(bar, grip, mirrored(1, 0, -0.3)),
    };
  };
  return olympicLift(phase, body, {
    grip,
    aboveKnees: 0.15,
    highPull: 26,
    caught: overhead(74, -10, 14, 0.9),
    stood: overhead(standingPelvisHeight(body), 0, 0, 0.7),
  });
};

/**
 * What distinguishes one lift from the other; the timing is the same for both.
 */
interface Lift {
  /**
   * Distance of each hand from the middle of the bar, not the width between the hands.
   */
  readonly grip: number;
  /** The deadlift's phase at which the second pull begins. */
  readonly aboveKnees: number;
  /**
   * How far the arms raise the bar at the top of the pull, on top of the shrug of the shoulders.
   */
  readonly highPull: number;
  readonly caught: PoseSpec;
  readonly stood: PoseSpec;
}

/** From the floor to the catch, up, and down to the floor again. */
function olympicLift(phase: number, body: Dimensions, { grip, aboveKnees, highPull, caught, stood }: Lift): PoseSpec {
  // In the deadlift phase 1 is the floor and phase 0 the lockout, so the lift off the floor runs
  // through falling phases: 1, 0.5, then aboveKnees.
  const onFloor = deadliftHold(grip, 1, body);
  const atShins = deadliftHold(grip, 0.5, body);
  // The first and the last key are the same pose, which closes the cycle. The receiving poses get
  // an explicit shoulderLift of 0, since the pulls on either side of them have 6 and the shrug has
  // to fade out.
  return keyframes(phase, [
    [0, onFloor],
    [0.1, atShins],
    [0.16, deadliftHold(grip, aboveKnees, body)],
    [0.22, pullHold(grip, 0, body)],
    [0.32, pullHold(grip, highPull, body)],
    [0.45, { ...caught, shoulderLift: 0 }],
    [0.62, { ...stood, shoulderLift: 0 }],
    [0.78, pullHold(grip, 4, body)],
    [0.83, deadliftHold(grip, 0.15, body)],
    [0.88, atShins],
    [1, onFloor],
  ]);
}

function deadliftHold(grip: number, phase: number, body: Dimensions): PoseSpec {
  const pose = deadliftPose(phase, body);
  // The order of the spreads matters: holdingBar comes last and replaces the deadlift's own hands
  // and bar with ones at this lift's grip.
  return {
    ...pose,
    load: 0.7,
    shoulderLift: 0,
    ...holdingBar(hangingBarPoint(pose.pelvis, pose.up, grip, 14, body), grip, mirrored(0.5, 0, -1)),
  };
}

/** The extension on the toes, with the bar pulled up by `lift`. */
function pullHold(grip: number, lift: number, body: Dimensions): PoseSpec {
  const { pelvis, up } = leaning(standingPelvisHeight(body) + 7, 4, -6);
  const shoulderLift = 6;
  // hangingBarPoint is not told of the shrug, so it is added here. With lift 0 the bar still rises
  // by 6 with the shoulders, and the arms stay as long as in a plain hang.
  const bar = shift(hangingBarPoint(pelvis, up, grip, 12, body), 0, shoulderLift + lift, 0);
  return {
    pelvis,
    up,
    shoulderLift,
    load: 1,
    ankle: mirrored(body.stance - 2, 16, 2),
    toe: mirrored(body.stance - 2, SOLE_HEIGHT, 18),
    kneePole: mirrored(0.2, 0, 1),
    ...holdingBar(bar, grip, mirrored(1, 0.6, -0.2)),
  };
}

/** Phase 0 is the lockout; the bar comes to the shoulders, then the knees dip. */
export const pushPressPose: PoseGenerator = (phase, body) => {
  // The phase is split in two: at 0.5 the bar has reached the shoulders and the dip has not begun.
  // The load thus falls from 0.6 to 0 and then climbs to 1.
  const [lowering, dip] = [smoothStep(0, 0.5, phase), smoothStep(0.5, 1, phase)];
  const press = ohpPose(lowering, body);
  // The hands drop by the same amount as the pelvis, so the bar stays on the shoulders. The feet
  // are not moved, which is what bends the knees, and the barbell is built anew from the moved
  // hands.
  const hand = shiftBoth(press.hand, -12 * dip, -3 * dip);
  return {
    ...press,
    pelvis: shift(press.pelvis, 0, -12 * dip, -3 * dip),
    load: Math.max(dip, 0.6 * (1 - lowering)),
    kneePole: mirrored(0.3, 0, 1),
    hand,
    gear: [barbell(atX(hand.R, 0))],
  };
};

export const devilPressPose: PoseGenerator = (phase, body) => {
  const gear = [dumbbells(AXIS_X)];
  const feet = feetAt(15, 0);
  // Ignores the trunk it is called for: the hands stay at one spot on the floor while the body
  // moves around them.
  const onFloor = (z: number) => () => mirrored(body.sw - 2, 12.5, z);
  const overhead = withArms(body, {
    ...leaning(102, 0),
    ...feet,
    arms: reaching(6, armLength(body) - 3, 4),
    load: 0.4,
    gear,
  });
  const lowered = withArms(body, {
    ...leaning(98, -4, 14),
    ...feet,
    arms: reaching(body.sw + 2, -56, 6),
    load: 0.5,
    gear,
  });
  const squat = withArms(body, { ...leaning(40, -20, 60), ...feetAt(15, 6), arms: onFloor(40), load: 0.8, gear });
  // The hips are 6 higher than in a plain plank at the same y, as the hands are on dumbbells at
  // height 12.5.
  const plank = (y: number, load: number) => withArms(body, { ...inPlank(y + 6, body), arms: onFloor(44), load, gear });
  const swing = withArms(body, { ...leaning(96, -4, 10), ...feet, arms: reaching(body.sw + 4, 4, 54), load: 1, gear });
  const pose = keyframes(phase, [
    [0, overhead],
    [0.08, lowered],
    [0.16, squat],
    [0.3, plank(PLANK_HIGH, 0.7)],
    [0.42, plank(PLANK_LOW, 1)],
    [0.54, plank(PLANK_HIGH, 0.7)],
    [0.68, squat],
    [0.76, swing],
    [0.86, overhead],
    [1, overhead],
  ]);
  // Both intervals are exactly those between the squat and the high plank, where the feet jump. If
  // those keys are moved, these numbers must move with them.
  return withHops(pose, phase, body, [0.16, 0.3], [0.54, 0.68]);
};
