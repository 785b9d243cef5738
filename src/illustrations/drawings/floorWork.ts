/*
 * Builds the line drawings for floor exercises, each a list of stroke groups filed under an
 * exercise id. Poses are strings of x,y points, with y growing downwards, so a ground at 172 lies
 * below a shoulder at 108. A slash starts a new stroke, which is how a second arm or leg is added
 * from the same joint. The ground height, the figure and any props are separate literals with
 * nothing tying them together, so moving one means moving the others by hand. Everything is built
 * once, when the module loads.
 */
import { figure, frontTrunk } from '@/illustrations/figures';
import { IlluGround } from '@/illustrations/shapes';
import { both, disc, equipment, support } from '@/illustrations/strokes';

/** Head to the left, on a floor at 172, shoulder at 72,108. */
const HIGH_PLANK = { head: '51,99', trunk: '72,108 128,130', legs: '128,130 200,156 198,167' };

/**
 * In a side view the legs string begins at the last trunk point, the hip, and the joint opens up
 * if only one is edited: the plank trunk ends at 128,130 and its legs start there. Hands and feet
 * stop a few units short of the ground, as with plank toes at 167 over a floor at 172; the
 * clapping push-up leaves its hands at 144 over 182, so they read as airborne. Keys after a
 * HIGH_PLANK spread replace its values, so order matters. The mountain climber reuses the straight
 * leg and appends a bent one, again from 128,130.
 */
export const FLOOR_WORK = {
  'bi-pushup': [IlluGround(172), figure({ ...HIGH_PLANK, arms: '72,108 72,166 62,167' })],
  'bi-plank': [
    IlluGround(164),
    figure({ head: '54,119', trunk: '76,124 134,134', legs: '134,134 208,148 206,159', arms: '76,124 76,158 46,158' }),
  ],
  'bi-crunch': [
    IlluGround(172),
    figure({
      head: '66,126',
      trunk: '84,142 110,160 140,162',
      legs: '140,162 164,126 184,166 202,168',
      arms: '86,143 96,110 70,108',
    }),
  ],
  'bi-ab-wheel': [
    IlluGround(178),
    figure({ head: '78,110', trunk: '98,120 156,136', legs: '156,136 174,171 214,171', arms: '98,122 74,142 50,160' }),
    disc(48, 161, 13),
    disc(48, 161, 2),
  ],
  'bi-russian-twist': [
    IlluGround(184),
    figure({
      head: '72,108',
      trunk: '84,126 118,175',
      legs: '118,175 150,146 180,177 192,164',
      arms: '85,128 112,140 134,122',
    }),
  ],
  'bi-mountain-climber': [
    IlluGround(172),
    figure({
      ...HIGH_PLANK,
      legs: `${HIGH_PLANK.legs} / 128,130 98,148 134,156 134,162`,
      arms: '72,108 72,166 62,167',
    }),
  ],
  'bi-dead-bug': [
    IlluGround(178),
    figure({
      head: '48,160',
      trunk: '70,164 130,164',
      legs: '130,164 134,122 172,118 178,106 / 130,164 206,156 212,142',
      arms: '74,164 76,102 / 74,166 92,173 120,173',
    }),
  ],
  'bi-bird-dog': [
    IlluGround(176),
    figure({
      head: '72,104',
      trunk: '92,116 150,118',
      legs: '150,118 148,166 184,171 / 150,118 226,110',
      arms: '92,116 92,170 / 92,118 28,128',
    }),
  ],
  'bi-side-plank': [
    IlluGround(186),
    figure({
      head: '56,135',
      trunk: '78,142 134,159',
      legs: '134,159 208,180',
      arms: '78,142 78,180 50,180 / 78,142 84,80',
    }),
  ],
  'bi-shoulder-tap-plank': [
    IlluGround(172),
    figure({ ...HIGH_PLANK, arms: '72,108 72,166 62,167 / 80,111 102,144 74,124' }),
  ],
  'bi-bear-crawl': [
    IlluGround(178),
    figure({
      head: '64,110',
      trunk: '86,114 148,114',
      legs: '148,114 126,150 160,162 156,173 / 148,114 164,150 202,160 200,173',
      arms: '86,114 70,172 / 86,114 100,172',
    }),
  ],
  'bi-clap-pushup': [
    IlluGround(182),
    figure({
      head: '56,88',
      trunk: '76,99 129,127',
      legs: '129,127 198,164 196,177',
      arms: '76,99 96,126 70,144 / 76,99 60,124 70,144',
    }),
  ],
  'bi-handstand-pushup': [
    IlluGround(226),
    support('166,30 166,224'),
    figure({ head: '122,200', trunk: '126,178 138,120', legs: '138,120 156,46 144,36', arms: '126,178 92,188 94,220' }),
  ],
  'bi-hollow-hold': [
    IlluGround(172),
    figure({
      head: '80,118',
      trunk: '88,140 112,162 140,164',
      legs: '140,164 212,130 224,124',
      arms: '88,144 58,138 30,118',
    }),
  ],
  'bi-copenhagen-plank': [
    IlluGround(180),
    support('180,142 226,142 / 212,142 212,178'),
    figure({
      head: '48,134',
      trunk: '70,136 129,133',
      legs: '129,133 204,130 / 129,133 156,162 194,160',
      arms: '70,136 70,174 42,174',
    }),
  ],
  'bi-inchworm': [
    IlluGround(196),
    figure({ head: '72,144', trunk: '94,136 142,104', legs: '142,104 178,190 160,192', arms: '94,136 88,190 76,191' }),
  ],
  'bi-cat-cow': [
    IlluGround(182),
    figure({
      head: '182,138',
      trunk: '162,122 146,106 128,102 112,110 102,128',
      legs: '102,128 102,175 60,175',
      arms: '160,122 158,176',
    }),
  ],
  'bi-thoracic-rotation': [
    IlluGround(196),
    figure({
      head: '184,132',
      trunk: '162,136 102,142',
      legs: '102,142 102,189 60,189',
      arms: '162,136 162,190 / 160,136 158,104 148,74',
    }),
  ],
  'bi-hip-90-90': [
    IlluGround(190),
    figure({
      head: '110,88',
      trunk: '110,101 110,170 / 91,110 129,110 / 97,170 123,170',
      legs: '97,170 128,184 160,184 / 123,170 172,158 204,184',
      arms: '91,110 74,146 66,184 / 129,110 144,140 148,158',
    }),
  ],
  'bi-childs-pose': [
    IlluGround(166),
    figure({
      head: '156,140',
      trunk: '134,138 102,126 74,136',
      legs: '74,136 112,159 62,160',
      arms: '134,140 166,160 212,160',
    }),
  ],
  'bi-cobra': [
    IlluGround(178),
    figure({
      head: '182,102',
      trunk: '170,122 152,152 124,170',
      legs: '124,170 50,171 36,172',
      arms: '170,122 174,172 186,173',
    }),
  ],
  'bi-downward-dog': [
    IlluGround(186),
    figure({ head: '148,158', trunk: '156,132 114,90', legs: '114,90 66,180 84,182', arms: '156,132 200,180 212,181' }),
  ],
  'bi-seated-forward-fold': [
    IlluGround(176),
    figure({
      head: '146,118',
      trunk: '124,124 96,140 80,168',
      legs: '80,168 178,169 182,150',
      arms: '122,126 148,146 176,150',
    }),
  ],
  'bi-supine-hamstring-strap': [
    IlluGround(190),
    figure({
      head: '52,172',
      trunk: '74,180 133,181',
      legs: '133,181 208,182 212,168 / 133,181 142,100 126,98',
      arms: '76,180 92,156 100,132',
    }),
    equipment('100,130 126,88 146,90'),
  ],
  'bi-pigeon-pose': [
    IlluGround(166),
    figure({
      head: '180,136',
      trunk: '158,138 104,140',
      legs: '104,140 66,158 30,160 / 104,140 140,159 108,160',
      arms: '158,140 188,160 224,160',
    }),
  ],
  'bi-butterfly-stretch': [
    IlluGround(196),
    figure({ ...frontTrunk(102, 162), legs: both('115,162 72,170 122,189'), arms: both('109,102 102,142 120,180') }),
  ],
  'bi-frog-stretch': [
    IlluGround(184),
    figure({
      head: '128,104',
      trunk: '106,122 150,122',
      legs: both('112,128 58,178 40,166'),
      arms: both('106,122 104,152 114,180'),
    }),
  ],
  'bi-lat-prayer-stretch': [
    IlluGround(196),
    support('164,146 222,146 / 204,146 204,194'),
    figure({ head: '142,164', trunk: '128,144 70,150', legs: '70,150 96,189 50,190', arms: '128,144 172,135 160,104' }),
  ],
  'bi-supine-twist': [
    IlluGround(162),
    figure({
      head: '54,144',
      trunk: '76,152 136,153',
      legs: '136,153 166,124 200,148 / 136,153 170,142 198,157',
      arms: '80,152 94,130 114,132',
    }),
  ],
};
