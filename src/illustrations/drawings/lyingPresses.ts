/*
 * Draws presses and related lifts on a flat or an inclined bench. Each entry pairs a bench with
 * the body pose made for it, adds only the arms, and then places the weight where the hands end.
 */
import { figure } from '@/illustrations/figures';
import { HORIZONTAL, IlluDumbbell, IlluGround, IlluPlate, SMALL_PLATE } from '@/illustrations/shapes';
import { circle, disc, equipment, support } from '@/illustrations/strokes';

/**
 * The bench top at y 150 is 14 units below the lying trunk at 136; the two heights have to move
 * together.
 */
const FLAT_BENCH = [...IlluGround(206, 28, 228), ...support('52,150 196,150 / 72,150 72,204 / 178,150 178,204')];
/**
 * The foot is its own stroke, starting again at the ankle 192,198 so that it stays joined to the
 * shin. Arms are left out for each exercise to supply.
 */
const ON_FLAT_BENCH = { head: '78,136', trunk: '100,136 159,136', legs: '159,136 188,160 192,198 / 192,198 206,202' };
/**
 * Ghost circle, figure and plate in one flat list, shared by the plain and the Smith machine
 * press. The ghost is centred at 110,64, straight above the plate at 110,106, so the bar's path
 * reads as vertical; the Smith rail at x 110 relies on this.
 */
const BAR_ON_CHEST = [
  ...circle('illu-ghost', 110, 64, 22),
  ...figure({ ...ON_FLAT_BENCH, arms: '100,136 82,112 110,106' }),
  ...IlluPlate(110, 106),
];

/**
 * A sloping back from 58,118 to 130,178, then a level seat to x 164.
 */
const INCLINE_BENCH = [...IlluGround(220), ...support('58,118 130,178 164,178 / 136,178 136,218')];
/**
 * The trunk runs nearly parallel to the sloping back, and the hip at y 165 sits 13 above the seat
 * at 178.
 */
const ON_INCLINE_BENCH = { head: '80,111', trunk: '96,126 140,165', legs: '140,165 176,176 184,213 200,216' };

/**
 * Weights repeat the hand position with a small shift, as with a hand at 110,66 and a plate at
 * 110,62, so a changed arm path needs a changed weight. Ghost dumbbells spread HORIZONTAL into a
 * new object, which leaves the shared options without the ghost flag for the solid ones.
 */
export const LYING_PRESSES = {
  'bi-bench-press': [FLAT_BENCH, BAR_ON_CHEST],
  'bi-incline-bench': [
    INCLINE_BENCH,
    figure({ ...ON_INCLINE_BENCH, arms: '98,127 110,98 110,66' }),
    IlluPlate(110, 62),
  ],
  'bi-skull-crusher': [
    FLAT_BENCH,
    figure({ ...ON_FLAT_BENCH, arms: '104,136 104,102 76,86' }),
    IlluPlate(72, 86, SMALL_PLATE),
  ],
  'bi-dumbbell-fly': [
    FLAT_BENCH,
    IlluDumbbell(102, 66, { ...HORIZONTAL, ghost: true }),
    figure({ ...ON_FLAT_BENCH, arms: '102,136 120,112 133,86' }),
    IlluDumbbell(136, 80, HORIZONTAL),
  ],
  'bi-lever-lying-press': [
    INCLINE_BENCH,
    figure({ ...ON_INCLINE_BENCH, arms: '98,127 120,108 128,80' }),
    equipment('116,74 140,84 / 128,78 182,52'),
    disc(196, 46, 15),
  ],
  'bi-db-bench-press': [
    FLAT_BENCH,
    IlluDumbbell(104, 66, { ...HORIZONTAL, ghost: true }),
    figure({ ...ON_FLAT_BENCH, arms: '102,136 128,120 108,104' }),
    IlluDumbbell(104, 100, HORIZONTAL),
  ],
  'bi-smith-bench-press': [FLAT_BENCH, support('110,24 110,204'), BAR_ON_CHEST],
  'bi-incline-db-press': [
    INCLINE_BENCH,
    figure({ ...ON_INCLINE_BENCH, arms: '98,127 114,102 114,72' }),
    IlluDumbbell(114, 66, HORIZONTAL),
  ],
  'bi-db-pullover': [FLAT_BENCH, figure({ ...ON_FLAT_BENCH, arms: '104,136 76,108 44,112' }), IlluDumbbell(38, 114)],
  'bi-close-grip-bench': [FLAT_BENCH, figure({ ...ON_FLAT_BENCH, arms: '102,136 126,122 136,98' }), IlluPlate(136, 96)],
};
