/*
 * Recolours a crop of the body picture by muscle. The label of each pixel chooses a tint or grey,
 * the brightness of the body pixel scales that colour, and the alpha is carried over. The two
 * colour tables are offered to callers; the tinting itself uses only the colours it is given.
 */
import type { LoadLevel } from '@/model/exercises/muscleLoad';
import type { MuscleId } from '@/model/exercises/tables/muscleTable';
import type { Box, MuscleLabelMap } from './muscleLabelMap';

export const LOAD_LEVEL_TINTS: Readonly<Record<LoadLevel, string>> = { primary: '#ff5c7a', secondary: '#fbbf24' };

export const MUSCLE_TINTS: Readonly<Record<MuscleId, string>> = {
  traps: '#4a90e2',
  delts: '#f39c3d',
  chest: '#e5533d',
  lats: '#43b04a',
  biceps: '#4657e0',
  triceps: '#a056e0',
  forearms: '#38c98a',
  abs: '#5cc8e6',
  obliques: '#ff8a4c',
  lowerBack: '#6fc3f2',
  glutes: '#d9487a',
  quads: '#8e5be0',
  hams: '#7a45c8',
  calves: '#e8553f',
};

const GREY = { red: 0.9 * 255, green: 0.9 * 255, blue: 1.04 * 0.9 * 255 };

/**
 * The pixels of the crop, with the shading of the body kept. `colours` has one for each muscle in the order of the
 * labels; a muscle whose colour is empty stays grey.
 */
export function tintFigure(map: MuscleLabelMap, crop: Box, colours: readonly string[]): Uint8ClampedArray<ArrayBuffer> {
  const { pixels, labels, width } = map;
  // The extra entry in front lines the colours up with the labels, which count from 1:
  // `colours[0]` belongs to label 1.
  const tints = ['', ...colours].map((colour) => (colour ? channelsOf(colour) : null));
  const tinted = new Uint8ClampedArray(crop.w * crop.h * 4);
  let to = 0;
  for (let y = crop.y; y < crop.y + crop.h; y++) {
    // The crop must lie within the picture, since a row running past the right edge would go on in
    // the next one.
    for (let at = y * width + crop.x, end = at + crop.w; at < end; at++, to += 4) {
      const from = at * 4;
      const alpha = pixels[from + 3] ?? 0;
      // The new array is filled with zeroes, so a skipped pixel stays transparent; `to` still
      // moves on in the loop header.
      if (alpha === 0) continue;
      const brightness =
        (0.2126 * (pixels[from] ?? 0) + 0.7152 * (pixels[from + 1] ?? 0) + 0.0722 * (pixels[from + 2] ?? 0)) / 255;
      const tint = tints[labels[at] ?? 0];
      const { red, green, blue } = tint ?? GREY;
      // A tint runs from 0.35 of its strength in the darkest places to 1.4 in the brightest, and
      // the clamped array cuts off what exceeds 255.
      const strength = tint ? 0.35 + 1.05 * brightness : brightness;
      tinted[to] = red * strength;
      tinted[to + 1] = green * strength;
      tinted[to + 2] = blue * strength;
      tinted[to + 3] = alpha;
    }
  }
  return tinted;
}

/**
 * Expects a hash and six digits: #ff0064 gives red 255, green 0 and blue 100. A three-digit form
 * is not expanded.
 */
function channelsOf(hex: string): typeof GREY {
  const value = Number.parseInt(hex.slice(1), 16);
  return { red: value >> 16, green: (value >> 8) & 255, blue: value & 255 };
}
