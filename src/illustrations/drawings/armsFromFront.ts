/*
 * Describes arm exercises as data: each key is an exercise id, each value the list of parts that
 * make up its drawing, from the floor to the weights. Shared poses are spread into `figure` and
 * given their own arms, while ready lists such as `STANDING` are put in whole. In the coordinate
 * strings a space parts two points and a slash begins a new stroke. Nothing ties the parts
 * together but their numbers, so a moved hand needs its weight moved too.
 */
import { body, figure, frontTrunk, IlluFrontFigure, IlluSideFigure } from '@/illustrations/figures';
import { HORIZONTAL, IlluBarbell, IlluDumbbell, IlluGround } from '@/illustrations/shapes';
import { both, equipment, support } from '@/illustrations/strokes';

/** Shoulders at y 103. */
export const SEATED_FRONT = { ...frontTrunk(103, 162), legs: both('115,162 96,178 100,220 / 88,222 108,222') };
/**
 * The seat at y 174 is 12 below the hips of `SEATED_FRONT` at 162. Its post ends at 224, just
 * above the floor at 226.
 */
export const SEAT_FROM_FRONT = [...IlluGround(226), ...support('88,174 168,174 / 128,174 128,224')];

/** Shoulders at y 92. */
const STANDING = [...IlluGround(232), ...IlluFrontFigure(232)];
/** Shoulders at y 80. */
const STANDING_HIGHER = [...IlluGround(220), ...IlluFrontFigure(220)];
/** Shoulders at y 92, on a floor at 228. */
const SOFT_KNEES = { ...frontTrunk(92, 151), legs: both('115,151 106,186 111,222 / 99,224 119,224') };

/**
 * The arms begin at the height given first to `frontTrunk`, and the legs at the second: 104 and
 * 163 in 'bi-thruster'. The two stay 59 apart, which keeps the trunk's length from pose to pose.
 * Each bar is 2 above the end of the arms, as with 38 and 36 in 'bi-ohp'. Dumbbells are placed
 * singly, and the x of a pair adds up to 256, as 90 and 166 do.
 */
export const VERTICAL_PRESSES = {
  'bi-ohp': [STANDING, body(both('109,92 86,70 92,38')), IlluBarbell(36)],
  'bi-db-shoulder-press': [
    SEAT_FROM_FRONT,
    figure({ ...SEATED_FRONT, arms: both('109,103 86,83 90,52') }),
    IlluDumbbell(90, 47, HORIZONTAL),
    IlluDumbbell(166, 47, HORIZONTAL),
  ],
  'bi-thruster': [
    IlluGround(228),
    figure({
      ...frontTrunk(104, 163),
      legs: both('115,163 94,188 112,222 / 100,224 120,224'),
      arms: both('109,104 97,76 96,46'),
    }),
    IlluBarbell(44),
  ],
  'bi-seated-barbell-press': [
    SEAT_FROM_FRONT,
    support(both('44,70 44,224')),
    figure({ ...SEATED_FRONT, arms: both('109,103 88,81 92,50') }),
    IlluBarbell(48, { half: 88 }),
  ],
  'bi-arnold-press': [
    IlluGround(228),
    figure({ ...SOFT_KNEES, arms: both('109,92 110,124 102,88') }),
    IlluDumbbell(100, 80, HORIZONTAL),
    IlluDumbbell(156, 80, HORIZONTAL),
  ],
  'bi-push-press': [
    IlluGround(232),
    figure({
      ...frontTrunk(93, 152),
      legs: both('115,152 109,189 111,226 / 99,228 119,228'),
      arms: both('109,93 100,63 101,32'),
    }),
    IlluBarbell(30),
  ],
};

/**
 * Where the two sides differ, the arms are written as two strokes, from the shoulder at x 147 and
 * from the one at 109, which mirror each other about 128. 'bi-standing-side-bend' tilts the
 * shoulder line from 94,102 to 129,87, and its arms begin at just these ends. The trunk of
 * 'bi-rear-delt-fly' is only 32 high, from 98 to 130, because the body leans towards the viewer.
 */
export const RAISES_AND_FLIES = {
  'bi-lateral-raise': [STANDING_HIGHER, body(both('109,80 80,84 52,88')), IlluDumbbell(46, 89), IlluDumbbell(210, 89)],
  'bi-pec-deck': [
    SEAT_FROM_FRONT,
    figure({ ...SEATED_FRONT, arms: both('109,103 76,103 76,72') }),
    equipment(both('87,60 87,92')),
  ],
  'bi-machine-lateral-raise': [
    SEAT_FROM_FRONT,
    figure({ ...SEATED_FRONT, arms: both('109,103 78,103 63,128') }),
    equipment(both('72,91 96,91')),
  ],
  'bi-reverse-fly-machine': [
    SEAT_FROM_FRONT,
    figure({ ...SEATED_FRONT, arms: both('109,103 50,103') }),
    equipment(both('46,86 46,120')),
  ],
  'bi-rear-delt-fly': [
    IlluGround(208),
    figure({
      head: '128,82',
      trunk: '128,95 128,130 / 109,98 147,98 / 115,130 141,130',
      legs: both('115,130 109,166 112,202 / 100,204 120,204'),
      arms: both('109,98 80,101 52,107'),
    }),
    IlluDumbbell(46, 108),
    IlluDumbbell(210, 108),
  ],
  'bi-doorway-chest-stretch': [
    IlluGround(228),
    support(both('66,30 66,226')),
    figure({ ...SOFT_KNEES, arms: both('109,92 76,92 76,60') }),
  ],
  'bi-overhead-triceps-stretch': [
    IlluGround(228),
    figure({ ...SOFT_KNEES, arms: '147,92 156,42 140,84 / 109,92 96,50 122,34 152,40' }),
  ],
  'bi-cross-body-shoulder': [
    IlluGround(228),
    figure({ ...SOFT_KNEES, arms: '147,92 112,104 72,104 / 109,92 94,128 108,96' }),
  ],
  'bi-standing-side-bend': [
    IlluGround(232),
    figure({
      head: '102,75',
      trunk: '108,87 122,122 128,151 / 94,102 129,87 / 115,151 141,151',
      legs: both('115,151 111,226 / 99,228 119,228'),
      arms: '129,87 124,52 90,38 / 94,102 90,132 94,160',
    }),
  ],
};

/**
 * 'bi-barbell-curl' has two bars: the ghost at 156 comes before the figure and is painted behind
 * it, the held one at 90 comes last, where the forearms end.
 */
export const CURLS = {
  'bi-barbell-curl': [
    IlluGround(220),
    IlluBarbell(156, { ghost: true }),
    IlluFrontFigure(220),
    body(both('109,80 104,116 96,90')),
    IlluBarbell(90),
  ],
  'bi-hammer-curl': [STANDING_HIGHER, body(both('109,80 104,118 92,98')), IlluDumbbell(88, 94), IlluDumbbell(168, 94)],
  'bi-concentration-curl': [
    SEAT_FROM_FRONT,
    figure({ ...SEATED_FRONT, arms: '109,103 102,140 92,112 / 147,103 160,134 156,168' }),
    IlluDumbbell(90, 106, HORIZONTAL),
  ],
};

/**
 * Seen from the side, so one arm is enough. The shoulder is 140 above the floor: a floor at 220
 * puts it at 80, one at 232 at 92. A new floor means moving the arm and the weight by as much.
 */
export const SAGITTAL_ARM_MOVES = {
  'bi-front-raise': [IlluGround(220), IlluSideFigure(220), body('110,80 168,90'), IlluDumbbell(174, 91, HORIZONTAL)],
  'bi-overhead-tricep': [
    IlluGround(232),
    IlluSideFigure(232),
    body('110,92 124,80 120,40 78,52'),
    IlluDumbbell(72, 60),
  ],
};

/**
 * 'bi-shrug' writes out its trunk to raise the shoulders: the ends of their line are at 70, its
 * middle at 80. The arms must then begin at 103,70.
 */
export const UPRIGHT_LIFTS = {
  'bi-shrug': [
    IlluGround(220),
    figure({
      head: '128,58',
      trunk: '128,71 128,139 / 103,70 128,80 153,70 / 115,139 141,139',
      legs: both('115,139 113,214 / 101,216 121,216'),
      arms: both('103,70 94,136'),
    }),
    IlluDumbbell(92, 144),
    IlluDumbbell(164, 144),
  ],
  'bi-sumo-high-pull': [
    IlluGround(220),
    figure({
      ...frontTrunk(88, 147),
      legs: both('115,147 92,178 86,214 / 72,216 92,216'),
      arms: both('109,88 84,68 118,96'),
    }),
    IlluBarbell(98, { half: 88 }),
  ],
};
