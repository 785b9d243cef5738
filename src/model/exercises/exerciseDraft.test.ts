/*
 * Takes exercises through the form's draft and back, and checks what would be stored and which
 * equipment choice stands open.
 */
import { expect, it } from 'vitest';
import type { Exercise } from '@/model/records/exercise';
import { anExercise } from '@/model/testing/samples';
import { BUILTIN_EXERCISES } from './builtinExercises';
import {
  activeEquipmentTile,
  cardioChoice,
  exerciseFormValues,
  exerciseOfDraft,
  startExerciseDraft,
} from './exerciseDraft';

const draftOf = (fields: Partial<Exercise>) => startExerciseDraft(exerciseFormValues(anExercise(fields)), []);

it('a built-in exercise that is saved untouched stays exactly as it is', () => {
  // `toStrictEqual` tells a missing key from one that holds undefined, so optional fields that an
  // entry lacks must stay absent.
  const saved = BUILTIN_EXERCISES.map((exercise) => exerciseOfDraft(draftOf(exercise), exercise, undefined));
  expect(saved).toStrictEqual(BUILTIN_EXERCISES);
});

// In the third row the draft still holds the brand «Альфа», which must not stick to «Без
// оборудования». In the last one `ownEquipment` stays true, so the blank text keeps the `more`
// tile open.
it.each([
  ['Тренажёр Смита · Альфа', {}, 'cables', 'Тренажёр Смита · Альфа'],
  ['Тренажёр Смита · Альфа', { brand: ' ' }, 'cables', 'Тренажёр Смита'],
  ['Тренажёр Смита · Альфа', { equipment: 'Без оборудования' }, undefined, 'Без оборудования'],
  ['Мешок с песком', {}, 'more', 'Мешок с песком'],
  ['Мешок с песком', { equipment: ' ' }, 'more', 'Без оборудования'],
])('%s changed by %j opens the tile %s and is stored as %s', (equipment, change, tile, stored) => {
  const draft = { ...draftOf({ equipment }), ...change };
  expect(activeEquipmentTile(draft)?.key).toBe(tile);
  expect(exerciseOfDraft(draft, anExercise(), undefined).equipment).toBe(stored);
});

it('choosing cardio asks only for what is missing', () => {
  expect(cardioChoice(draftOf({ muscleGroup: '' }))).toMatchObject({
    muscleGroup: 'Кардио',
    chosenTile: { key: 'cardio' },
  });
  // The treadmill is already cardio equipment and the sample's group is filled, so neither key may
  // appear in the patch.
  expect(cardioChoice(draftOf({ equipment: 'Беговая дорожка' }))).toEqual({ cardio: true });
});
