/*
 * Turns an exercise into the editable state of a form and back. `exerciseFormValues` or the
 * defaults feed `startExerciseDraft`, which adds what only the form needs: whether the group and
 * equipment are typed, the brand and the opened tile. Edits are merged into that draft as partial
 * changes, and `exerciseOfDraft` finally trims the texts and joins equipment and brand again.
 */
import { defined } from '@/core/fields';
import type { Exercise, ExerciseDifficulty } from '@/model/records/exercise';
import { equipmentBrand, equipmentTakesBrand, findEquipmentByName, withEquipmentBrand } from './equipment';
import { CARDIO_TILE, type EquipmentTile, equipmentTileOf, MORE_TILE } from './equipmentTiles';
import type { EquipmentItem } from './tables/equipmentTable';
import { MUSCLES } from './tables/muscleTable';
import { normalizeVideoLink } from './videoLinks';

interface ExerciseFormValues {
  readonly name: string;
  readonly muscleGroup: string;
  readonly equipment: string;
  readonly difficulty: ExerciseDifficulty;
  readonly description: string;
  readonly videoLink: string;
  readonly cardio: boolean;
}

/** An exercise while it is in the form. */
export interface ExerciseDraft extends ExerciseFormValues {
  /** The group is typed, not chosen. */
  readonly ownGroup: boolean;
  /**
   * While true, the text is kept as typed and is not looked up in the catalogue, even if it
   * happens to match a name there.
   */
  readonly ownEquipment: boolean;
  readonly brand: string;
  /**
   * Goes before the tile that the equipment implies; null leaves the choice to the equipment.
   */
  readonly chosenTile: EquipmentTile | null;
}

const NO_EQUIPMENT = 'Без оборудования';

export const EXERCISE_FORM_DEFAULTS: ExerciseFormValues = {
  name: '',
  muscleGroup: '',
  equipment: NO_EQUIPMENT,
  difficulty: 'beginner',
  description: '',
  videoLink: '',
  cardio: false,
};

export function exerciseFormValues(exercise: Exercise): ExerciseFormValues {
  // A missing `videoUrl` becomes an empty text and `kind` a flag; `exerciseOfDraft` turns both
  // back.
  const { name, muscleGroup, equipment, difficulty, description, videoUrl = '', kind } = exercise;
  return { name, muscleGroup, equipment, difficulty, description, videoLink: videoUrl, cardio: kind === 'cardio' };
}

export function startExerciseDraft(values: ExerciseFormValues, offeredGroups: readonly string[]): ExerciseDraft {
  const group = values.muscleGroup.trim();
  // The flags are worked out once, here: a later change of `equipment` alone updates neither
  // `ownEquipment` nor `brand`.
  return {
    ...values,
    ownGroup: group !== '' && !isFigureGroup(group) && !offeredGroups.includes(group),
    ownEquipment: values.equipment.trim() !== '' && !findEquipmentByName(values.equipment),
    brand: equipmentBrand(values.equipment),
    chosenTile: null,
  };
}

/** A group that is chosen by tapping one of its muscles. */
export function isFigureGroup(group: string): boolean {
  return MUSCLES.some((muscle) => muscle.group === group);
}

/** Fills an empty group, and asks which machine unless one is chosen. */
export function cardioChoice(draft: ExerciseDraft): Partial<ExerciseDraft> {
  // Spreading `false` adds no key, so a filled group or an already chosen cardio machine is left
  // out of the patch and survives the merge.
  return {
    cardio: true,
    ...(draft.muscleGroup.trim() === '' && { muscleGroup: 'Кардио', ownGroup: false }),
    ...(draftEquipmentEntry(draft)?.group !== 'Кардио' && { chosenTile: CARDIO_TILE }),
  };
}

export function draftEquipmentEntry({ equipment, ownEquipment }: ExerciseDraft): EquipmentItem | undefined {
  return ownEquipment ? undefined : findEquipmentByName(equipment);
}

/** The tile whose choice is open. */
export function activeEquipmentTile({ chosenTile, ownEquipment, equipment }: ExerciseDraft): EquipmentTile | null {
  // A tile of a single item, such as the barbell's, has no `groups` and therefore nothing to open,
  // which gives null.
  const tile = chosenTile ?? (ownEquipment ? MORE_TILE : equipmentTileOf(equipment));
  return tile.groups ? tile : null;
}

/** Carries neither `hidden` nor `customized`: whoever stores it decides those. */
export function exerciseOfDraft(
  draft: ExerciseDraft,
  { id, source, isBodyweight }: Pick<Exercise, 'id' | 'source' | 'isBodyweight'>,
  photoPath: string | undefined,
): Exercise {
  const entry = draftEquipmentEntry(draft);
  // The draft's brand may be left from earlier equipment, so it is checked against the present
  // item. Typed equipment has no entry and gets no brand here.
  const brand = equipmentTakesBrand(entry, draft.brand) ? draft.brand : '';
  // A catalogue item is stored under its own spelling: «тренажёр смита» with the brand «Альфа»
  // becomes «Тренажёр Смита · Альфа». Blank typed equipment falls back to `NO_EQUIPMENT`.
  return defined({
    id,
    name: draft.name.trim(),
    muscleGroup: draft.muscleGroup.trim(),
    equipment: entry ? withEquipmentBrand(entry.name, brand) : draft.equipment.trim() || NO_EQUIPMENT,
    difficulty: draft.difficulty,
    description: draft.description.trim(),
    source,
    isBodyweight,
    videoUrl: normalizeVideoLink(draft.videoLink) || undefined,
    kind: draft.cardio ? 'cardio' : undefined,
    photoPath,
  });
}
