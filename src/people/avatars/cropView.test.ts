import { expect, test } from 'vitest';
import { cropRectOf, zoomCropView } from './cropView';

const PHOTO = { width: 4000, height: 3000 };

test.each([
  ['untouched', { zoom: 1, x: 0, y: 0 }, [500, 0, 3000]],
  ['dragged beyond its right edge', { zoom: 1, x: -999, y: 40 }, [1000, 0, 3000]],
  ['zoomed and dragged down', { zoom: 2, x: 0, y: 65 }, [1250, 375, 1500]],
  ['zoomed beyond the limit', { zoom: 9, x: 0, y: 0 }, [1625, 1125, 750]],
])('the square cut from a photo: %s', (_, view, square) => {
  const { x, y, size } = cropRectOf(PHOTO, 260, view);
  expect([x, y, size]).toEqual(square.map((value) => expect.closeTo(value)));
});

test('zooming keeps the centre, at the limit too, and never uncovers the frame', () => {
  expect(zoomCropView(PHOTO, 260, { zoom: 2, x: 20, y: -10 }, 6)).toEqual({ zoom: 4, x: 40, y: -20 });
  expect(zoomCropView(PHOTO, 260, { zoom: 2, x: 20, y: 100 }, 0.3)).toEqual({ zoom: 1, x: 10, y: 0 });
});
