/*
 * Paints the figure seen from its right side without measuring depth. The sequence of calls is the
 * depth order: far limbs, trunk and head, near leg, near arm, with gear slotted in between by
 * layer. Moving a call therefore changes what covers what.
 */
import { BODY_DIMENSIONS } from '@/animation/figure/dimensions';
import type { GearItem } from '@/animation/figure/gear';
import { type Skeleton, sideJoints } from '@/animation/figure/skeleton';
import { type DrawContext, outlined } from './brush';
import { BODY_PALETTE, drawBone, drawHand, drawHead, drawHipFromSide, drawShoe, drawTrunkFromSide } from './drawBody';
import { drawGear } from './drawGear';
import type { MuscleBelly } from './muscleBellies';

export const isOfRearLeg = ({ key }: MuscleBelly): boolean => key === 'quadRear' || key === 'calfRear';

/** In a fixed order from far to near: the left limbs are dark silhouettes, the right ones lie over the trunk. */
export function paintSideView(
  draw: DrawContext,
  skeleton: Skeleton,
  gear: readonly GearItem[],
  bellies: readonly MuscleBelly[],
): void {
  const [far, near] = [sideJoints(skeleton, 'L'), sideJoints(skeleton, 'R')];
  // Keeps the right side (-1) and the abdomen (0); the left side's bellies would lie behind the
  // body.
  const nearBellies = bellies.filter(({ side }) => side <= 0).map(inProfile);
  const rearBellies = bellies.filter(isOfRearLeg);
  const shadow = outlined(BODY_PALETTE.far, BODY_PALETTE.far);
  // The far leg gets a distinct rim only when it has muscles to show; otherwise it is as plain as
  // the far arm.
  const farLeg = rearBellies.length > 0 ? outlined(BODY_PALETTE.far, BODY_PALETTE.farRim) : shadow;
  const drawLayer = (layer: GearLayer) => {
    // Within a layer the gear keeps its order in the list.
    for (const item of gear) if (layerOf(item) === layer) drawGear(draw, item, skeleton, true);
  };

  drawBone(draw, far, 'uarm', [], shadow);
  drawBone(draw, far, 'farm', [], shadow);
  drawBone(draw, far, 'shin', rearBellies, farLeg);
  drawShoe(draw, far, true);
  drawBone(draw, far, 'thigh', rearBellies, farLeg);
  drawLayer('behind the trunk');
  drawTrunkFromSide(draw, skeleton, nearBellies);
  drawHead(draw, skeleton);
  drawLayer('behind the leg');
  drawBone(draw, near, 'shin', nearBellies);
  drawShoe(draw, near);
  drawBone(draw, near, 'thigh', nearBellies);
  // Comes after the thigh so that the hip covers the thigh's upper end.
  drawHipFromSide(draw, skeleton);
  drawLayer('behind the arm');
  drawBone(draw, near, 'uarm', nearBellies);
  drawBone(draw, near, 'farm', nearBellies);
  drawLayer('in front');
  // Last of all, so that the hand closes over the gear it holds.
  drawHand(draw, near.hand);
}

/** The chest's belly runs across the body and from the side would be a dot under the arm: it is laid along the ribs. */
function inProfile(belly: MuscleBelly): MuscleBelly {
  // On an axis 10 long, a start of -1.3 lies 13 before its first point, so the belly spans 23
  // instead of 10. The copy leaves the caller's belly unchanged.
  return belly.key === 'pec' ? { ...belly, f0: -1.3, r: 0.9 * BODY_DIMENSIONS.chestF } : belly;
}

type GearLayer = 'behind the trunk' | 'behind the leg' | 'behind the arm' | 'in front';

function layerOf(item: GearItem): GearLayer {
  switch (item.type) {
    case 'beam':
      return item.near ? 'in front' : 'behind the trunk';
    case 'plate':
      // Positive x is the left, far side; a plate at exactly 0 counts as in front.
      return item.c.x > 0 ? 'behind the trunk' : 'in front';
    case 'bench':
    case 'slab':
    case 'stack':
    case 'mat':
      return 'behind the trunk';
    case 'kettlebell':
    case 'ball':
      return 'behind the leg';
    case 'dipbars':
    case 'rope':
    case 'pad':
    case 'cable':
      return 'behind the arm';
    case 'barbell':
    case 'dumbbells':
    case 'dumbbell':
    case 'wheel':
    case 'handle':
    case 'pullbar':
      return 'in front';
  }
}
