/*
 * Pins the exercise and equipment tables to exact totals and checks the functions that read them.
 * The first suite compares the built-in exercises with the uuid and muscle tables; the second
 * covers equipment names, brands, labels and filter options. A changed table entry can thus need
 * new numbers in several tests.
 */
import { describe, expect, it } from 'vitest';
import { BUILTIN_EXERCISE_UUIDS } from '@/core/ids/builtinExerciseUuids';
import { groupBy } from '@/model/slices/sliceIndex';
import { BUILTIN_EXERCISE_IDS, BUILTIN_EXERCISES } from './builtinExercises';
import { isDumbbellExercise } from './dumbbellExercises';
import {
  canonicalEquipmentName,
  equipmentBrand,
  equipmentFilterOptions,
  equipmentTakesBrand,
  exerciseEquipmentLabel,
  findEquipmentByName,
  withEquipmentBrand,
} from './equipment';
import { exerciseMuscles } from './exerciseMuscles';
import { EQUIPMENT } from './tables/equipmentTable';
import { EXERCISE_MUSCLES } from './tables/exerciseMuscleTable';

/**
 * Writes group sizes in the order `groupBy` yields them, so the expected strings check order as
 * well as number.
 */
function counts<T>(items: readonly T[], keyOf: (item: T) => unknown): string {
  return Array.from(groupBy(items, keyOf), ([key, group]) => `${key} ${group.length}`).join(', ');
}

describe('the exercise catalogue', () => {
  it('has 186 distinct exercises, each with a uuid and muscles', () => {
    expect(new Set(BUILTIN_EXERCISES.map(({ name }) => name)).size).toBe(186);
    // Sets compare without regard to order, but the arrays below don't: the muscle table must list
    // its ids in catalogue order.
    expect(new Set(BUILTIN_EXERCISE_UUIDS.keys())).toEqual(BUILTIN_EXERCISE_IDS);
    expect(Object.keys(EXERCISE_MUSCLES)).toEqual(BUILTIN_EXERCISES.map(({ id }) => id));
  });

  it('keeps its sections in order, and its totals', () => {
    expect(counts(BUILTIN_EXERCISES, ({ muscleGroup }) => muscleGroup)).toBe(
      'Ноги 25, Грудь 14, Спина 20, Плечи 13, Бицепс 7, Трицепс 9, Кор 9, Всё тело 3, Кардио 9, Функциональные 31, Кроссфит 10, Растяжка 24, МФР 12',
    );
    expect(counts(BUILTIN_EXERCISES, ({ difficulty }) => difficulty)).toBe(
      'intermediate 50, beginner 124, advanced 12',
    );
    expect(BUILTIN_EXERCISES.filter(({ isBodyweight }) => isBodyweight)).toHaveLength(64);
    // Fewer than the 9 of the section «Кардио», because the kind comes from a list of ids.
    expect(BUILTIN_EXERCISES.filter(({ kind }) => kind === 'cardio')).toHaveLength(5);
  });

  it('describes each exercise in one short sentence', () => {
    // The only full stop allowed is the last character, so an abbreviation with a full stop fails
    // too.
    expect(BUILTIN_EXERCISES.filter(({ description }) => !/^[^.]{28,93}\.$/.test(description))).toEqual([]);
  });

  it('names no muscle twice for one exercise', () => {
    const entries = Object.values(EXERCISE_MUSCLES);
    // Both lists are flattened first, so a muscle that is primary and also secondary counts as a
    // repeat.
    expect(entries.filter((lists) => new Set(lists.flat()).size < lists.flat().length)).toEqual([]);
    // Number of primary muscles, then number of exercises: 55 have two, and 55 + 123 + 7 + 1 =
    // 186.
    expect(counts(entries, ([primary]) => primary.length)).toBe('2 55, 1 123, 0 7, 3 1');
    expect(entries.filter(([, secondary]) => secondary.length === 0)).toHaveLength(35);
  });

  // An exercise's own entry wins even when empty: `bi-hip-adduction` gets nothing from «Ноги».
  // Only an unknown id falls back to its section, whose name is trimmed.
  it.each([
    ['bi-leg-ext', 'Грудь', ['quads'], []],
    ['bi-hip-adduction', 'Ноги', [], []],
    ['e-own', ' Спина ', ['lats'], ['biceps']],
    ['e-own', 'Кардио', [], []],
  ])('gives %s in "%s" its own muscles, else those of the section', (id, muscleGroup, primary, secondary) => {
    expect(exerciseMuscles({ id, muscleGroup })).toEqual({ primary, secondary });
  });
});

describe('equipment', () => {
  it('has 46 items, each used by an exercise and shortly described', () => {
    expect(counts(EQUIPMENT, ({ group }) => group)).toBe(
      'Свободные веса 5, Своё тело и снаряды 10, Блоки и рамы 7, Тренажёры 18, Кардио 6',
    );
    // With every item in use, a name that finds no item would add `undefined` and make 47.
    expect(new Set(BUILTIN_EXERCISES.map(({ equipment }) => findEquipmentByName(equipment)?.id)).size).toBe(46);
    expect(EQUIPMENT.filter(({ description }) => !/^.{23,115}\.$/.test(description))).toEqual([]);
  });

  // Case and outer spaces don't matter, but «е» doesn't match «ё». A brand is split off only after
  // a known item and a dot with spaces around it; a second dot stays in the brand.
  it.each([
    [' ШТАНГА ', 'barbell', '', 'Штанга'],
    ['Тренажёр Смита ·  Альфа · 2 ', 'smith', 'Альфа · 2', 'Тренажёр Смита'],
    ['Тренажер Смита', undefined, '', 'Тренажер Смита'],
    ['Штанга·Альфа', undefined, '', 'Штанга·Альфа'],
    [' Петли · Альфа ', undefined, '', 'Петли · Альфа'],
    ['  ', undefined, '', ''],
  ])('reads "%s"', (text, id, brand, name) => {
    expect([findEquipmentByName(text)?.id, equipmentBrand(text), canonicalEquipmentName(text)]).toEqual([
      id,
      brand,
      name,
    ]);
  });

  it.each([
    ['custom', 'Без оборудования', ''],
    ['builtin', 'Без оборудования', 'Без оборудования'],
    ['custom', ' Петли ', 'Петли'],
  ] as const)('labels a %s exercise with "%s"', (source, equipment, label) => {
    expect(exerciseEquipmentLabel({ source, equipment })).toBe(label);
  });

  it('adds a brand unless it is blank', () => {
    expect([' ', ' Альфа '].map((brand) => withEquipmentBrand('Степпер', brand))).toEqual([
      'Степпер',
      'Степпер · Альфа',
    ]);
  });

  // Brands, blanks and repeats in another case drop out. The coach's own items are sorted
  // regardless of case, so «балансир» precedes «Петли» though it came later.
  it("offers the catalogue's items in its order, then the coach's own", () => {
    const texts = ['Петли', 'Тренажёр Смита · Альфа', '', 'балансир', 'гантели', 'Гантели'];
    expect(equipmentFilterOptions(texts.map((equipment) => ({ equipment })))).toEqual([
      'Гантели',
      'Тренажёр Смита',
      'балансир',
      'Петли',
    ]);
  });

  // «Штанга» takes a brand only when one is given, machines even without one, and an item outside
  // the catalogue never.
  it.each([
    ['Без оборудования', 'Альфа', false],
    ['Петли', 'Альфа', false],
    ['Штанга', ' ', false],
    ['Штанга', 'Альфа', true],
    ['Жим ногами', '', true],
    ['Беговая дорожка', '', true],
  ])('%s with the brand "%s" takes one: %s', (name, brand, takes) => {
    expect(equipmentTakesBrand(findEquipmentByName(name), brand)).toBe(takes);
  });

  // Id and equipment are the same in each row, so the name alone decides.
  it.each([
    ['Гоблет-присед', false],
    ['Присед с гантелей у груди', false],
    ['Перенос гантелей', true],
  ])('%s of the coach takes two dumbbells: %s', (name, paired) => {
    expect(isDumbbellExercise({ id: 'own', name, equipment: 'Гантели' })).toBe(paired);
  });
});
