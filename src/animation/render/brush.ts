import { TURN } from '@/animation/figure/directions';
import {
  AXIS_X,
  add,
  along,
  atX,
  dot,
  lerp3,
  normalize,
  ORIGIN,
  scale,
  sub,
  type Vec3,
  vec3,
  yz,
} from '@/animation/figure/vectors';
import type { TechniqueSpec } from '@/animation/technique/techniqueSpec';
import type { Camera } from './camera';

/** The stage is dark in every theme, like a video, so the colours of the canvas are its own and no tokens. */
export interface DrawContext {
  readonly ctx: CanvasRenderingContext2D;
  readonly cam: Camera;
  /** One CSS pixel in the picture's units: lines keep their width at any zoom. */
  readonly PX: number;
  readonly dpr: number;
  readonly spec: TechniqueSpec;
  /** The effort of the moment. */
  readonly load: number;
}

/** A colour and a width in CSS pixels. */
export type Pen = readonly [colour: string, width: number];

export interface Paint {
  readonly fill?: string;
  readonly pen?: Pen;
}

export const GEAR_EDGE = '#4a5677';
export const BLOCK_COLOURS = ['#252e47', '#1a2135'] as const;

/** Paints the path that has been laid. */
export function paint({ ctx, PX }: DrawContext, { fill, pen }: Paint): void {
  if (fill) {
    ctx.fillStyle = fill;
    ctx.fill();
  }
  if (pen) {
    ctx.strokeStyle = pen[0];
    ctx.lineWidth = pen[1] * PX;
    ctx.stroke();
  }
}

/** Through points of the picture. */
export function polyline({ ctx }: DrawContext, points: readonly Vec3[]): void {
  ctx.beginPath();
  for (const { x, y } of points) ctx.lineTo(x, y);
}

export function drawLine(draw: DrawContext, points: readonly Vec3[], pen: Pen): void {
  polyline(draw, points.map(draw.cam.proj));
  paint(draw, { pen });
}

export function drawShape(draw: DrawContext, picturePoints: readonly Vec3[], look: Paint): void {
  polyline(draw, picturePoints);
  draw.ctx.closePath();
  paint(draw, look);
}

export function drawPolygon(draw: DrawContext, points: readonly Vec3[], fill: string): void {
  drawShape(draw, points.map(draw.cam.proj), { fill, pen: [GEAR_EDGE, 1.1] });
}

export function drawDisc(draw: DrawContext, centre: Vec3, radius: number, look: Paint): void {
  const { x, y } = draw.cam.proj(centre);
  draw.ctx.beginPath();
  draw.ctx.arc(x, y, radius, 0, TURN);
  paint(draw, look);
}

export function drawCapsule(
  draw: DrawContext,
  from: Vec3,
  to: Vec3,
  fromRadius: number,
  toRadius: number,
  look: Paint,
): void {
  const { ctx, cam } = draw;
  const [a, b] = [cam.proj(from), cam.proj(to)];
  const heading = Math.atan2(b.y - a.y, b.x - a.x);
  ctx.beginPath();
  ctx.arc(b.x, b.y, toRadius, heading - TURN / 4, heading + TURN / 4);
  ctx.arc(a.x, a.y, fromRadius, heading + TURN / 4, heading + (3 * TURN) / 4);
  ctx.closePath();
  paint(draw, look);
}

export const outlined = (fill: string, outline: string): Paint => ({ fill, pen: [outline, 1.2] });

/** A polygon of the y–z plane drawn out along x; only the faces turned to the viewer are painted. */
export function drawPrism(
  draw: DrawContext,
  polygon: readonly Vec3[],
  halfWidth: number,
  x0 = 0,
  [top, side]: readonly [string, string] = BLOCK_COLOURS,
): void {
  const face = (normal: Vec3, points: readonly Vec3[]) => {
    if (dot(normal, draw.cam.c) > 0.02) drawPolygon(draw, points, normal.y > 0.5 ? top : side);
  };
  const [right, left] = [x0 - halfWidth, x0 + halfWidth];
  face(
    vec3(-1, 0, 0),
    polygon.map((point) => atX(point, right)),
  );
  face(
    AXIS_X,
    polygon.map((point) => atX(point, left)),
  );
  const centre = centroid(polygon);
  polygon.forEach((a, index) => {
    const b = roundAbout(polygon, index + 1);
    const normal = normalize(yz(a.z - b.z, b.y - a.y));
    const isInward = dot(normal, sub(centre, lerp3(a, b, 0.5))) > 0;
    face(scale(normal, isInward ? -1 : 1), [atX(a, right), atX(b, right), atX(b, left), atX(a, left)]);
  });
}

/** Lays a closed curve through points of the picture. */
export function smoothClosedPath({ ctx }: DrawContext, points: readonly Vec3[]): void {
  ctx.beginPath();
  points.forEach((from, index) => {
    const to = roundAbout(points, index + 1);
    const leaving = along(from, sub(to, roundAbout(points, index - 1)), 1 / 6);
    const arriving = along(to, sub(roundAbout(points, index + 2), from), -1 / 6);
    if (index === 0) ctx.moveTo(from.x, from.y);
    ctx.bezierCurveTo(leaving.x, leaving.y, arriving.x, arriving.y, to.x, to.y);
  });
  ctx.closePath();
}

export const centroid = (points: readonly Vec3[]): Vec3 => scale(points.reduce(add), 1 / points.length);

export const roundAbout = (ring: readonly Vec3[], index: number): Vec3 => ring.at(index % ring.length) ?? ORIGIN;

/** `count` points, for shares of the way from 0 to 1. */
export function sample(count: number, pointAt: (share: number) => Vec3): Vec3[] {
  return Array.from({ length: count }, (_, index) => pointAt(index / (count - 1)));
}
