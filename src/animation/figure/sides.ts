import { shift, type Vec3, vec3 } from './vectors';

export type Side = 'L' | 'R';
export type Sides<T> = Readonly<Record<Side, T>>;

export const SIDES: readonly Side[] = ['L', 'R'];
export const SIDE_FACTOR: Sides<number> = { L: 1, R: -1 };

/** One expression in the side factor, +1 for the left and -1 for the right, gives both. */
export function bothSides<T>(of: (side: number) => T): Sides<T> {
  return { L: of(1), R: of(-1) };
}

/** The left side's items, then the right side's. */
export function onBothSides<T>(of: (side: number) => readonly T[]): T[] {
  return [...of(1), ...of(-1)];
}

export const ofSide = <T>(pair: Sides<T>, side: number): T => (side > 0 ? pair.L : pair.R);

/** The left side's point or direction, and its mirror image. */
export const mirrored = (x: number, y: number, z: number): Sides<Vec3> => bothSides((side) => vec3(side * x, y, z));

/** A point on each side of `centre`. */
export const around = (centre: Vec3, x: number, y = 0, z = 0): Sides<Vec3> =>
  bothSides((side) => shift(centre, side * x, y, z));

export const shiftBoth = (pair: Sides<Vec3>, y: number, z: number): Sides<Vec3> => ({
  L: shift(pair.L, 0, y, z),
  R: shift(pair.R, 0, y, z),
});
