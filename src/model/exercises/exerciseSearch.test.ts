/*
 * Runs the search, the preferred group and the frequent list on small samples, where the order of
 * the ids matters as much as their presence.
 */
import { expect, it } from 'vitest';
import { anExercise, aSet } from '@/model/testing/samples';
import { ANY_EXERCISE, type ExerciseQuery, findExercises, preferMuscleGroup } from './exerciseSearch';
import { frequentExerciseIds } from './frequentExercises';

const LIBRARY = [
  anExercise({ id: 'press', name: 'Жим гантелей лёжа', equipment: 'Гантели', source: 'builtin' }),
  anExercise({ id: 'smith', name: 'Жим стоя', muscleGroup: 'Плечи', equipment: 'Тренажёр Смита · Альфа' }),
  anExercise({ id: 'row', name: 'Тяга гантели', muscleGroup: 'Спина', difficulty: 'advanced' }),
  anExercise({ id: 'gone', name: 'Жим старый', muscleGroup: 'Плечи', hidden: true }),
];

// No name contains «гантелью», so the search falls back to «гантел» and finds two. «тягу» has only
// four letters, keeps its ending and finds nothing. For `delts`, `smith` overtakes `press` because
// it aims at the muscle.
it.each<[Partial<ExerciseQuery>, string]>([
  [{ text: '  ' }, 'press smith row'],
  [{ text: 'ЛЕЖА жим' }, 'press'],
  [{ text: 'гантелей' }, 'press'],
  [{ text: 'гантелью' }, 'press row'],
  [{ text: 'тягу' }, ''],
  [{ chip: 'mine' }, 'smith row'],
  [{ chip: 'hidden' }, 'gone'],
  [{ chip: 'group:Плечи' }, 'smith'],
  [{ muscle: 'delts' }, 'smith press'],
  [{ equipment: 'Тренажёр Смита' }, 'smith'],
  [{ levels: ['intermediate', 'advanced'] }, 'row'],
])('%j finds %s', (query, ids) => {
  const found = findExercises(LIBRARY, { ...ANY_EXERCISE, ...query });
  expect(found.map(({ id }) => id).join(' ')).toBe(ids);
});

// Hidden exercises are not filtered out here, hence `gone`.
it('the preferred group comes first, and each part keeps its order', () => {
  expect(preferMuscleGroup(LIBRARY, 'Плечи').map(({ id }) => id)).toEqual(['smith', 'gone', 'press', 'row']);
});

it('the five most frequent exercises, equals in the order of their first set', () => {
  // The tallies are b 3, c and g 2, the rest 1; a and d take the last two places by occurring
  // first.
  const sets = [...'abbcdefgcbg'].map((exerciseId) => aSet({ exerciseId }));
  expect(frequentExerciseIds(sets)).toEqual([...'bcgad']);
});
