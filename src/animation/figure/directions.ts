import { AXIS_X, cross, normalize, type Vec3, yz } from './vectors';

export const TURN = 2 * Math.PI;

const toRadians = (degrees: number): number => (degrees * Math.PI) / 180;
export const toDegrees = (radians: number): number => (radians * 180) / Math.PI;
export const sinDeg = (degrees: number): number => Math.sin(toRadians(degrees));
export const cosDeg = (degrees: number): number => Math.cos(toRadians(degrees));

/** Up, leaning forward by so many degrees. */
export const tiltedUp = (degrees: number): Vec3 => yz(cosDeg(degrees), sinDeg(degrees));

/** Forward, turned upward by so many radians. */
export const forwardDir = (radians: number): Vec3 => yz(Math.sin(radians), Math.cos(radians));

/** Forward, turned upward by so many degrees. */
export const raised = (degrees: number): Vec3 => forwardDir(toRadians(degrees));

/** Backward, turned upward: the trunk of someone lying on his back. */
export const supine = (degrees: number): Vec3 => yz(sinDeg(degrees), -cosDeg(degrees));

/** Down, swung forward: a hanging limb. */
export const swung = (degrees: number): Vec3 => yz(-cosDeg(degrees), sinDeg(degrees));

/** Where the chest looks when the trunk points along `up`. */
export const forwardOf = (up: Vec3): Vec3 => normalize(cross(AXIS_X, up));
