/** The figure's world: the floor is y = 0 and y points up, the figure faces +z, and +x is its left. */
export interface Vec3 {
  readonly x: number;
  readonly y: number;
  readonly z: number;
}

export const vec3 = (x: number, y: number, z: number): Vec3 => ({ x, y, z });

/** A point of the plane that parts the figure's left from its right. */
export const yz = (y: number, z: number): Vec3 => vec3(0, y, z);

export const AXIS_X = vec3(1, 0, 0);
export const AXIS_Y = vec3(0, 1, 0);
export const AXIS_Z = vec3(0, 0, 1);
export const ORIGIN = vec3(0, 0, 0);

export const add = (a: Vec3, b: Vec3): Vec3 => vec3(a.x + b.x, a.y + b.y, a.z + b.z);
export const sub = (a: Vec3, b: Vec3): Vec3 => vec3(a.x - b.x, a.y - b.y, a.z - b.z);
export const scale = (a: Vec3, k: number): Vec3 => vec3(a.x * k, a.y * k, a.z * k);
export const dot = (a: Vec3, b: Vec3): number => a.x * b.x + a.y * b.y + a.z * b.z;
export const cross = (a: Vec3, b: Vec3): Vec3 =>
  vec3(a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x);
export const length = (a: Vec3): number => Math.sqrt(dot(a, a));
export const distance = (a: Vec3, b: Vec3): number => length(sub(b, a));

/** A zero vector stays zero. */
export const normalize = (a: Vec3): Vec3 => scale(a, 1 / (length(a) || 1));
export const direction = (from: Vec3, to: Vec3): Vec3 => normalize(sub(to, from));
/** What is left of a vector without its part along a unit vector. */
export const squareTo = (axis: Vec3, a: Vec3): Vec3 => sub(a, scale(axis, dot(a, axis)));

export const lerp = (a: number, b: number, t: number): number => a + (b - a) * t;
export const lerp3 = (a: Vec3, b: Vec3, t: number): Vec3 =>
  vec3(lerp(a.x, b.x, t), lerp(a.y, b.y, t), lerp(a.z, b.z, t));

export const shift = (p: Vec3, x: number, y: number, z: number): Vec3 => vec3(p.x + x, p.y + y, p.z + z);
export const atX = (p: Vec3, x: number): Vec3 => vec3(x, p.y, p.z);

/** From a point so far along one direction, and then so far along a second. */
export function along(p: Vec3, first: Vec3, far: number, second = ORIGIN, further = 0): Vec3 {
  return add(add(p, scale(first, far)), scale(second, further));
}

/** What a reach leaves for one axis when the offsets along the others are spent; 0 when they are out of reach. */
export function remainingReach(reach: number, a: number, b = 0): number {
  return Math.sqrt(Math.max(0, reach ** 2 - a ** 2 - b ** 2));
}

/** 0 up to `from`, 1 from `to` on, eased between. */
export function smoothStep(from: number, to: number, x: number): number {
  const t = Math.min(1, Math.max(0, (x - from) / (to - from)));
  return t * t * (3 - 2 * t);
}

export const eased = (phase: number): number => smoothStep(0, 1, phase);
