/*
 * Holds hand-placed coordinates for the squat and hinge drawings, keyed by exercise id. An entry
 * lists its pieces (floor, supports, body, implement); exerciseArt spreads the entries into one
 * table and illustrationLookup flattens each by one level, so list order is paint order and a
 * later piece lies over an earlier one. Symmetric front views give one side and let `both` mirror
 * it across x 128, while side views spell out the joints. Coordinates must be unsigned whole
 * numbers, because `readPoints` matches only digits around a comma.
 */
import { figure, frontTrunk } from '@/illustrations/figures';
import {
  HORIZONTAL,
  IlluBarbell,
  IlluDumbbell,
  IlluGround,
  IlluKettlebell,
  IlluPlate,
  SMALL_PLATE,
} from '@/illustrations/shapes';
import { both, support } from '@/illustrations/strokes';

/** From the front, on a floor at 216, shoulders at y 96. */
const HALF_SQUAT = { ...frontTrunk(96, 155), legs: both('115,155 88,178 102,210 / 88,212 108,212') };
/**
 * Spread into one flat Drawing, so it counts as a single piece in an entry. The hands end at 86,96
 * and, mirrored, at 170,96, just under the bar at y 94; if the shoulders of HALF_SQUAT move, arms
 * and bar must move with them.
 */
const BACK_SQUAT = [...figure({ ...HALF_SQUAT, arms: both('109,96 94,122 86,96') }), ...IlluBarbell(94)];

/** From the side, on a floor at 208, shoulders at 154,106. */
const BENT_OVER = { head: '174,96', trunk: '154,106 100,130', legs: '100,130 116,166 112,202 130,204' };

/** The top of a hip thrust: one line from the shoulders to the knee. */
export const HIP_BRIDGE = {
  head: '56,134',
  trunk: '78,138 134,138',
  legs: '134,138 172,142 174,184 190,186',
  arms: '80,138 96,160 98,182',
};
/**
 * Brings its own floor at 190, so an entry that uses it needs no IlluGround. The pad spans x 36 to
 * 86 at y 153, which puts the shoulders of HIP_BRIDGE (78,138) above it, and the toes at y 186
 * stay 4 units over the floor.
 */
export const BENCH_UNDER_SHOULDERS = [...IlluGround(190), ...support('36,153 86,153 / 60,153 60,188')];

/**
 * Arms, bar and floor are tied by numbers alone, so move them together. A wide grip needs a longer
 * bar: in the snatch the hands are at x 78, and `half: 98` puts the plates at x 40 and 50, whereas
 * the default 76 would put them at 62 and 72, right beside the hands. The Smith rails at x 56 and
 * 200 likewise stay inside plates drawn at 38 and 48.
 */
export const SQUATS = {
  'bi-squat': [IlluGround(216), BACK_SQUAT],
  'bi-goblet-squat': [
    IlluGround(212),
    figure({
      ...frontTrunk(98, 160),
      legs: both('115,160 84,174 98,206 / 84,208 104,208'),
      arms: both('109,98 98,128 120,112'),
    }),
    IlluKettlebell(128, 128),
  ],
  'bi-smith-squat': [
    IlluGround(216),
    support(both('56,34 56,214')),
    figure({ ...HALF_SQUAT, arms: both('109,96 94,122 86,96') }),
    IlluBarbell(94, { half: 100 }),
  ],
  'bi-front-squat': [
    IlluGround(216),
    figure({ ...HALF_SQUAT, arms: both('109,96 100,116 114,100') }),
    IlluBarbell(101),
  ],
  'bi-power-snatch': [
    IlluGround(226),
    figure({
      ...frontTrunk(92, 151),
      legs: both('115,151 100,185 108,220 / 96,222 116,222'),
      arms: both('109,92 78,42'),
    }),
    IlluBarbell(40, { half: 98 }),
  ],
  'bi-overhead-squat': [
    IlluGround(218),
    figure({
      ...frontTrunk(114, 173),
      legs: both('115,173 80,180 96,212 / 82,214 102,214'),
      arms: both('109,114 78,62'),
    }),
    IlluBarbell(60, { half: 98 }),
  ],
  'bi-lateral-lunge': [
    IlluGround(212),
    figure({
      head: '102,76',
      trunk: '102,89 102,157 / 83,98 121,98 / 89,157 115,157',
      legs: '89,157 60,174 70,206 / 56,208 76,208 / 115,157 188,206 / 184,208 204,208',
      arms: '83,98 76,126 102,118 / 121,98 128,126 102,118',
    }),
  ],
  'bi-deep-squat-hold': [
    IlluGround(200),
    figure({
      ...frontTrunk(106, 170),
      legs: both('115,170 80,160 96,194 / 82,196 102,196'),
      arms: both('109,106 98,138 128,126'),
    }),
  ],
};

/**
 * The implement is centred on or near the last arm point, so a changed hand means a changed plate.
 * In the hip thrust the plate's centre is y 116 and its radius 22, so it rests exactly on the hip
 * line at 138. The ghost plate of the power clean comes before the figure to stay behind the body.
 */
export const HINGES = {
  'bi-deadlift': [
    IlluGround(208),
    figure({
      head: '168,96',
      trunk: '148,106 94,130',
      legs: '94,130 114,164 114,202 132,204',
      arms: '146,108 146,170',
    }),
    IlluPlate(146, 176),
  ],
  'bi-rdl': [
    IlluGround(212),
    figure({
      head: '162,77',
      trunk: '146,92 103,132',
      legs: '103,132 114,169 116,206 134,208',
      arms: '145,94 140,152',
    }),
    IlluPlate(140, 156),
  ],
  'bi-bent-row': [
    IlluGround(208),
    figure({ ...BENT_OVER, arms: '152,108 118,92 136,138' }),
    IlluPlate(140, 146, SMALL_PLATE),
  ],
  'bi-kettlebell-swing': [
    IlluGround(208),
    figure({ head: '146,92', trunk: '126,103 73,129', legs: '73,129 94,164 88,202 106,204', arms: '124,106 176,132' }),
    IlluKettlebell(182, 150),
  ],
  'bi-db-row': [
    IlluGround(208),
    figure({ ...BENT_OVER, arms: '148,112 116,158 / 152,106 126,84 156,128' }),
    IlluDumbbell(160, 136, HORIZONTAL),
  ],
  'bi-hip-thrust': [BENCH_UNDER_SHOULDERS, figure(HIP_BRIDGE), IlluPlate(134, 116)],
  'bi-sumo-deadlift': [
    IlluGround(212),
    figure({
      head: '146,84',
      trunk: '133,102 99,150',
      legs: '99,150 132,170 124,206 142,208',
      arms: '133,104 138,178',
    }),
    IlluPlate(138, 182),
  ],
  'bi-good-morning': [
    IlluGround(204),
    figure({
      head: '182,118',
      trunk: '158,118 98,124',
      legs: '98,124 112,160 112,198 130,200',
      arms: '154,118 140,142 150,100',
    }),
    IlluPlate(148, 96, SMALL_PLATE),
  ],
  'bi-power-clean': [
    IlluGround(222),
    IlluPlate(140, 196, { ghost: true }),
    figure({
      head: '116,72',
      trunk: '114,94 104,152',
      legs: '104,152 134,180 120,216 138,218',
      arms: '114,96 158,104 128,88',
    }),
    IlluPlate(130, 86),
  ],
  'bi-single-leg-rdl': [
    IlluGround(202),
    figure({
      head: '202,118',
      trunk: '180,120 121,122',
      legs: '121,122 128,159 122,196 140,198 / 121,122 46,124 46,140',
      arms: '178,122 178,170',
    }),
    IlluDumbbell(178, 176, HORIZONTAL),
  ],
};
