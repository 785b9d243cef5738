/*
 * Checks which medium wins when an exercise has several, down to the plain picture.
 */
import { expect, it } from 'vitest';
import type { Exercise } from '@/model/records/exercise';
import { anExercise } from '@/model/testing/samples';
import { exerciseMediaKind } from './exerciseMedia';

// The second row differs only in `http`: that link is not accepted as a video, so the photo takes
// over.
it.each<[string, Partial<Exercise>, string]>([
  ['bi-squat', { videoUrl: 'https://gym.example/a.mp4', photoPath: 'a.jpg' }, 'video'],
  ['bi-squat', { videoUrl: 'http://gym.example/a.mp4', photoPath: 'a.jpg' }, 'photo'],
  ['bi-squat', {}, 'animation'],
  ['e1', {}, 'picture'],
])('%s with %j is shown by its %s', (id, fields, kind) => {
  expect(exerciseMediaKind(id, anExercise({ id, ...fields }))).toBe(kind);
});
