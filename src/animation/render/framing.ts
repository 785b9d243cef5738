/*
 * Finds the crop that keeps a technique's shot in view. Each phase to be checked is posed, solved
 * into a skeleton and turned into world points with margins; the shot's camera projects them, and
 * the box around the results gives the centre and height. Because the box covers all sampled
 * phases at once, a shot gets one framing rather than one that moves with the figure.
 */
import { BODY_DIMENSIONS } from '@/animation/figure/dimensions';
import {
  BARBELL_PLATE_RADIUS,
  type GearItem,
  slabCorners,
  WEIGHT_STACK,
  weightStackLayout,
} from '@/animation/figure/gear';
import { around, SIDES } from '@/animation/figure/sides';
import { type Joint, solveSkeleton } from '@/animation/figure/skeleton';
import { ORIGIN, type Vec3, vec3, yz } from '@/animation/figure/vectors';
import type { CueShot, TechniqueSpec } from '@/animation/technique/techniqueSpec';
import { cameraFor, isSideView } from './camera';

/** The point of the picture at the canvas's centre, and how many units fill its height. */
export interface Framing {
  readonly cx: number;
  readonly cy: number;
  readonly h: number;
}

/**
 * The margin is added after projection, so it is in picture units and is not foreshortened.
 */
type Extent = readonly [point: Vec3, margin: number];

const FRAMING_JOINTS: readonly Joint[] = [
  'pelvis',
  'chest',
  'neck',
  'head',
  ...SIDES.flatMap((side) =>
    (['hip', 'knee', 'ankle', 'toe', 'shoulder', 'elbow', 'hand'] as const).map((joint) => `${joint}${side}` as const),
  ),
];
/**
 * A focused shot of a movement that does not cycle is held only for the later phases, which lets
 * the crop be tighter; phases given by the shot itself take precedence.
 */
const NEAR_THE_PEAK = [0.6, 0.8, 1];
const ALL_THE_WAY = [0, 0.125, 0.25, 0.375, 0.5, 0.625, 0.75, 0.875, 1];
/**
 * The box stays centred, so the extra 18% falls as 9% on either side.
 */
const AIR = 1.18;

/** Holds the shot's joints, or the whole figure with its gear, at every phase that matters to the shot. */
export function frameShot(spec: TechniqueSpec, shot: CueShot, aspect: number): Framing {
  const { proj } = cameraFor(spec, shot);
  const phases = shot.phases ?? (shot.focus && !spec.cyclic ? NEAR_THE_PEAK : ALL_THE_WAY);
  const extents = phases.flatMap((phase): Extent[] => {
    const pose = spec.pose(phase, BODY_DIMENSIONS);
    const skeleton = solveSkeleton(pose);
    // The head keeps its own margin, its size plus 4, whatever margin the caller asks for.
    const ofJoints = (joints: readonly Joint[], margin: number) =>
      joints.map((joint): Extent => [skeleton[joint], joint === 'head' ? BODY_DIMENSIONS.head + 4 : margin]);
    // With a focus the gear and the floor point are left out, since they would widen a close-up.
    if (shot.focus) return ofJoints(shot.focus, 14);
    return [
      ...ofJoints(FRAMING_JOINTS, 12),
      ...pose.gear.flatMap((item) => gearExtents(item, isSideView(spec, shot))),
      [ORIGIN, 6],
    ];
  });
  const span = (axis: 'x' | 'y') => {
    // A point projected to 40 with margin 12 contributes the edges 28 and 52.
    const edges = extents.flatMap(([point, margin]) => [proj(point)[axis] - margin, proj(point)[axis] + margin]);
    const [from, to] = [Math.min(...edges), Math.max(...edges)];
    return { middle: (from + to) / 2, size: to - from };
  };
  const [across, down] = [span('x'), span('y')];
  // Width is converted to height through the aspect. A box 100 wide and 150 high at aspect 0.5
  // needs max(150, 177, 236) = 236, so the width decides. The floor of 70 or 150 stops a small box
  // from being magnified too far.
  return {
    cx: across.middle,
    cy: down.middle,
    h: Math.max(shot.focus ? 70 : 150, AIR * down.size, (AIR * across.size) / aspect),
  };
}

function gearExtents(item: GearItem, fromSide: boolean): Extent[] {
  const within = (margin: number, ...points: Vec3[]) => points.map((point): Extent => [point, margin]);
  const across = (centre: Vec3, half: number) => Object.values(around(centre, half));
  switch (item.type) {
    case 'barbell':
      return within((item.r ?? BARBELL_PLATE_RADIUS) + 1, item.c);
    case 'bench':
      return within(3, yz(item.y, item.z0), yz(item.y, item.z1), yz(0, item.z0));
    case 'slab':
      return within(3, ...slabCorners(item));
    case 'pullbar':
      // The ends, 60 to either side, count only when the camera is not at the side.
      return [...within(8, yz(item.y, 0)), ...(fromSide ? [] : within(4, ...across(yz(item.y, 0), 60)))];
    case 'dipbars':
      return within(4, ...across(yz(item.y, item.z0), item.x), ...across(yz(item.y, item.z1), item.x));
    case 'kettlebell':
      return within(20, item.c);
    case 'dumbbell':
      return within(14, item.c);
    case 'wheel':
      return within(item.r + 4, item.c);
    case 'cable':
      return [
        [item.from, 6],
        [item.to, 4],
      ];
    case 'handle':
      return within(4, ...across(item.c, item.half));
    case 'pad':
      return within(item.r + 2, ...across(item.c, item.w));
    case 'beam':
      return within(3, item.a, item.b);
    case 'plate':
      return within(item.r + 2, item.c);
    case 'ball':
      return within(item.r + 3, item.c);
    case 'rope':
      return [
        [item.a, 4],
        [item.b, (item.amp ?? 0) + 4],
      ];
    case 'stack':
      return [item.z - WEIGHT_STACK.halfZ, item.z + WEIGHT_STACK.halfZ].flatMap((z) =>
        within(3, vec3(item.x, 0, z), vec3(item.x, weightStackLayout(item).rodTop, z)),
      );
    // The pair of dumbbells goes with the hands, which are framed already; a mat does not widen
    // the picture.
    case 'dumbbells':
    case 'mat':
      return [];
  }
}
