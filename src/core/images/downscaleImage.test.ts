/*
 * Checks the size arithmetic alone: 4000 × 3000 within 512 is scaled by 0.128 to 512 × 384.
 */
import { expect, test } from 'vitest';
import { fitLongestSide } from './downscaleImage';

test.each([
  [400, 300, 400, 300],
  [4000, 3000, 512, 384],
  [3000, 4000, 384, 512],
  [10_000, 1, 512, 1],
  [0, 300, 0, 0],
])('%i × %i within 512 becomes %i × %i', (fromWidth, fromHeight, width, height) => {
  expect(fitLongestSide(fromWidth, fromHeight, 512)).toEqual({ width, height });
});
