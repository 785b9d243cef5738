/*
 * Joins the technique tables of the separate exercise groups into one object and offers a lookup
 * by id. The Record type makes the compiler insist on a spec for every built-in id, so a new
 * exercise needs an entry in one of the spread tables. An id present in two tables takes its spec
 * from the later spread, without an error. The lookup goes through a Map built once from the
 * finished object.
 */
import type { BuiltinExerciseId } from '@/model/exercises/tables/exerciseTable';
import { ARM_TECHNIQUES } from './armTechnique';
import { BACK_TECHNIQUES } from './backTechnique';
import { BODYWEIGHT_TECHNIQUES } from './bodyweightTechnique';
import { CHEST_TECHNIQUES } from './chestTechnique';
import { CONDITIONING_TECHNIQUES } from './conditioningTechnique';
import { CORE_TECHNIQUES } from './coreTechnique';
import { KETTLEBELL_TECHNIQUES } from './kettlebellTechnique';
import { LEG_MACHINE_TECHNIQUES } from './legMachineTechnique';
import { LEG_STRETCH_TECHNIQUES } from './legStretchTechnique';
import { LEG_TECHNIQUES } from './legTechnique';
import { MASSAGE_TECHNIQUES } from './massageTechnique';
import { SHOULDER_TECHNIQUES } from './shoulderTechnique';
import type { TechniqueSpec } from './techniqueSpec';
import { TRUNK_STRETCH_TECHNIQUES } from './trunkStretchTechnique';
import { WEIGHTLIFTING_TECHNIQUES } from './weightliftingTechnique';

/** What the animation shows and says for every built-in exercise. Look at them in /gallery.html. */
export const TECHNIQUE_SPECS: Readonly<Record<BuiltinExerciseId, TechniqueSpec>> = {
  ...LEG_TECHNIQUES,
  ...LEG_MACHINE_TECHNIQUES,
  ...KETTLEBELL_TECHNIQUES,
  ...CHEST_TECHNIQUES,
  ...BACK_TECHNIQUES,
  ...SHOULDER_TECHNIQUES,
  ...ARM_TECHNIQUES,
  ...CORE_TECHNIQUES,
  ...WEIGHTLIFTING_TECHNIQUES,
  ...BODYWEIGHT_TECHNIQUES,
  ...CONDITIONING_TECHNIQUES,
  ...LEG_STRETCH_TECHNIQUES,
  ...TRUNK_STRETCH_TECHNIQUES,
  ...MASSAGE_TECHNIQUES,
};

/**
 * A Map answers only for keys put into it, so an id such as 'constructor' finds nothing, unlike on
 * a plain object. The key type admits undefined so that callers can pass an absent id straight
 * through. It holds the same spec objects as TECHNIQUE_SPECS, but its keys are fixed at load.
 */
const BY_ID = new Map<string | undefined, TechniqueSpec>(Object.entries(TECHNIQUE_SPECS));

/**
 * Takes any string, not just built-in ids; callers must handle undefined, which is the answer for
 * an unknown, empty or missing id.
 */
export function findTechniqueSpec(exerciseId: string | undefined): TechniqueSpec | undefined {
  return BY_ID.get(exerciseId);
}
