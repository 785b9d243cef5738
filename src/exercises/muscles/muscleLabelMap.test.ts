/*
 * Checks the building of a label map, the lookup, the crop and the tinting on a made-up picture of
 * 100 by 200 pixels with two separate patches of one muscle.
 */
import { expect, it } from 'vitest';
import { buildMuscleLabelMap, muscleAt, muscleFigureCrop } from './muscleLabelMap';
import { tintFigure } from './tintFigure';

function picture(pixelAt: (x: number, y: number) => number[]) {
  const data = Array.from({ length: 100 * 200 }, (_, at) => pixelAt(at % 100, Math.floor(at / 100))).flat();
  return { width: 100, height: 200, data };
}

// Two shoulders, whose red is a little off as a browser may read it.
const isShoulder = (x: number, y: number) => y >= 40 && y < 60 && ((x >= 10 && x < 30) || (x >= 70 && x < 90));
/**
 * With a step of 16, red 33 rounds to label 2 and red 1 to label 0.
 */
const map = buildMuscleLabelMap(
  picture(() => [102, 102, 102, 200]),
  picture((x, y) => [isShoulder(x, y) ? 33 : 1, 0, 0, 255]),
);

it('a muscle on both sides is anchored inside one of them, and cropped around the left one', () => {
  const { cx = 0, cy = 0, ...box } = map.boxes.get('delts') ?? {};
  expect(box).toEqual({ x: 10, y: 40, w: 80, h: 20 });
  expect([muscleAt(map, cx - 6, cy - 6), muscleAt(map, cx + 6, cy + 6)]).toEqual(['delts', 'delts']);
  expect(muscleFigureCrop(map, 'delts')).toEqual({ x: 5, y: 25, w: 50, h: 50 });
  expect(muscleFigureCrop(map, 'chest')).toEqual({ x: 0, y: 0, w: 100, h: 200 });
});

it('a point beside the picture is no muscle, and does not wrap into the next row', () => {
  // Without a bounds check, x 115 in row 45 would read x 15 of row 46, which lies in the left
  // shoulder.
  expect([muscleAt(map, 50, 50), muscleAt(map, 115, 45)]).toEqual([undefined, undefined]);
});

it('a coloured muscle keeps the shading, and the rest turns grey', () => {
  // The brightness is 102 / 255 = 0.4. Outside the muscle red is 0.9 * 255 * 0.4 = 92; inside, the
  // strength is 0.35 + 1.05 * 0.4 = 0.77, and red is 255 * 0.77 = 196.
  const pixels = tintFigure(map, { x: 9, y: 40, w: 2, h: 1 }, ['', '#ff0064']);
  expect([...pixels]).toEqual([92, 92, 95, 200, 196, 0, 77, 200]);
});
