/*
 * Checks how the built-in catalogue and the stored exercises are combined, and what a deletion
 * warns of. The overlay tests cover showing, marking, resetting and storing built-in entries. The
 * last table goes from a state through usage and mode to the text, so it ties three functions
 * together.
 */
import { describe, expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import type { Exercise } from '@/model/records/exercise';
import { aCoachWorkout, anEntry, anExecution, anExercise, aProgram, aSet, aState } from '@/model/testing/samples';
import { BUILTIN_EXERCISES } from './builtinExercises';
import {
  exercisesStoredInCloud,
  markBuiltinCustomized,
  mergeBuiltinExercises,
  resetBuiltinExercise,
} from './builtinOverlay';
import { exerciseDeletionMode, exerciseUsageInState } from './exerciseDeletion';
import { exerciseDeletionText } from './exerciseDeletionText';

/**
 * The first catalogue entry, which is why a merged list can be checked at index 0.
 */
const squat = anExercise(BUILTIN_EXERCISES[0]);
const own = anExercise();
const ownWorkout = {
  id: 'cw1',
  clientId: 'c1',
  date: '2026-03-01',
  exercises: [{ id: '1', exerciseId: 'e1', name: '', sets: [] }],
};
const dayOf = (...ids: string[]) => ({
  id: 'd1',
  name: '',
  exercises: ids.map((exerciseId) => anEntry({ exerciseId })),
});

describe('the overlay', () => {
  it('puts the catalogue before the own exercises', () => {
    expect(mergeBuiltinExercises([own])).toEqual([...BUILTIN_EXERCISES, own]);
  });

  // Without `customized` only the hiding survives from a stored copy, and the name comes from the
  // catalogue. With it the stored name holds, but `source` is still the catalogue's.
  it.each<[Partial<Exercise>, Partial<Exercise>]>([
    [{ name: 'Старое' }, {}],
    [{ name: 'Старое', hidden: true }, { hidden: true }],
    [
      { name: 'Моё', hidden: true, customized: true, source: 'custom' },
      { name: 'Моё', hidden: true, customized: true },
    ],
  ])('shows a copy with %j as the entry with %j', (stored, shown) => {
    expect(mergeBuiltinExercises([{ ...squat, ...stored }])[0]).toStrictEqual({ ...squat, ...shown });
  });

  // The presence of the key is checked, not its value, so `customized: false` would count as
  // marked. The fourth row expects the mark to go from a copy that has no real change.
  it.each<[Partial<Exercise>, boolean]>([
    [{ name: 'Присед' }, true],
    [{ photoPath: 'a.jpg' }, true],
    [{ isBodyweight: true, hidden: true, videoUrl: '' }, false],
    [{ customized: true }, false],
    [{ id: 'e1', name: 'Присед' }, false],
  ])('an edit with %j is a customisation: %s', (fields, customized) => {
    expect('customized' in markBuiltinCustomized({ ...squat, ...fields })).toBe(customized);
  });

  it('resets all but the hiding', () => {
    expect(resetBuiltinExercise({ ...squat, photoPath: 'a.jpg', customized: true, hidden: true })).toStrictEqual({
      ...squat,
      hidden: true,
    });
    // An own exercise has no catalogue entry to return to.
    expect(resetBuiltinExercise(own)).toBeNull();
  });

  it('stores a built-in exercise only when it deviates or is pointed at', () => {
    const storedIds = (fields: Partial<AppState>) => exercisesStoredInCloud(aState(fields)).map(({ id }) => id);
    expect(storedIds({ exercises: mergeBuiltinExercises([own]) })).toEqual(['e1']);
    // Each built-in id has its own reason: squat is customized, cobra hidden, plank planned, dip
    // performed, pushup replaced and lunge has a set. Four of them are not in `exercises` at all
    // and must still be stored.
    expect(
      storedIds({
        exercises: [anExercise({ id: 'bi-cobra', hidden: true }), { ...squat, customized: true }, own],
        programs: [aProgram({ days: [dayOf('bi-plank')] })],
        exerciseExecutions: [anExecution({ exerciseId: 'bi-dip', substitutedForExerciseId: 'bi-pushup' })],
        workoutSets: [aSet({ exerciseId: 'bi-lunge' })],
      }),
    ).toEqual(['e1', 'bi-squat', 'bi-lunge', 'bi-pushup', 'bi-dip', 'bi-plank', 'bi-cobra']);

    // What is no longer pointed at is no longer stored.
    const lunge = aSet({ exerciseId: 'bi-lunge' });
    // Two sets name the lunge, so a tally kept between calls must fall from 2 to 1 in the next
    // check, while the dip falls to 0 and disappears.
    expect(storedIds({ workoutSets: [lunge, { ...lunge }, aSet({ exerciseId: 'bi-dip' })] })).toEqual([
      'bi-lunge',
      'bi-dip',
    ]);
    expect(storedIds({ workoutSets: [lunge] })).toEqual(['bi-lunge']);
  });
});

// In the second row a day counts once however often it names the exercise, so three entries make
// two days. The two sets are one of a client and one of the coach's own, and the execution goes
// unmentioned because sets are there.
it.each<[string, Partial<AppState>]>([
  ['нигде не используется', { workoutSets: [aSet({ exerciseId: 'e2' })] }],
  [
    'используется в программах (2) и в записанных подходах (2) —',
    {
      programs: [aProgram({ days: [dayOf('e1', 'e1'), dayOf('e2'), dayOf('e1')] })],
      exerciseExecutions: [anExecution()],
      workoutSets: [aSet()],
      coachWorkouts: [aCoachWorkout({ sets: [aSet()] })],
    },
  ],
  ['используется в тренировках (1) —', { coachWorkouts: [aCoachWorkout({ executions: [anExecution()] })] }],
  ['используется в самостоятельных тренировках клиентов —', { clientOwnWorkouts: [ownWorkout] }],
])('warns before a deletion: %s', (text, fields) => {
  const usage = exerciseUsageInState(aState(fields), 'e1');
  expect(exerciseDeletionText(exerciseDeletionMode(false, usage), usage)).toContain(text);
  // The built-in mode must hold whatever the usage is.
  expect(exerciseDeletionMode(true, usage)).toBe('builtin');
});
