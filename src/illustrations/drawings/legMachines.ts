/*
 * Draws leg machines and a few lower-body stretches, combining a posed figure with a frame, pads
 * and weights. Frames and poses that serve several exercises are held in constants, and some come
 * from neighbouring drawing modules, so an edit to the seated front pose or the hip bridge there
 * also shifts drawings here. Pads and lever arms are positioned against the limbs by literal
 * coordinates, which have to follow any change to a pose.
 */
import { figure } from '@/illustrations/figures';
import { IlluBench, IlluGround, weightStack } from '@/illustrations/shapes';
import { both, circle, disc, equipment, support } from '@/illustrations/strokes';
import { SEAT_FROM_FRONT, SEATED_FRONT } from './armsFromFront';
import { BENCH_UNDER_SHOULDERS, HIP_BRIDGE } from './squatsAndHinges';

/**
 * Kept as plain pose data and passed to figure by each kickback entry. The first leg stands,
 * ending at y 218 over a ground at 222; the second swings back from the same hip at 118,141 to a
 * foot between 46,158 and 48,174. The foot plate drawn by both entries, from 34,146 to 38,186,
 * runs just behind that sole.
 */
const KICKING_BACK = {
  head: '180,90',
  trunk: '166,107 118,141',
  legs: '118,141 122,216 140,218 / 118,141 46,158 48,174',
  arms: '164,110 190,132 206,102',
};
/**
 * The short bar at y 102 reaches from the post at x 218 back to x 200, where the hand of
 * KICKING_BACK ends at 206,102. Moving either the post or the arm breaks that grip in both
 * kickback drawings.
 */
const KICKBACK_FRAME = [...IlluGround(222, 28, 228), ...support('218,80 218,220 / 218,102 200,102')];

/** Seat, post and backrest for a figure with the hip at 92,152. */
const EXTENSION_SEAT = [...IlluGround(216), ...support('74,104 78,166 126,166 / 98,166 98,214')];

/**
 * The side of the shin a round pad sits on shows which way the leg pushes. The leg extension pad
 * at 162,127 lies above the shin, which the leg lifts, while the seated curl pad at 117,182 lies
 * behind it. On lever machines the weight disc is centred about one radius beyond the end of its
 * arm, so the rim touches it: the lever leg extension arm ends at 152,180 and the disc at 150,194
 * with radius 14 tops out at y 180. Resizing a disc therefore means moving its centre too.
 */
export const LEG_MACHINES = {
  'bi-leg-press': [
    IlluGround(214),
    support('30,152 108,186 134,186 / 108,186 108,212 / 150,212 228,124'),
    figure({ head: '42,139', trunk: '62,149 116,172', legs: '116,172 176,122 168,108', arms: '64,151 84,176 112,190' }),
    equipment('164,90 200,134'),
  ],
  'bi-leg-curl': [
    IlluGround(204),
    support('46,152 186,152 / 72,152 72,202'),
    figure({
      head: '56,132',
      trunk: '78,138 138,138',
      legs: '138,138 180,140 166,100 178,92',
      arms: '80,140 70,168 46,156',
    }),
    disc(152, 106, 8),
  ],
  'bi-leg-ext': [
    EXTENSION_SEAT,
    figure({
      head: '92,71',
      trunk: '91,93 92,152',
      legs: '92,152 132,152 172,140 180,126',
      arms: '91,95 80,128 82,162',
    }),
    disc(162, 127, 8),
  ],
  'bi-calf-raise': [
    IlluGround(230),
    support('130,228 130,206 186,206 186,228 / 178,206 178,40'),
    figure({ head: '116,52', trunk: '116,74 116,133', legs: '116,133 116,208 138,198', arms: '116,78 130,136' }),
    equipment('104,72 178,72'),
  ],
  'bi-hyperext': [
    IlluGround(222),
    support('100,134 146,178 / 124,158 124,220'),
    figure({
      head: '62,67',
      trunk: '78,83 120,125',
      legs: '120,125 148,156 184,170 180,186',
      arms: '80,85 76,116 98,132',
    }),
    disc(188, 154, 8),
  ],
  'bi-leg-press-45': [
    IlluGround(222),
    support('30,142 96,196 124,196 / 100,196 100,220 / 130,220 226,106'),
    figure({
      head: '44,132',
      trunk: '61,146 106,182',
      legs: '106,182 122,144 156,122 148,108',
      arms: '63,148 78,176 102,196',
    }),
    equipment('146,92 186,140 / 166,116 180,104'),
    disc(192, 94, 15),
  ],
  'bi-lever-leg-ext': [
    EXTENSION_SEAT,
    figure({
      head: '88,71',
      trunk: '88,93 94,152',
      legs: '94,152 134,150 172,134 178,120',
      arms: '88,95 78,128 82,162',
    }),
    equipment('160,128 152,180'),
    disc(160, 122, 8),
    disc(150, 194, 14),
  ],
  'bi-seated-leg-curl': [
    EXTENSION_SEAT,
    support('112,138 138,138'),
    circle('illu-ghost', 180, 166, 8),
    figure({
      head: '92,71',
      trunk: '91,93 92,152',
      legs: '92,152 142,152 130,190 146,196',
      arms: '91,95 80,128 82,162',
    }),
    disc(117, 182, 8),
  ],
  'bi-standing-leg-curl': [
    IlluGround(222),
    support('190,60 190,220 / 190,104 166,104 / 148,160 148,190'),
    figure({
      head: '120,60',
      trunk: '118,82 116,141',
      legs: '116,141 116,216 134,218 / 116,141 134,178 88,176 84,192',
      arms: '118,84 140,106 168,104',
    }),
    disc(94, 161, 8),
  ],
  'bi-glute-kickback': [KICKBACK_FRAME, weightStack(196, 166, 216), figure(KICKING_BACK), equipment('34,146 38,186')],
  'bi-lever-glute-kickback': [
    KICKBACK_FRAME,
    figure(KICKING_BACK),
    equipment('34,146 38,186 74,198'),
    disc(88, 202, 14),
  ],
  'bi-hip-thrust-machine': [
    BENCH_UNDER_SHOULDERS,
    figure(HIP_BRIDGE),
    equipment('118,125 146,125 / 146,125 202,158'),
    disc(214, 166, 14),
  ],
  'bi-squat-machine': [
    IlluGround(220),
    support('90,92 104,176 / 128,216 190,204'),
    figure({
      head: '110,82',
      trunk: '110,104 118,164',
      legs: '118,164 160,168 150,203 170,199',
      arms: '110,108 136,128 128,102',
    }),
    equipment('122,100 96,98 58,148'),
    disc(50, 160, 15),
  ],
  'bi-hip-flexor-stretch': [
    IlluGround(218),
    support('204,70 204,216 / 204,122 180,122'),
    equipment('44,211 104,211'),
    figure({
      head: '122,85',
      trunk: '121,107 120,166',
      legs: '120,166 158,172 162,212 180,214 / 120,166 96,200 54,200',
      arms: '121,109 150,126 180,122',
    }),
  ],
  'bi-hamstring-stretch': [
    IlluGround(212),
    IlluBench(166, 30, 222, 212),
    figure({ head: '48,148', trunk: '70,153 129,153', legs: '129,153 206,153 210,138 / 129,153 155,80 141,74' }),
    equipment('168,84 157,116'),
  ],
};

/**
 * The pads tell the two machines apart. With the midline at x 128, the adduction pad at x 93 is
 * inside the knee at 78, so the legs press inwards; the abduction pad at x 97 is outside the knee
 * at 111, so they press outwards. Each foot is a separate flat stroke after the slash, two units
 * under the end of the shin. Legs and arms come after the SEATED_FRONT spread so that they
 * override it.
 */
export const HIP_MACHINES = {
  'bi-hip-adduction': [
    SEAT_FROM_FRONT,
    figure({
      ...SEATED_FRONT,
      legs: both('115,162 78,182 70,220 / 58,222 78,222'),
      arms: both('109,103 96,132 90,162'),
    }),
    equipment(both('93,186 93,208')),
  ],
  'bi-hip-abduction': [
    SEAT_FROM_FRONT,
    figure({
      ...SEATED_FRONT,
      legs: both('115,162 111,182 111,220 / 99,222 119,222'),
      arms: both('109,103 92,132 80,164'),
    }),
    equipment(both('97,176 97,204')),
  ],
};
