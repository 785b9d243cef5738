import type { Side } from './sides';
import { along, atX, direction, type Vec3, vec3, yz } from './vectors';

/** `c` is a centre, `r` a radius, `a` and `b` are ends, `t` is a thickness and `w` half a width along x. */
export type GearItem = Readonly<
  | { type: 'barbell'; c: Vec3; r?: number }
  | { type: 'bench'; x: number; y: number; z0: number; z1: number }
  | { type: 'slab'; a: Vec3; b: Vec3; t: number; w: number }
  | { type: 'pullbar'; y: number }
  | { type: 'dipbars'; x: number; y: number; z0: number; z1: number }
  | { type: 'kettlebell'; c: Vec3; up?: Vec3 }
  | { type: 'dumbbell'; c: Vec3; axis: Vec3 }
  | { type: 'dumbbells'; axis: Vec3 | 'neutral'; only?: Side }
  | { type: 'wheel'; c: Vec3; r: number }
  | { type: 'cable'; from: Vec3; to: Vec3 }
  | { type: 'handle'; c: Vec3; half: number; kind: 'bar' | 'rope' }
  | { type: 'pad'; c: Vec3; r: number; w: number }
  | { type: 'beam'; a: Vec3; b: Vec3; near?: boolean }
  | { type: 'plate'; c: Vec3; r: number }
  | { type: 'stack'; x: number; z: number; top: number; lift: number }
  | { type: 'ball'; c: Vec3; r: number }
  | { type: 'rope'; kind: 'climb' | 'wave' | 'loop'; a: Vec3; b: Vec3; amp?: number; phase?: number }
  | { type: 'mat' }
>;

export type Gear<Type extends GearItem['type']> = Extract<GearItem, { type: Type }>;

export const BARBELL_PLATE_RADIUS = 23;
export const WEIGHT_STACK = { plate: 6, halfZ: 12, halfX: 14, moving: 4, base: 5, rodAbove: 46 };
const STACK_TOP = 118;
const STACK_TRAVEL = 18;

export const MAT: GearItem = { type: 'mat' };

export const barbell = (c: Vec3, r?: number): GearItem => ({ type: 'barbell', c, ...(r !== undefined && { r }) });
export const dumbbell = (c: Vec3, axis: Vec3): GearItem => ({ type: 'dumbbell', c, axis });
export const dumbbells = (axis: Vec3 | 'neutral', only?: Side): GearItem => ({
  type: 'dumbbells',
  axis,
  ...(only && { only }),
});

/** Its handle points at the hand that holds it. */
export const kettlebell = (c: Vec3, hand: Vec3): GearItem => ({ type: 'kettlebell', c, up: direction(c, hand) });
export const ball = (c: Vec3, r: number): GearItem => ({ type: 'ball', c, r });
export const plate = (c: Vec3, r: number): GearItem => ({ type: 'plate', c, r });
export const wheel = (c: Vec3, r: number): GearItem => ({ type: 'wheel', c, r });
export const pullbar = (y: number): GearItem => ({ type: 'pullbar', y });

/** A block from the floor to the height `y`, `x` to each side. */
export const bench = (x: number, y: number, z0: number, z1: number): GearItem => ({ type: 'bench', x, y, z0, z1 });
export const slab = (a: Vec3, b: Vec3, t: number, w: number): GearItem => ({ type: 'slab', a, b, t, w });
export const pad = (c: Vec3, r: number, w: number): GearItem => ({ type: 'pad', c, r, w });
export const cable = (from: Vec3, to: Vec3): GearItem => ({ type: 'cable', from, to });
export const handle = (c: Vec3, half: number, kind: 'bar' | 'rope' = 'bar'): GearItem => ({
  type: 'handle',
  c,
  half,
  kind,
});
export const tautRope = (a: Vec3, b: Vec3): GearItem => ({ type: 'rope', kind: 'climb', a, b });

export const beam = (a: Vec3, b: Vec3): GearItem => ({ type: 'beam', a, b });
/** In front of the figure when seen from the side. */
export const nearBeam = (a: Vec3, b: Vec3): GearItem => ({ type: 'beam', a, b, near: true });
/** From the floor straight up to a point. */
export const post = (top: Vec3): GearItem => beam(vec3(top.x, 0, top.z), top);
export const rail = (z0: number, z1: number): GearItem => beam(yz(3, z0), yz(3, z1));
/** Along the floor from something that stands aside to the middle. */
export const sideRail = (x: number, z: number): GearItem => beam(vec3(x, 3, z), yz(3, z));
export const crossBar = (centre: Vec3, half: number): GearItem => beam(atX(centre, -half), atX(centre, half));

/** `share` is how far the moving plates are up, 0 to 1. */
export const stack = (x: number, z: number, share: number): GearItem => ({
  type: 'stack',
  x,
  z,
  top: STACK_TOP,
  lift: STACK_TRAVEL * share,
});

/** The thickness goes down from the edge `a`–`b`, or backwards where that edge is vertical. */
export function slabCorners({ a, b, t }: Gear<'slab'>): Vec3[] {
  const edge = direction(a, b);
  const normal = yz(-edge.z, edge.y);
  const isReversed = Math.abs(normal.y) <= 1e-6 ? normal.z > 0 : normal.y > 0;
  const depth = isReversed ? -t : t;
  return [a, b, along(b, normal, depth), along(a, normal, depth)];
}

export function benchBlock({ y, z0, z1 }: Gear<'bench'>): Vec3[] {
  return [yz(y, z0), yz(y, z1), yz(0, z1), yz(0, z0)];
}

export function weightStackLayout({ top, lift }: Gear<'stack'>) {
  const parting = top - WEIGHT_STACK.moving * WEIGHT_STACK.plate;
  return {
    rest: [WEIGHT_STACK.base, parting],
    lifted: [parting + lift, top + lift],
    rodTop: top + WEIGHT_STACK.rodAbove,
  } as const;
}
