/*
 * Poses for exercises in which the hands or forearms are held in place and the body moves. Most
 * begin with the shoulders: their place relative to the bar or armrest gives the trunk, the legs
 * are added below it, and the solver bends the arms to reach the fixed grip. Shared helpers supply
 * the pull, the grip and the dip, and the longer movements are put together from key poses. Hands
 * and gear use the same heights, so changing one alone would pull them apart.
 */
import { ANKLE_HEIGHT, armLength, type Dimensions, legLength } from '@/animation/figure/dimensions';
import { raised, supine, swung, tiltedUp } from '@/animation/figure/directions';
import { barbell, beam, crossBar, post, pullbar, slab, stack } from '@/animation/figure/gear';
import type { PoseGenerator, PoseSpec } from '@/animation/figure/poseSpec';
import { around, mirrored, onBothSides, type Sides, shiftBoth } from '@/animation/figure/sides';
import { along, lerp, remainingReach, smoothStep, type Vec3, vec3, yz } from '@/animation/figure/vectors';
import { DIP_BAR_HEIGHT, danglingLegs, dipTrunk, HANDS_ON_DIP_BARS, pullBarHeight } from '@/animation/rigs/holds';
import { keyframes } from '@/animation/rigs/keyframes';
import { rackFrame } from '@/animation/rigs/machineParts';
import { kneePadRig } from '@/animation/rigs/machines';
import { holdLoad, type Trunk, trunkBelow } from '@/animation/rigs/stances';

export const pullupPose: PoseGenerator = (phase, body) => ({
  ...pulling(phase, body, remainingReach(armLength(body) - 1, 26) - 2, -10),
  ...onBar(body, 26, mirrored(1, -1, 0.2)),
});

export const chinupPose: PoseGenerator = (phase, body) => ({
  ...pulling(phase, body, armLength(body) - 6, -8),
  ...onBar(body, 1, mirrored(0.35, -1, 0.9)),
});

/**
 * The bottom of the pull-up; the later keys replace its load and let the shoulders rise by 4.
 */
export const deadHangPose: PoseGenerator = (phase, body) => ({
  ...pullupPose(0, body),
  load: holdLoad(phase),
  shoulderLift: 4 * phase,
});

export const assistedPullupPose: PoseGenerator = (phase, body) => {
  // Only the trunk is taken from the pull, since the legs kneel on the platform.
  const { pelvis, up } = pulling(phase, body, remainingReach(armLength(body) - 1, 18) - 2, -8, 12);
  const { legs, platform } = kneePadRig(pelvis, body);
  const grip = onBar(body, 18, mirrored(1, -1, 0.2));
  const uprights = onBothSides((side) => [post(vec3(side * 70, pullBarHeight(body) + 12, -8))]);
  // The counterweight moves against the body: its plates are up at the bottom of the pull and down
  // at the top.
  return {
    pelvis,
    up,
    load: phase,
    ...legs,
    ...grip,
    gear: [...grip.gear, ...platform, ...uprights, stack(70, -40, 1 - phase)],
  };
};

/** From `drop` under the bar up to the chin over it; the body swings back so that the head passes. */
function pulling(phase: number, body: Dimensions, drop: number, lean: number, back = 13) {
  // The swing back is complete at phase 0.55, before the shoulders reach their end 11 under the
  // bar. Halfway there, at 0.275, the body is 6.5 back.
  const top = yz(pullBarHeight(body) - lerp(drop, 11, phase), -back * smoothStep(0, 0.55, phase));
  const { pelvis, up } = trunkBelow(top, tiltedUp(lean * phase), body);
  return { pelvis, up, load: phase, ...danglingLegs(pelvis, legLength(body) - 3, 8) };
}

/** The hands so much wider than the shoulders. */
function onBar(body: Dimensions, wider: number, elbowPole: Sides<Vec3>) {
  const y = pullBarHeight(body);
  return { hand: mirrored(body.sw + wider, y, 0), elbowPole, gear: [pullbar(y)] };
}

export const hangingLegRaisePose: PoseGenerator = (phase, body) => {
  // The shoulders hang 4 less than an arm's length under the bar.
  const { pelvis, up } = trunkBelow(
    yz(pullBarHeight(body) - armLength(body) + 4, -8 * phase),
    tiltedUp(-10 * phase),
    body,
  );
  const angle = lerp(4, 92, phase);
  // One line from the pelvis carries both ankle and toe, so the legs stay straight and the feet
  // pointed.
  const downLegs = (far: number) => around(along(pelvis, swung(angle), far), 8);
  return {
    pelvis,
    up,
    load: phase,
    ankle: downLegs(legLength(body) - 2),
    toe: downLegs(legLength(body) + 14),
    kneePole: around(raised(angle), 0),
    ...onBar(body, 8, mirrored(1, -1, 0)),
  };
};

export const toesToBarPose: PoseGenerator = (phase, body) => {
  const bar = pullBarHeight(body);
  const level = hangingLegRaisePose(1, body);
  const { pelvis, up } = trunkBelow(yz(bar - 50, -30), tiltedUp(-48), body);
  // Load, hands and gear come from the level pose; only the trunk and legs change, until the toes
  // are 3 under the bar.
  const folded = {
    ...level,
    pelvis,
    up,
    ankle: mirrored(8, bar - 16, 8),
    toe: mirrored(8, bar - 3, 2),
    kneePole: mirrored(0.3, 0.6, -1),
  };
  return keyframes(phase, [
    [0, hangingLegRaisePose(0, body)],
    [0.5, level],
    [1, folded],
  ]);
};

export const muscleUpPose: PoseGenerator = (phase, body) => {
  // The grip of the pull-up is replaced by a narrower one, 8 outside the shoulders, which all four
  // key poses share so that the hands do not slide along the bar.
  const pulled = (height: number) => ({ ...pullupPose(height, body), ...onBar(body, 8, mirrored(1, -1, 0.2)) });
  const over = (above: number, z: number, lean: number) =>
    trunkBelow(yz(pullBarHeight(body) + above, z), tiltedUp(lean), body);
  // First the shoulders are 12 above the bar and 12 in front of it with a strong lean, then 60
  // above and nearly upright. Meanwhile the elbow poles change from outward and down to backward.
  const [turning, locked] = [over(12, 12, 40), over(60, -4, 14)];
  return keyframes(phase, [
    [0, pulled(0)],
    [0.45, pulled(1)],
    [
      0.7,
      {
        pelvis: turning.pelvis,
        up: turning.up,
        load: 1,
        ...danglingLegs(turning.pelvis, 86, 26),
        ...onBar(body, 8, mirrored(0.3, 0.3, -1)),
      },
    ],
    [
      1,
      {
        pelvis: locked.pelvis,
        up: locked.up,
        load: 0.7,
        ...danglingLegs(locked.pelvis, 88, 18),
        ...onBar(body, 8, mirrored(0.2, 0, -1)),
      },
    ],
  ]);
};

/** Face up under the bar, so the heels are in front. */
export const invertedRowPose: PoseGenerator = (phase, body) => {
  const [heels, bar] = [yz(ANKLE_HEIGHT, 148), yz(98, 0)];
  const up = supine(lerp(11, 27, phase));
  // The heels stay put and the straight body turns about them, as legs and trunk share one
  // direction. With legs of 80 the pelvis rises from about 15 to 36 above the heels.
  return {
    pelvis: along(heels, up, legLength(body) - 1),
    up,
    load: phase,
    ankle: around(heels, 8),
    toe: around(heels, 8, 13, 6),
    kneePole: mirrored(0, 1, 0),
    hand: around(bar, body.sw + 10),
    elbowPole: mirrored(0.6, -0.4, 1),
    gear: [...rackFrame(0, 215), barbell(bar)],
  };
};

export const dipPose: PoseGenerator = (phase, body) =>
  onDipBars(phase, dipTrunk(phase, body, lerp(18, 30, phase), 1, yz(148, 9)), 0.25);

/**
 * More upright than the other dip and with the elbows hardly turned outward.
 */
export const dipTricepPose: PoseGenerator = (phase, body) =>
  onDipBars(phase, dipTrunk(phase, body, lerp(3, 8, phase), 0, yz(141, 4)), 0.05);

function onDipBars(load: number, { pelvis, up }: Trunk, elbowsOut: number): PoseSpec {
  // Measured from the pelvis, so the folded legs go up and down with the body while the hands stay
  // on the bars.
  const ankle = around(pelvis, 7, -62, -30);
  return {
    pelvis,
    up,
    load,
    ankle,
    toe: shiftBoth(ankle, -6, -15),
    kneePole: mirrored(0.1, -0.3, 1),
    hand: HANDS_ON_DIP_BARS,
    elbowPole: mirrored(elbowsOut, 0.2, -1),
    gear: [{ type: 'dipbars', y: DIP_BAR_HEIGHT, x: 26, z0: -62, z1: 44 }],
  };
}

export const assistedDipPose: PoseGenerator = (phase, body) => {
  const { pelvis, up } = dipTrunk(phase, body, lerp(6, 12, phase), 0, yz(143, 5));
  const { legs, platform } = kneePadRig(pelvis, body);
  const bars = onBothSides((side) => [beam(vec3(side * 26, DIP_BAR_HEIGHT, -8), vec3(side * 26, DIP_BAR_HEIGHT, 40))]);
  return {
    pelvis,
    up,
    load: phase,
    ...legs,
    hand: HANDS_ON_DIP_BARS,
    elbowPole: mirrored(0.05, 0.2, -1),
    gear: [
      ...bars,
      crossBar(yz(DIP_BAR_HEIGHT, 40), 26),
      post(yz(DIP_BAR_HEIGHT, 44)),
      ...platform,
      stack(0, -125, phase),
    ],
  };
};

export const captainsChairRaisePose: PoseGenerator = (phase, body) => {
  const armrestY = 138;
  const up = tiltedUp(-4);
  // The upper arm stands upright on a forearm that lies on the armrest. Nothing here depends on
  // the phase, so only the legs move.
  const shoulders = yz(armrestY + body.rArm + body.uarm - 1, 0);
  const pelvis = along(shoulders, up, 2 - body.torso);
  const thighAngle = lerp(4, 104, phase);
  // The knee bends almost as fast as the hip, which keeps the shin near vertical: halfway the
  // thigh is at 54 degrees and the shin at 4, and at the end they are at 104 and 8.
  const shinAngle = thighAngle - lerp(4, 96, phase);
  // One less than the full shin keeps the ankle within the solver's reach.
  const ankles = along(pelvis, swung(thighAngle), body.thigh, swung(shinAngle), body.shin - 1);
  const [padZ, postZ, frontZ] = [pelvis.z - body.backU - 8, pelvis.z - 34, body.farm + 6];
  return {
    pelvis,
    up,
    load: phase,
    ankle: around(ankles, body.hipW),
    toe: around(along(ankles, swung(shinAngle), 6, raised(shinAngle), 15), body.hipW),
    kneePole: around(raised(thighAngle), 0),
    hand: mirrored(body.sw + 2, armrestY + body.rArm + 4, body.farm),
    elbowPole: mirrored(0.2, -1, -0.2),
    gear: [
      slab(yz(pelvis.y - 10, padZ), yz(shoulders.y + 6, padZ), 7, 20),
      slab(yz(armrestY, -8), yz(armrestY, body.farm + 2), 6, 7),
      post(yz(shoulders.y + 10, postZ)),
      beam(yz(130, postZ), yz(130, frontZ)),
      post(yz(130, frontZ)),
    ],
  };
};
