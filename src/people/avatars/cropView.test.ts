/*
 * Checks the crop geometry by numbers: first single views against hand-computed squares, then the
 * edges over many picture sizes and zooms, and last the zooming that keeps the centre.
 */
import { expect, test } from 'vitest';
import { cropRectOf, zoomCropView } from './cropView';

const PHOTO = { width: 4000, height: 3000 };

// At zoom 2 one picture pixel takes 260 / 3000 * 2 = 0.1733 of the screen's, so 65 px down is 375
// in the picture: y = 750 - 375 = 375.
test.each([
  ['untouched', { zoom: 1, x: 0, y: 0 }, { x: 500, y: 0, size: 3000 }],
  ['dragged beyond its right edge', { zoom: 1, x: -999, y: 40 }, { x: 1000, y: 0, size: 3000 }],
  ['zoomed and dragged down', { zoom: 2, x: 0, y: 65 }, { x: 1250, y: 375, size: 1500 }],
  ['zoomed beyond the limit', { zoom: 9, x: 0, y: 0 }, { x: 1625, y: 1125, size: 750 }],
])('the square cut from a photo: %s', (_, view, square) => {
  expect(cropRectOf(PHOTO, 260, view)).toEqual(square);
});

test.each([
  [4000, 3000],
  [3024, 4032],
  [1179, 2555],
  [513, 511],
  [97, 97],
])('dragged to any edge of %i × %i pixels, the square ends there at every zoom, in whole pixels', (width, height) => {
  for (const zoom of [1, 1.07, 1.3, 2.57, 4]) {
    const square = (x: number, y: number) => cropRectOf({ width, height }, 260, { zoom, x, y });
    const { size } = square(0, 0);
    expect(size).toBe(Math.round(Math.min(width, height) / zoom));
    expect(square(9999, 9999)).toEqual({ x: 0, y: 0, size });
    expect(square(-9999, -9999)).toEqual({ x: width - size, y: height - size, size });
  }
});

test('zooming keeps the centre, at the limit too, and never uncovers the frame', () => {
  // The wanted 6 stops at 4, so the offsets grow by 4 / 2, not by 6 / 2.
  expect(zoomCropView(PHOTO, 260, { zoom: 2, x: 20, y: -10 }, 6)).toEqual({ zoom: 4, x: 40, y: -20 });
  expect(zoomCropView(PHOTO, 260, { zoom: 2, x: 20, y: 100 }, 0.3)).toEqual({ zoom: 1, x: 10, y: 0 });
});
