import type { Dimensions } from '@/animation/figure/dimensions';
import { tiltedUp } from '@/animation/figure/directions';
import type { PoseSpec } from '@/animation/figure/poseSpec';
import { around, bothSides, mirrored, ofSide, SIDES, type Side, type Sides, shiftBoth } from '@/animation/figure/sides';
import { defaultToe, limbNormal } from '@/animation/figure/skeleton';
import { direction, lerp, lerp3, shift, smoothStep, type Vec3, yz } from '@/animation/figure/vectors';
import { shoulderPoint } from './stances';

type Key = readonly [time: number, pose: PoseSpec];

/**
 * Every stretch between two keys is eased, so the figure stops for a moment at each. All keys carry the same gear in
 * the same order.
 */
export function keyframes(phase: number, [first, ...later]: readonly [Key, ...Key[]]): PoseSpec {
  let [fromTime, from] = first;
  if (phase <= fromTime) return from;
  for (const [time, pose] of later) {
    if (phase <= time) return mixPose(from, pose, smoothStep(fromTime, time, phase));
    [fromTime, from] = [time, pose];
  }
  return from;
}

function mixPose(a: PoseSpec, b: PoseSpec, t: number): PoseSpec {
  const upperUp = (pose: PoseSpec) => pose.upperUp ?? pose.up;
  const headUp = (pose: PoseSpec) => pose.headUp ?? upperUp(pose);
  const toeOf = (pose: PoseSpec, side: Side) => pose.toe?.[side] ?? defaultToe(pose.ankle[side]);
  const toes = SIDES.filter((side) => a.toe?.[side] || b.toe?.[side]).map((side) => [
    side,
    lerp3(toeOf(a, side), toeOf(b, side), t),
  ]);
  return {
    ...mixDeep(a, b, t),
    ...(toes.length > 0 && { toe: Object.fromEntries(toes) }),
    ...((a.upperUp || b.upperUp) && { upperUp: lerp3(upperUp(a), upperUp(b), t) }),
    ...((a.headUp || b.headUp) && { headUp: lerp3(headUp(a), headUp(b), t) }),
  };
}

/** Mixes the numbers wherever they lie; what `b` lacks stays as in `a`, and anything else flips half-way. */
export function mixDeep<T>(a: T, b: T, t: number): T;
export function mixDeep(a: unknown, b: unknown, t: number): unknown {
  if (typeof a === 'number' && typeof b === 'number') return lerp(a, b, t);
  if (Array.isArray(a) && Array.isArray(b)) return a.map((item, index) => mixDeep(item, b[index], t));
  if (a && b && typeof a === 'object' && typeof b === 'object') {
    return Object.fromEntries(
      Object.entries(a).map(([key, value]) => [key, key in b ? mixDeep(value, Reflect.get(b, key), t) : value]),
    );
  }
  return t < 0.5 ? a : b;
}

interface Sketch
  extends Pick<PoseSpec, 'pelvis' | 'up' | 'load' | 'ankle' | 'toe'>,
    Partial<Pick<PoseSpec, 'kneePole' | 'elbowPole' | 'gear'>> {
  readonly arms: (shoulders: Vec3) => Sides<Vec3>;
}

/** A key whose hands are placed from its shoulders, with the usual poles. */
export function withArms(body: Dimensions, { arms, ...sketch }: Sketch): PoseSpec {
  const shoulders = shoulderPoint(sketch.pelvis, sketch.up, body);
  const hand = arms(shoulders);
  // Down and to the back of the arm wherever it points: a fixed pole would flip the elbow as the arm swings past it.
  const elbowPole = bothSides((side) => shift(limbNormal(ofSide(hand, side), shoulders), side * 0.5, -0.6, 0));
  return { kneePole: mirrored(0.25, 0, 1), elbowPole, gear: [], ...sketch, hand };
}

/** For `withArms`: the hands at this offset from the shoulders' middle. */
export const reaching = (x: number, y: number, z: number) => (shoulders: Vec3) => around(shoulders, x, y, z);

export const leaning = (y: number, z: number, lean = 0) => ({ pelvis: yz(y, z), up: tiltedUp(lean) });

/** While the feet jump between squat and plank the hips rise, or the knees would go through the floor. */
export function withHops(
  pose: PoseSpec,
  phase: number,
  body: Dimensions,
  ...hops: readonly (readonly [from: number, to: number])[]
): PoseSpec {
  const hop = hops.find(([from, to]) => from < phase && phase < to);
  if (!hop) return pose;
  const height = Math.sin(Math.PI * smoothStep(...hop, phase));
  const pelvis = shift(pose.pelvis, 0, 20 * height, 0);
  const ankle = shiftBoth(pose.ankle, 10 * height, 0);
  const toe = (side: Side) => shift(pose.toe?.[side] ?? defaultToe(pose.ankle[side]), 0, 10 * height, 0);
  return {
    ...pose,
    pelvis,
    up: direction(pelvis, shoulderPoint(pose.pelvis, pose.up, body)),
    ankle,
    toe: { L: toe('L'), R: toe('R') },
  };
}
