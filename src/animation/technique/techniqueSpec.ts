import type { PoseGenerator } from '@/animation/figure/poseSpec';
import type { Joint } from '@/animation/figure/skeleton';
import type { BuiltinExerciseId } from '@/model/exercises/tables/exerciseTable';
import type { CameraOrbit } from './cameras';
import type { Muscles } from './muscles';

export interface TechniqueSpec {
  readonly pose: PoseGenerator;
  /** Without one the figure is seen from the side. */
  readonly camera?: CameraOrbit;
  /** The movement goes round, and not there and back. */
  readonly cyclic?: true;
  readonly muscles: Muscles;
  /** The overview first, then one point of technique each. */
  readonly shots: readonly [CueShot, ...CueShot[]];
}

export type Techniques = Partial<Record<BuiltinExerciseId, TechniqueSpec>>;

export interface CueShot {
  /** A label of up to 13 characters, distinct within its exercise. */
  readonly step: string;
  /** One sentence of up to 76 characters. */
  readonly text: string;
  /** The joints that fill the picture; without them the whole figure does. */
  readonly focus?: readonly Joint[];
  readonly overlay?: ShotOverlay;
  /** The phases at which the picture must hold them; by default those near the peak. Without motion the peak is all that is seen. */
  readonly phases?: readonly number[];
  readonly view?: 'front';
}

/** The line that a cue asks for. */
export type ShotOverlay = Readonly<
  | { kind: 'segment'; a: Joint; b: Joint; back?: 1 }
  | { kind: 'hline'; at: Joint }
  | { kind: 'vline'; at: Joint | 'bar' }
  | { kind: 'floor'; a: Joint; b: Joint }
  | { kind: 'arch'; a: Joint; m: Joint; b: Joint }
>;
