/*
 * Two ways of animating are used here. Ropes, climbing and sleds compute each frame directly from
 * waves or gait cycles that repeat with the phase. The slam and the wall throw list complete poses
 * at set times and let keyframes fill the gaps; their first and last entries are the same object,
 * so the motion closes on itself. The rotational throw is a single blend from one side to the
 * other.
 */
import { armLength, SOLE_HEIGHT } from '@/animation/figure/dimensions';
import { TURN, tiltedUp } from '@/animation/figure/directions';
import { ball, beam, bench, type GearItem, pad, post, slab, tautRope } from '@/animation/figure/gear';
import type { PoseGenerator } from '@/animation/figure/poseSpec';
import { around, bothSides, mirrored, ofSide, onBothSides } from '@/animation/figure/sides';
import { add, eased, lerp, lerp3, shift, type Vec3, vec3, yz } from '@/animation/figure/vectors';
import { bob, cycleFraction, gaitFeet, shiftFeet } from '@/animation/rigs/gait';
import { keyframes, leaning, reaching, withArms } from '@/animation/rigs/keyframes';
import { feetAt, holdLoad, planted, shoulderPoint, trunk } from '@/animation/rigs/stances';

/**
 * Used both to draw the ball and to space hands and floor contact around it, so a change of size
 * keeps them touching.
 */
const BALL_RADIUS = 12;

export const battleRopesPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, shoulders } = trunk(yz(80, -12), tiltedUp(18), body);
  const swing = Math.sin(TURN * phase);
  // The side factor sends the hands in opposite directions: at phase 0.25 the left one is 44 below
  // the shoulders and the right one 12.
  const hand = bothSides((side) => shift(shoulders, side * 8, -28 - side * 16 * swing, 42));
  // Each rope starts at its own hand. The left wave is shifted by half a period, so the two ropes
  // alternate as the hands do.
  const ropes = onBothSides<GearItem>((side) => [
    {
      type: 'rope',
      kind: 'wave',
      a: ofSide(hand, side),
      b: vec3(side * 10, 12, 175),
      amp: 11,
      phase: 2 * TURN * cycleFraction(phase) + (side > 0 ? Math.PI : 0),
    },
  ]);
  return {
    pelvis,
    up,
    load: holdLoad(Math.abs(swing)),
    ...planted(body.stance + 6, 0, 0.35),
    hand,
    elbowPole: mirrored(0.4, -0.6, -0.4),
    gear: [...ropes, post(yz(22, 178))],
  };
};

export const ropeClimbPose: PoseGenerator = (phase, body) => {
  // The body rises and falls twice in one phase pass while the hands trade places and return once,
  // so there is one surge for each arm's pull. At phase 0 the right hand is 54 above the shoulders
  // and the left 22; at 0.5 they have swapped.
  const { pelvis, up, shoulders } = trunk(yz(150 + 5 * Math.sin(2 * TURN * phase), 0), tiltedUp(-4), body);
  return {
    pelvis,
    up,
    load: 0.8,
    ankle: around(pelvis, 5, -52, 12),
    toe: around(pelvis, 5, -60, 24),
    kneePole: mirrored(0, 0.3, 1),
    hand: bothSides((side) => vec3(side * 3, shoulders.y + 38 - side * 16 * Math.cos(TURN * phase), 14)),
    elbowPole: mirrored(1, -0.5, 0.3),
    gear: [tautRope(yz(290, 14), yz(0, 14))],
  };
};

export const sledPushPose: PoseGenerator = (phase, body) => {
  // The bob changes only the height, so the sled, placed by the depth of the shoulders, stays
  // where it is while the feet cycle 22 behind the usual spot.
  const { pelvis, up, shoulders } = trunk(yz(90 + bob(phase, 1.5), -6), tiltedUp(52), body);
  return {
    pelvis,
    up,
    load: 0.9,
    ...shiftFeet(gaitFeet(phase, 56, 14, false, 4, body), 0, -22),
    kneePole: mirrored(0.15, 0, 1),
    hand: around(shoulders, 18, -16, 50),
    elbowPole: mirrored(0.5, -1, 0),
    gear: [
      beam(shift(shoulders, 0, -16, 52), yz(26, shoulders.z + 60)),
      bench(30, 26, shoulders.z + 54, shoulders.z + 110),
    ],
  };
};

export const sledPullPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, shoulders } = trunk(yz(92 + bob(phase, 1.2), 0), tiltedUp(-12), body);
  const hand = around(shoulders, 6, -22, 54);
  return {
    pelvis,
    up,
    load: 0.85,
    ...gaitFeet(phase, 36, 10, true, 0, body),
    kneePole: mirrored(0.15, 0, 1),
    hand,
    elbowPole: mirrored(0.4, -1, 0),
    gear: [tautRope(hand.L, vec3(12, 24, 176)), tautRope(hand.R, vec3(-12, 24, 176)), bench(30, 24, 176, 236)],
  };
};

export const medballSlamPose: PoseGenerator = (phase, body) => {
  // Builds one complete key pose. The feet are the same in each, so they stay planted while the
  // rest is blended.
  const key = (stance: ReturnType<typeof leaning>, arms: ReturnType<typeof reaching>, ballAt: Vec3, load: number) =>
    withArms(body, { ...stance, ...feetAt(15, 0), arms, load, gear: [ball(ballAt, BALL_RADIUS)] });
  const tall = leaning(104, 0, -4);
  const reach = armLength(body) - 6;
  // The ball's centre is 12 - 3 = 9 above the hands' reach, so they hold its lower half. It has to
  // be measured from the same stance that is passed to key, or ball and hands would part.
  const overhead = key(
    tall,
    reaching(8, reach, 2),
    shift(shoulderPoint(tall.pelvis, tall.up, body), 0, reach + BALL_RADIUS - 3, 2),
    0.4,
  );
  const slam = (ballAt: Vec3) => key(leaning(70, -18, 55), reaching(8, -40, 38), ballAt, 1);
  // Between 0.26 and 0.34 body and arms hold still while the ball drops from 44 to 12, its own
  // radius, and so rests on the floor. At 0.5 the hands get fixed positions instead of offsets
  // from the shoulders, because they must meet the ball where it lies.
  return keyframes(phase, [
    [0, overhead],
    [0.26, slam(yz(44, 50))],
    [0.34, slam(yz(12, 48))],
    [0.5, key(leaning(44, -16, 62), () => mirrored(14, 15, 40), yz(12, 40), 0.6)],
    [0.74, key(leaning(102, 0), reaching(14, -14, 28), yz(146, 30), 0.4)],
    [1, overhead],
  ]);
};

export const medballWallThrowPose: PoseGenerator = (phase, body) => {
  const wall = [slab(yz(320, 80), yz(0, 80), 6, 60), pad(yz(300, 72), 3, 22)];
  /** Hands and ball are offsets from the shoulders. */
  const key = (
    stance: ReturnType<typeof leaning>,
    { x, y, z }: Vec3,
    ballAt: Vec3,
    load: number,
    feet = feetAt(15, 0),
  ) =>
    withArms(body, {
      ...stance,
      ...feet,
      arms: reaching(x, y, z),
      load,
      gear: [...wall, ball(add(shoulderPoint(stance.pelvis, stance.up, body), ballAt), BALL_RADIUS)],
    });
  const stood = leaning(102, 0);
  const ready = key(stood, vec3(13, -14, 26), yz(-12, 30), 0.3);
  // Used for the one key at 0.48, where the heels lift as the legs drive the throw; the other keys
  // fall back to flat feet.
  const onToes = { ankle: mirrored(15, 12, 0), toe: mirrored(15, SOLE_HEIGHT, 17) };
  // The hands stay at 48 above the shoulders from 0.48 to 0.62 while the ball climbs from 64 to
  // 140, which is the release. By 0.82 both are back within a few units of each other for the
  // catch.
  return keyframes(phase, [
    [0, ready],
    [0.3, key(leaning(52, -18, 28), vec3(13, -12, 26), yz(-12, 30), 1)],
    [0.48, key(leaning(105, 0, -2), vec3(10, 48, 30), yz(64, 34), 0.8, onToes)],
    [0.62, key(stood, vec3(10, 48, 30), yz(140, 60), 0.3)],
    [0.82, key(stood, vec3(13, 26, 32), yz(30, 36), 0.4)],
    [1, ready],
  ]);
};

/** From high at the left to low at the right. */
export const medballRotationalThrowPose: PoseGenerator = (phase, body) => {
  const { pelvis, up } = leaning(98 - 8 * phase, 0, 8 * phase);
  // Measured from the pelvis, which sinks by 8, so the ball falls from 98 + 52 = 150 to 90 + 14 =
  // 104. The hands are then set 11 to either side of it, 1 less than its radius, to look pressed
  // against it.
  const ballAt = add(pelvis, lerp3(vec3(36, 52, 26), vec3(-28, 14, 20), eased(phase)));
  return {
    pelvis,
    up,
    twist: lerp(40, -40, phase),
    load: phase,
    ...planted(body.stance + 6, 0, 0.3),
    hand: around(ballAt, BALL_RADIUS - 1, 0, -2),
    elbowPole: mirrored(0.4, -0.6, -0.2),
    gear: [ball(ballAt, BALL_RADIUS)],
  };
};
