/*
 * Paints weights and round equipment: barbell, dumbbells, kettlebell, wheel, plate and ball.
 * Several of them change shape with the view, becoming discs when seen end-on and bars or slabs
 * when seen from elsewhere. Parts are layered by call order, so hubs come last and cover what lies
 * under them.
 */
import { TURN, tiltedUp } from '@/animation/figure/directions';
import { BARBELL_PLATE_RADIUS, type Gear } from '@/animation/figure/gear';
import { around, type Side } from '@/animation/figure/sides';
import { limbNormal, type Skeleton, sideJoints } from '@/animation/figure/skeleton';
import { AXIS_Y, along, dot, length, normalize, shift, type Vec3, vec3 } from '@/animation/figure/vectors';
import {
  type DrawContext,
  drawCapsule,
  drawDisc,
  drawLine,
  drawShape,
  outlined,
  type Paint,
  type Pen,
  paint,
  polyline,
  sample,
} from './brush';
import { perpendicular } from './camera';

export const STEEL = 'rgba(210,218,240,0.9)';
export const HUB = '#dfe5f5';
const METAL_EDGE = 'rgba(200,210,235,0.85)';
export const metal = (opacity: number): string => `rgba(154,166,198,${opacity})`;

export function drawAxle(draw: DrawContext, centre: Vec3, half: number, pen: Pen): void {
  drawLine(draw, Object.values(around(centre, half)), pen);
}

export function drawBarbell(
  draw: DrawContext,
  { c, r = BARBELL_PLATE_RADIUS }: Gear<'barbell'>,
  fromSide: boolean,
): void {
  if (fromSide) {
    drawPlateDisc(draw, c, r, 0.3);
    return;
  }
  drawAxle(draw, c, 56, [STEEL, 2.4]);
  draw.ctx.fillStyle = metal(0.35);
  // The plates are upright rectangles of the picture, 7 wide and 2r high, and do not tilt with the
  // camera.
  for (const { x, y } of Object.values(around(c, 46)).map(draw.cam.proj)) draw.ctx.fillRect(x - 3.5, y - r, 7, 2 * r);
}

function drawPlateDisc(draw: DrawContext, centre: Vec3, radius: number, opacity: number): void {
  const pen: Pen = ['rgba(200,210,235,0.75)', 2];
  drawDisc(draw, centre, radius, { fill: metal(opacity), pen });
  drawDisc(draw, centre, 0.7 * radius, { pen });
  drawDisc(draw, centre, 0.14 * radius, { fill: HUB });
}

export function drawDumbbell(draw: DrawContext, centre: Vec3, axis: Vec3): void {
  const { cam } = draw;
  // For an axis of length 1 this means within about 37 degrees of the line of sight. Past this
  // test its projection is at least 0.6 long, so it gives a steady direction below.
  if (Math.abs(dot(axis, cam.c)) > 0.8) {
    // Larger than the hand, which is painted over it.
    drawPlateDisc(draw, centre, 9.5, 0.55);
    return;
  }
  drawLine(draw, [along(centre, axis, 9), along(centre, axis, -9)], [STEEL, 2.2]);
  const lengthwise = normalize(cam.proj(axis));
  // The heads are 4 by 13 around ±8. Seen square-on they span 6 to 10 and hide the handle's ends
  // at 9.
  for (const end of [8, -8]) {
    const corner = (far: number, aside: number) =>
      along(cam.proj(along(centre, axis, end)), lengthwise, far, perpendicular(lengthwise), aside);
    drawShape(draw, [corner(-2, -6.5), corner(2, -6.5), corner(2, 6.5), corner(-2, 6.5)], {
      fill: metal(0.6),
      pen: [METAL_EDGE, 1],
    });
  }
}

export function drawHandDumbbell(
  draw: DrawContext,
  { axis, only }: Gear<'dumbbells'>,
  skeleton: Skeleton,
  side: Side,
): void {
  if (only && only !== side) return;
  const { elbow, hand } = sideJoints(skeleton, side);
  // A neutral grip has no fixed axis; it follows the forearm from elbow to hand.
  drawDumbbell(draw, hand, axis === 'neutral' ? limbNormal(elbow, hand) : axis);
}

export function drawKettlebell(draw: DrawContext, { c, up = AXIS_Y }: Gear<'kettlebell'>): void {
  const { ctx, cam } = draw;
  const radius = 10.5;
  // When up points nearly at the viewer its projection is too short to use, so the handle goes to
  // the top of the picture.
  const towardsHandle = length(cam.proj(up)) > 0.2 ? normalize(cam.proj(up)) : vec3(0, -1, 0);
  const onHandle = (side: number, rise: number) =>
    along(cam.proj(c), towardsHandle, 0.55 * radius + rise, perpendicular(towardsHandle), side * 0.72 * radius);
  // The handle's feet lie about 9.5 from the centre, inside the body's radius of 10.5, so the disc
  // painted last hides them. The curve climbs three quarters of 13, which puts its top about 5
  // above the body.
  const [from, leaving, arriving, to] = [onHandle(1, 0), onHandle(1, 13), onHandle(-1, 13), onHandle(-1, 0)];
  polyline(draw, [from]);
  ctx.bezierCurveTo(leaving.x, leaving.y, arriving.x, arriving.y, to.x, to.y);
  paint(draw, { pen: [STEEL, 2.6] });
  drawDisc(draw, c, radius, { fill: metal(0.6), pen: [METAL_EDGE, 1.6] });
}

export function drawWheel(draw: DrawContext, { c, r }: Gear<'wheel'>): void {
  drawAxle(draw, c, 11, [STEEL, 2.4]);
  drawRim(draw, c, r, 24, { fill: metal(0.55), pen: [METAL_EDGE, 2] });
  drawDisc(draw, c, 0.18 * r, { fill: HUB });
}

export function drawPlate(draw: DrawContext, { c, r }: Gear<'plate'>): void {
  // The plate lies in the y–z plane, so its visible half width is r times |c.x|. With r at 20 it
  // counts as edge-on below 0.175, and a capsule of fixed thickness keeps it from thinning to a
  // line.
  const isEdgeOn = r * Math.abs(draw.cam.c.x) < 3.5;
  if (isEdgeOn) {
    drawCapsule(draw, shift(c, 0, r, 0), shift(c, 0, -r, 0), 3.5, 3.5, outlined(metal(0.55), METAL_EDGE));
    return;
  }
  drawRim(draw, c, r, 28, { fill: metal(0.32), pen: [METAL_EDGE, 2] });
  drawRim(draw, c, 0.68 * r, 28, { pen: [METAL_EDGE, 1.2] });
  drawDisc(draw, c, 0.16 * r, { fill: HUB });
}

/** A circle of the y–z plane. */
function drawRim(draw: DrawContext, centre: Vec3, radius: number, corners: number, look: Paint): void {
  drawShape(
    draw,
    sample(corners + 1, (share) => draw.cam.proj(along(centre, tiltedUp(360 * share), radius))),
    look,
  );
}

export function drawBall(draw: DrawContext, { c, r }: Gear<'ball'>): void {
  drawDisc(draw, c, r, { fill: '#39445f', pen: ['#8d97b3', 1.6] });
  const { x, y } = draw.cam.proj(c);
  draw.ctx.beginPath();
  // The seam is a fixed ellipse of the picture and looks the same from any camera.
  draw.ctx.ellipse(x, y, 0.35 * r, r, 0, 0, TURN);
  paint(draw, { pen: ['rgba(141,151,179,0.7)', 1] });
}
