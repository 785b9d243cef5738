/*
 * Paints one piece of equipment, chosen by its type. Blocks, bars, ropes and the weight stack are
 * built here from brush strokes, while weights are handed on to their own painters. In the side
 * view many shapes become flat outlines, because their width runs along the line of sight; other
 * views get prisms and full-length bars. Radii and lengths are in scene units, but pen widths are
 * CSS pixels and do not grow with the zoom.
 */
import { cosDeg, forwardOf, sinDeg, TURN } from '@/animation/figure/directions';
import {
  benchBlock,
  type Gear,
  type GearItem,
  slabCorners,
  WEIGHT_STACK,
  weightStackLayout,
} from '@/animation/figure/gear';
import { around, SIDE_FACTOR, type Side } from '@/animation/figure/sides';
import type { Skeleton } from '@/animation/figure/skeleton';
import { along, lerp3, shift, sub, type Vec3, vec3, yz } from '@/animation/figure/vectors';
import {
  BLOCK_COLOURS,
  type DrawContext,
  drawCapsule,
  drawDisc,
  drawLine,
  drawPolygon,
  drawPrism,
  GEAR_EDGE,
  outlined,
  type Pen,
  sample,
} from './brush';
import {
  drawAxle,
  drawBall,
  drawBarbell,
  drawDumbbell,
  drawHandDumbbell,
  drawKettlebell,
  drawPlate,
  drawWheel,
  HUB,
  metal,
  STEEL,
} from './drawWeights';

const GEAR_METAL = '#2a3350';
const ROPE_TINT = 'rgba(214,190,140,0.95)';
const STACK_MOVING_PALETTE = ['#4a5780', '#3a4768'] as const;
const WIRE: Pen = ['rgba(210,218,240,0.7)', 1.2];
const POST_COLOUR = metal(0.55);

/** Of what comes in pairs, dumbbells and dip bars, only the one of `side` is drawn. */
export function drawGear(
  draw: DrawContext,
  item: GearItem,
  skeleton: Skeleton,
  fromSide: boolean,
  side: Side = 'R',
): void {
  switch (item.type) {
    case 'barbell':
      drawBarbell(draw, item, fromSide);
      break;
    case 'bench':
      drawBlock(draw, benchBlock(item), item.x, fromSide);
      break;
    case 'slab':
      drawBlock(draw, slabCorners(item), item.w, fromSide);
      break;
    case 'pullbar':
      drawPullBar(draw, yz(item.y, 0), fromSide);
      break;
    case 'dipbars':
      // The sign from SIDE_FACTOR places the bar on its side, so a pair takes two calls, one for
      // 'R' and one for 'L'.
      drawDipBar(draw, item, SIDE_FACTOR[side] * item.x);
      break;
    case 'kettlebell':
      drawKettlebell(draw, item);
      break;
    case 'dumbbell':
      drawDumbbell(draw, item.c, item.axis);
      break;
    case 'dumbbells':
      drawHandDumbbell(draw, item, skeleton, side);
      break;
    case 'wheel':
      drawWheel(draw, item);
      break;
    case 'cable':
      drawCable(draw, item);
      break;
    case 'handle':
      drawHandle(draw, item);
      break;
    case 'pad':
      drawPad(draw, item);
      break;
    case 'beam':
      drawCapsule(draw, item.a, item.b, 2.6, 2.6, outlined(GEAR_METAL, GEAR_EDGE));
      break;
    case 'plate':
      drawPlate(draw, item);
      break;
    case 'stack':
      drawWeightStack(draw, item, fromSide);
      break;
    case 'ball':
      drawBall(draw, item);
      break;
    case 'rope':
      drawLine(draw, ropePoints(item), [ROPE_TINT, item.kind === 'loop' ? 1.4 : 3]);
      break;
    case 'mat':
      drawMat(draw, fromSide);
      break;
    default:
      // Fails type checking when a gear type is added without a case here.
      item satisfies never;
  }
}

function drawBlock(draw: DrawContext, corners: readonly Vec3[], halfWidth: number, fromSide: boolean): void {
  if (fromSide) drawPolygon(draw, corners, BLOCK_COLOURS[1]);
  else drawPrism(draw, corners, halfWidth);
}

function drawMat(draw: DrawContext, fromSide: boolean): void {
  const [back, front, thickness] = [-95, 65, 1.5];
  if (fromSide) {
    draw.ctx.fillStyle = '#3558b8';
    // In the side view the scene's z is the picture's x, so the rectangle needs no projection.
    draw.ctx.fillRect(back, -thickness, front - back, thickness);
    return;
  }
  const corners = [yz(0, back), yz(0, front), yz(-thickness, front), yz(-thickness, back)];
  drawPrism(draw, corners, 34, 0, ['#1c2a52', '#3558b8']);
}

function drawPullBar(draw: DrawContext, centre: Vec3, fromSide: boolean): void {
  if (!fromSide) {
    drawAxle(draw, centre, 70, [STEEL, 3]);
    return;
  }
  // Seen end-on, the bar shrinks to the disc painted below, and a post rising 40 and leaning 6
  // back stands for its mounting.
  drawLine(draw, [centre, shift(centre, 0, 40, -6)], [POST_COLOUR, 3.2]);
  drawDisc(draw, centre, 3.2, { fill: HUB });
}

function drawDipBar(draw: DrawContext, { y, z0, z1 }: Gear<'dipbars'>, x: number): void {
  // The posts stand 3 in from the ends of the rail and reach down to height 0. The rail is drawn
  // after them and covers their tops.
  for (const z of [z0 + 3, z1 - 3]) drawLine(draw, [vec3(x, y, z), vec3(x, 0, z)], [POST_COLOUR, 3.2]);
  drawLine(draw, [vec3(x, y, z0), vec3(x, y, z1)], [STEEL, 3]);
}

function drawCable(draw: DrawContext, { from, to }: Gear<'cable'>): void {
  drawLine(draw, [from, to], WIRE);
  drawDisc(draw, from, 4.5, { fill: GEAR_METAL, pen: ['#8d97b3', 1.4] });
}

function drawHandle(draw: DrawContext, { c, half, kind }: Gear<'handle'>): void {
  drawAxle(draw, c, half, kind === 'rope' ? [ROPE_TINT, 3] : [STEEL, 2.4]);
  drawDisc(draw, c, 2.6, { fill: kind === 'rope' ? ROPE_TINT : HUB });
}

function drawPad(draw: DrawContext, { c, r, w }: Gear<'pad'>): void {
  const { L, R } = around(c, w);
  drawCapsule(draw, L, R, r, r, outlined('#39445f', '#56627f'));
}

/**
 * Turns a rope into points for a polyline. A climbing rope is straight from a to b; the other
 * kinds are sampled densely enough for the segments to look like a curve.
 */
function ropePoints({ kind, a, b, amp = 10, phase = 0 }: Gear<'rope'>): Vec3[] {
  switch (kind) {
    case 'climb':
      return [a, b];
    case 'wave':
      // Two and a half waves that die out towards the anchor.
      return sample(41, (share) => {
        // The swing is 0.2 of amp at a, swells to about 0.9 near share 0.43 and is 0 at b, so the
        // anchored end stays still.
        const envelope = 0.8 * Math.sin(Math.PI * Math.min(1, 1.15 * share)) + 0.2 * (1 - share);
        // Phase is in radians and is subtracted, so a growing phase sends the crests from a
        // towards b.
        return shift(lerp3(a, b, share), 0, amp * envelope * Math.sin(TURN * 2.5 * share - phase), 0);
      });
    case 'loop': {
      const reach = sub(b, a);
      // Share 0 lies 24 to one side of a, share 0.5 at b, and share 1 lies 24 to the other side.
      // The last term pushes the two halves apart by up to 6; without it they would fall on one
      // line in the side view, where x is lost.
      return sample(33, (share) =>
        along(
          shift(a, 24 * cosDeg(180 * share), 0, 0),
          reach,
          sinDeg(180 * share),
          forwardOf(reach),
          6 * sinDeg(360 * share),
        ),
      );
    }
  }
}

/**
 * Paints the stack from back to front: guide rods, resting plates, lifted plates, then the wire
 * and the top bar. The blocks would lose their solid look if the rods came after them.
 */
function drawWeightStack(draw: DrawContext, item: Gear<'stack'>, isFlat: boolean): void {
  const { halfX, halfZ, plate: plateHeight } = WEIGHT_STACK;
  const { rest, lifted, rodTop } = weightStackLayout(item);
  const point = (y: number, z: number) => vec3(item.x, y, item.z + z);
  const block = ([bottom, top]: readonly [number, number], colours: readonly [string, string], seam: string) => {
    const corners = [point(bottom, -halfZ), point(bottom, halfZ), point(top, halfZ), point(top, -halfZ)];
    if (!isFlat) {
      drawPrism(draw, corners, halfX, item.x, colours);
      return;
    }
    drawPolygon(draw, corners, colours[1]);
    // Seams separate the plates inside a block. From 0 to 20 with plates of 5 they fall at 5, 10
    // and 15; the margin of 0.5 keeps rounding from adding one on the top edge.
    for (let y = bottom + plateHeight; y < top - 0.5; y += plateHeight)
      drawLine(draw, [point(y, -halfZ), point(y, halfZ)], [seam, 0.8]);
  };
  for (const z of [4 - halfZ, halfZ - 4]) drawLine(draw, [point(0, z), point(rodTop, z)], [POST_COLOUR, 2]);
  block(rest, BLOCK_COLOURS, '#3a4561');
  block(lifted, STACK_MOVING_PALETTE, '#7d89aa');
  drawLine(draw, [point(lifted[1], 0), point(rodTop, 0)], WIRE);
  drawLine(draw, [point(rodTop, 1 - halfZ), point(rodTop, halfZ - 1)], [GEAR_EDGE, 3]);
}
