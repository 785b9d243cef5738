/**
 * What a drawing is made of. It lives in a square of 256 units, x to the right and y downward, and nothing in it is
 * filled. Points are written as in SVG, "x,y x,y", and a slash lifts the pen: "10,10 20,20 / 30,30 40,40".
 */

export type Layer =
  | 'illu-body'
  | 'illu-equipment'
  | 'illu-support'
  | 'illu-ground'
  | 'illu-ghost'
  | 'illu-placeholder-frame'
  | 'illu-placeholder-figure';

export type IlluElement = { readonly layer: Layer } & (
  | { readonly kind: 'path'; readonly d: string }
  | { readonly kind: 'circle'; readonly cx: number; readonly cy: number; readonly r: number }
  | { readonly kind: 'square'; readonly x: number; readonly y: number; readonly side: number; readonly r: number }
);

/** Painted in this order. */
export type Drawing = readonly IlluElement[];

type Point = readonly [x: number, y: number];

export const CENTER_X = 128;

function polylinePath(...points: readonly Point[]): string {
  return points.map(([x, y], index) => `${index === 0 ? 'M' : 'L'} ${x} ${y}`).join(' ');
}

function quadPath([x0, y0]: Point, [x1, y1]: Point, [x2, y2]: Point): string {
  return `M ${x0} ${y0} Q ${x1} ${y1} ${x2} ${y2}`;
}

export function strokes(layer: Layer, text: string): Drawing {
  return text.split('/').map((stroke) => ({ layer, kind: 'path', d: polylinePath(...readPoints(stroke)) }));
}

export function circle(layer: Layer, cx: number, cy: number, r: number): Drawing {
  return [{ layer, kind: 'circle', cx, cy, r }];
}

/** A curved piece of equipment: from the first point, drawn towards the second, to the third. */
export function curve(start: Point, control: Point, end: Point): Drawing {
  return [{ layer: 'illu-equipment', kind: 'path', d: quadPath(start, control, end) }];
}

export const support = (text: string): Drawing => strokes('illu-support', text);
export const equipment = (text: string): Drawing => strokes('illu-equipment', text);
export const ghost = (text: string): Drawing => strokes('illu-ghost', text);

/** A ball, a roller or a plate without its bar. */
export const disc = (cx: number, cy: number, r: number): Drawing => circle('illu-equipment', cx, cy, r);

/** The strokes and their mirror image: one side of a front view gives both. */
export function both(text: string): string {
  return `${text} / ${text.replace(/(\d+),/g, (_, x: string) => `${2 * CENTER_X - Number(x)},`)}`;
}

export function readPoints(text: string): Point[] {
  return Array.from(text.matchAll(/(\d+),(\d+)/g), ([, x, y]) => [Number(x), Number(y)]);
}
