import type { BuiltinExerciseId } from '@/model/exercises/tables/exerciseTable';
import { CURLS, RAISES_AND_FLIES, SAGITTAL_ARM_MOVES, UPRIGHT_LIFTS, VERTICAL_PRESSES } from './drawings/armsFromFront';
import {
  CARDIO_MACHINES,
  JUMPS,
  LIFTS_AND_CARRIES,
  ROPES_SLEDS_AND_BALLS,
  STANDING_DRILLS,
} from './drawings/conditioning';
import { FLOOR_WORK } from './drawings/floorWork';
import { DIPS, HANGING_CORE, HANGS, SPLIT_STANCES } from './drawings/hangsAndLunges';
import { HIP_MACHINES, LEG_MACHINES } from './drawings/legMachines';
import { LYING_PRESSES } from './drawings/lyingPresses';
import { SEATED_MACHINES } from './drawings/seatedMachines';
import { SELF_MASSAGE } from './drawings/selfMassage';
import { HINGES, SQUATS } from './drawings/squatsAndHinges';
import { CABLE_STACKS, STATIONS } from './drawings/stations';
import type { Drawing } from './strokes';

/** Every built-in exercise's own drawing, as the pieces it is painted from. Look at them in /gallery.html. */
export const EXERCISE_ART: Readonly<Record<BuiltinExerciseId, readonly Drawing[]>> = {
  ...LYING_PRESSES,
  ...VERTICAL_PRESSES,
  ...RAISES_AND_FLIES,
  ...CURLS,
  ...SAGITTAL_ARM_MOVES,
  ...UPRIGHT_LIFTS,
  ...SQUATS,
  ...HINGES,
  ...LEG_MACHINES,
  ...HIP_MACHINES,
  ...SEATED_MACHINES,
  ...STATIONS,
  ...CABLE_STACKS,
  ...FLOOR_WORK,
  ...SELF_MASSAGE,
  ...HANGS,
  ...HANGING_CORE,
  ...DIPS,
  ...SPLIT_STANCES,
  ...JUMPS,
  ...LIFTS_AND_CARRIES,
  ...ROPES_SLEDS_AND_BALLS,
  ...CARDIO_MACHINES,
  ...STANDING_DRILLS,
};
