import type { Dimensions } from './dimensions';
import type { GearItem } from './gear';
import type { Sides } from './sides';
import type { Vec3 } from './vectors';

/** Where the figure is at one moment. The solver finds knees and elbows; a pole says to which side they bend. */
export interface PoseSpec {
  readonly pelvis: Vec3;
  /** From the pelvis to the waist. */
  readonly up: Vec3;
  /** From the waist to the chest, where the spine bends. */
  readonly upperUp?: Vec3;
  readonly headUp?: Vec3;
  /** The effort, 0 to 1: how brightly the muscles glow. */
  readonly load: number;
  readonly ankle: Sides<Vec3>;
  /** Of a foot that does not stand flat on the floor. */
  readonly toe?: Partial<Sides<Vec3>>;
  readonly kneePole: Sides<Vec3>;
  readonly hand: Sides<Vec3>;
  readonly elbowPole: Sides<Vec3>;
  /** Degrees by which the left shoulder turns back and the right one forward. */
  readonly twist?: number;
  readonly shoulderLift?: number;
  readonly gear: readonly GearItem[];
}

/**
 * Phase 0 is the rest position and 1 the working extreme; of a cyclic exercise the phase is the place in its cycle,
 * and 0 and 1 are the same pose.
 */
export type PoseGenerator = (phase: number, body: Dimensions) => PoseSpec;
