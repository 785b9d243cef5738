/*
 * Builds FIT files from sample trainings, decodes them and checks what a reader of the format
 * gets: file names, sets, weights, categories and times.
 */
import { expect, test } from 'vitest';
import type { TrainingSource } from '@/model/export/exportSource';
import { aBundle } from '@/model/testing/clientBundle';
import { anExercise } from '@/model/testing/samples';
import { afterTrainings, type Training } from '@/model/testing/trainings';
import { buildFitFiles } from './fitFiles';
import { readActivity } from './testing/readActivity';

/**
 * Later entries win in the literal, so the trainings and the single exercise replace what the
 * bundle has under the same keys.
 */
function filesOf(...trainings: readonly Training[]): File[] {
  const exercises = [anExercise({ name: 'Жим лёжа' })];
  const source: TrainingSource = { ...aBundle(), ...afterTrainings(...trainings), exercises, clientWorkouts: [] };
  return buildFitFiles(source);
}

const read = async (file: File | undefined) => readActivity(await file?.bytes());

test('a workout is read back with its sets, weights and times', async () => {
  const [file, ...others] = filesOf({
    sets: [
      { weight: 62.5, reps: 8, completedAt: '2026-03-01T09:10:00.000Z', durationActual: 30 },
      { completionStatus: 'skipped' },
      { reps: 12, completedAt: '2026-03-01T09:13:00.000Z' },
    ],
  });
  const { setMesgs: sets, sessionMesgs: sessions } = await read(file);
  expect([file?.name, others]).toEqual(['trenirovka-2026-03-01.fit', []]);
  // The skipped set leaves no message, and the set without a measured duration gets 40 seconds.
  expect(sets).toMatchObject([
    { weight: 62.5, repetitions: 8, duration: 30, category: ['benchPress'] },
    { repetitions: 12, duration: 40, timestamp: new Date('2026-03-01T09:13:00Z') },
  ]);
  expect(sets?.[1]).not.toHaveProperty('weight');
  // The first set ends at 09:10:00 after 30 seconds, so the workout starts at 09:09:30; up to
  // 09:13:00 that makes 210 seconds.
  expect(sessions).toMatchObject([
    { subSport: 'strengthTraining', startTime: new Date('2026-03-01T09:09:30Z'), totalElapsedTime: 210 },
  ]);
});

test('sets that were all marked afterwards are spread over the hour, and two workouts of a day get two names', async () => {
  const marked = { session: { date: '2026-03-01' }, sets: [{}, {}, {}] };
  const files = filesOf(marked, marked);
  expect(files.map(({ name }) => name)).toEqual(['trenirovka-2026-03-01.fit', 'trenirovka-2026-03-01-2.fit']);
  // With 40 seconds for the first set, 280 leaves 240 seconds between the end of the first set and
  // that of the third.
  expect((await read(files[0])).sessionMesgs).toMatchObject([{ totalElapsedTime: 280 }]);
});

test('a set added the next evening does not stretch the workout into the night', async () => {
  const [file] = filesOf({
    sets: [{ completedAt: '2026-03-01T09:10:00.000Z' }, { completedAt: '2026-03-02T18:00:00.000Z' }],
  });
  // Again 40 seconds for the first set, so the late one counts as ending 120 seconds after it
  // rather than the next evening.
  expect((await read(file)).sessionMesgs).toMatchObject([{ totalElapsedTime: 160 }]);
});

test('a workout from a notebook stands at ten, not at midnight', async () => {
  const session = { time: '00:00', fromNotebook: true } as const;
  const [file] = filesOf({ session, sets: [{ completedAt: '2026-03-01T00:00:00.000Z' }] });
  // The expected time names no zone and is therefore read as local time, so the test holds in any
  // zone.
  expect((await read(file)).sessionMesgs).toMatchObject([{ startTime: new Date('2026-03-01T10:00') }]);
});

test('a weight that the format cannot hold is left out, not wrapped around', async () => {
  const [file] = filesOf({ sets: [{ weight: 5000 }] });
  // 5000 * 16 = 80000 exceeds 65535, the most a uint16 holds. Wrapped around it would be 14464,
  // which reads back as 904.
  expect((await read(file)).setMesgs?.[0]).not.toHaveProperty('weight');
});
