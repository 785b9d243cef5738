/*
 * Paints the figure and its gear from back to front by sorting. Limbs, torso, head and gear each
 * become a depth with a delayed paint call; nothing is drawn until all of them are collected and
 * sorted. Depth grows towards the camera, and small offsets settle which of two touching pieces
 * lies on top.
 */
import type { GearItem } from '@/animation/figure/gear';
import { SIDE_FACTOR, SIDES, type Side } from '@/animation/figure/sides';
import { type Skeleton, sideJoints } from '@/animation/figure/skeleton';
import { type Vec3, vec3 } from '@/animation/figure/vectors';
import { centroid, type DrawContext } from './brush';
import { BONES, type Bone, drawBone, drawHand, drawHead, drawShoe, drawTorsoHull } from './drawBody';
import { drawGear } from './drawGear';
import type { MuscleBelly } from './muscleBellies';
import { isOfRearLeg } from './paintSideView';

type Piece = readonly [depth: number, paint: () => void];

/**
 * Far beyond the depths of a figure's scale, so gear with this value stays behind the body
 * wherever the camera stands.
 */
const BEHIND_ALL = -10_000;
const OVER_ALL = 10_000;

/** For any camera but the side's: every piece has a depth, and the nearest is painted last. */
export function paintDepthSorted(
  draw: DrawContext,
  skeleton: Skeleton,
  gear: readonly GearItem[],
  bellies: readonly MuscleBelly[],
): void {
  // One depth stands for the whole piece, that of the middle of its points.
  const depthOf = (...points: Vec3[]) => draw.cam.near(centroid(points));
  const limbPieces = (side: Side): Piece[] => {
    const limbs = sideJoints(skeleton, side);
    // The copies for the rear leg are dropped, as they would repeat the left quad and calf.
    const own = bellies.filter((belly) => belly.side === SIDE_FACTOR[side] && !isOfRearLeg(belly));
    // `nearer` lifts a bone over its neighbour: at equal depths of 20 the thigh sorts as 20.5 and
    // covers the shin.
    const bone = (name: Bone, nearer = 0): Piece => [
      depthOf(limbs[BONES[name].from], limbs[BONES[name].to]) + nearer,
      () => drawBone(draw, limbs, name, own),
    ];
    return [
      bone('shin'),
      [depthOf(limbs.heel, limbs.toe) + 0.3, () => drawShoe(draw, limbs)],
      bone('thigh', 0.5),
      bone('uarm'),
      bone('farm'),
      [depthOf(limbs.hand) + 1, () => drawHand(draw, limbs.hand)],
    ];
  };
  const gearPieces = (item: GearItem): Piece[] => {
    const piece = (depth: number, side?: Side): Piece => [depth, () => drawGear(draw, item, skeleton, false, side)];
    switch (item.type) {
      // One piece per hand, so that the body can come between the two.
      case 'dumbbells':
        return SIDES.map((side) => piece(depthOf(skeleton[`hand${side}`]) + 1.5, side));
      // Each bar is sorted by its own middle, as one may be behind the figure while the other is
      // in front.
      case 'dipbars':
        return SIDES.map((side) =>
          piece(depthOf(vec3(SIDE_FACTOR[side] * item.x, item.y, (item.z0 + item.z1) / 2)) - 0.5, side),
        );
      case 'mat':
      case 'bench':
      case 'slab':
      case 'stack':
        return [piece(BEHIND_ALL)];
      case 'pullbar':
        return [piece(OVER_ALL)];
      case 'barbell':
      case 'plate':
        return [piece(depthOf(item.c) + 2)];
      case 'dumbbell':
      case 'wheel':
      case 'handle':
        return [piece(depthOf(item.c) + 1.5)];
      case 'kettlebell':
      case 'ball':
        return [piece(depthOf(item.c) + 1.2)];
      case 'pad':
        return [piece(depthOf(item.c))];
      case 'cable':
        return [piece(depthOf(item.from, item.to) - 0.5)];
      case 'rope':
        return [piece(depthOf(item.a, item.b) - 0.5)];
      // Takes the farther end and 20 more: ends at 10 and 40 give -10, which keeps a long beam
      // from covering the body.
      case 'beam':
        return [piece(Math.min(depthOf(item.a), depthOf(item.b)) - 20)];
    }
  };
  const pieces: Piece[] = [
    ...SIDES.flatMap(limbPieces),
    [depthOf(skeleton.pelvis, skeleton.chest) - 1, () => drawTorsoHull(draw, skeleton, bellies)],
    [depthOf(skeleton.neck, skeleton.head) - 0.5, () => drawHead(draw, skeleton)],
    ...gear.flatMap(gearPieces),
  ];
  // The sort is stable, so pieces of equal depth, such as a mat and a bench, keep the order of the
  // gear list.
  for (const [, paintPiece] of pieces.sort(([a], [b]) => a - b)) paintPiece();
}
