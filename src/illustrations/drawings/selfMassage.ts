/*
 * Draws self-massage exercises, each with a body resting on a roller or pressing on a small ball.
 * The massaged part is shown only by where the roller or ball sits along the body, so its x
 * position carries the meaning of the drawing. The pose, the ground and the tool are separate
 * values that must be kept in step.
 */
import { figure } from '@/illustrations/figures';
import { IlluGround } from '@/illustrations/shapes';
import { type Drawing, disc, support } from '@/illustrations/strokes';

/**
 * Derives the centre from the ground so that rollers rest alike at different floor heights. For a
 * ground at 180 the centre is at y 163 and, with radius 11, the roller spans 152 to 174, leaving a
 * gap of 6 below it.
 */
const roller = (x: number, groundY: number): Drawing => disc(x, groundY - 17, 11);

/**
 * Each roller gets the same ground height as the IlluGround beside it; changing one alone would
 * float or sink it. The body passes just above the roller's top: at x 178 the calf is near y 145
 * and the roller begins at 152. Balls are placed directly, with the same gap of 6 on the floor, as
 * 208 plus radius 6 gives 214 over a ground at 220. Against a wall the gap is sideways: the chest
 * ball's edge reaches x 156 before a wall at 164, and the traps ball's reaches 89 before one at
 * 82.
 */
export const SELF_MASSAGE = {
  'bi-mfr-calves': [
    IlluGround(180),
    roller(178, 180),
    figure({ head: '64,96', trunk: '74,116 116,156', legs: '116,156 198,142 202,126', arms: '74,116 62,174' }),
  ],
  'bi-mfr-hamstrings': [
    IlluGround(182),
    roller(140, 182),
    figure({ head: '62,88', trunk: '72,108 114,142', legs: '114,142 152,146 196,168 204,154', arms: '72,108 60,176' }),
  ],
  'bi-mfr-quads': [
    IlluGround(166),
    roller(104, 166),
    figure({
      head: '202,114',
      trunk: '180,122 122,130',
      legs: '122,130 46,136 36,148',
      arms: '180,122 180,160 210,160',
    }),
  ],
  'bi-mfr-adductors': [
    IlluGround(170),
    roller(124, 170),
    figure({
      head: '202,114',
      trunk: '180,122 116,122',
      legs: '116,122 44,154 34,164 / 116,122 146,140 98,138',
      arms: '180,122 180,164 210,164',
    }),
  ],
  'bi-mfr-it-band': [
    IlluGround(174),
    roller(142, 174),
    figure({
      head: '50,118',
      trunk: '72,128 128,136',
      legs: '128,136 212,148 / 128,136 166,120 176,168 190,170',
      arms: '72,128 72,168 44,168',
    }),
  ],
  'bi-mfr-glutes': [
    IlluGround(190),
    roller(118, 190),
    figure({
      head: '74,94',
      trunk: '82,114 118,153',
      legs: '118,153 162,138 180,184 196,186 / 118,153 126,112 166,126 176,116',
      arms: '82,114 66,184',
    }),
  ],
  'bi-mfr-thoracic': [
    IlluGround(176),
    roller(92, 176),
    figure({
      head: '56,128',
      trunk: '78,136 136,146',
      legs: '136,146 170,126 186,170 202,172',
      arms: '80,136 78,100 52,110',
    }),
  ],
  'bi-mfr-lats': [
    IlluGround(162),
    roller(92, 162),
    figure({ head: '64,116', trunk: '84,124 144,146', legs: '144,146 222,155', arms: '84,126 56,146 26,156' }),
  ],
  'bi-mfr-piriformis-ball': [
    IlluGround(190),
    disc(118, 178, 6),
    figure({
      head: '74,104',
      trunk: '82,124 118,163',
      legs: '118,163 160,142 180,184 196,186 / 118,163 124,118 164,130 174,120',
      arms: '82,124 66,184',
    }),
  ],
  'bi-mfr-chest-ball': [
    IlluGround(220),
    support('164,30 164,218'),
    figure({ head: '128,59', trunk: '134,81 128,139', legs: '128,139 112,214 130,216', arms: '134,83 154,76 158,50' }),
    disc(149, 102, 7),
  ],
  'bi-mfr-foot-ball': [
    IlluGround(220),
    figure({
      head: '116,58',
      trunk: '115,80 114,139',
      legs: '114,139 112,214 128,216 / 114,139 146,162 150,194 170,194',
      arms: '115,82 100,138',
    }),
    disc(160, 208, 6),
  ],
  'bi-mfr-traps-ball': [
    IlluGround(220),
    support('82,30 82,218'),
    figure({
      head: '118,66',
      trunk: '112,88 122,146',
      legs: '122,146 150,176 146,214 164,216',
      arms: '112,90 140,140',
    }),
    disc(96, 90, 7),
  ],
};
