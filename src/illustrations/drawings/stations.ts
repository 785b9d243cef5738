/*
 * Holds coordinates for drawings whose frame, bench or cable matters as much as the body, again as
 * lists of pieces painted in order. `tower` bundles the floor and a right-hand cable stack, so an
 * entry built on it adds only a figure and a cable that starts at the pulley coordinates passed
 * in. Where the standard side figure fits, IlluSideFigure supplies everything but the arm, and a
 * separate `body` stroke adds that. No code links hand, handle and cable: they meet because their
 * numbers agree.
 */
import { body, figure, IlluSideFigure } from '@/illustrations/figures';
import { IlluBench, IlluCableStack, IlluGround, weightStack } from '@/illustrations/shapes';
import { type Drawing, disc, equipment, ghost, support } from '@/illustrations/strokes';

/** A tower at the right whose beam ends at the pulley. */
const tower = (pulleyX: number, topY: number): Drawing => [
  ...IlluGround(226),
  ...IlluCableStack({ pulleyX, postX: 206, topY, groundY: 226, stackTop: 150, stackBottom: 214 }),
];

/**
 * Rollers and loads are drawn with `disc`, which uses the equipment layer; a circle on the body
 * layer would count as a second head in the tests. In the T-bar row the bar runs from 62,210 to
 * 190,178, so at x 168 it is at about y 183.5, where the handle's link (168,174 to 168,184) meets
 * it. The bar's end at x 190 touches the disc, whose left edge is 204 - 15 = 189.
 */
export const STATIONS = {
  'bi-rowing-machine': [
    IlluGround(204),
    support('40,180 222,180 / 56,180 56,202 / 208,180 208,202 / 144,170 176,170 / 44,180 44,122'),
    figure({
      head: '180,79',
      trunk: '175,101 160,158',
      legs: '160,158 122,152 86,166 78,150',
      arms: '174,103 116,112',
    }),
    equipment('44,114 110,113 / 110,102 110,124'),
  ],
  'bi-t-bar-row': [
    IlluGround(214),
    support('116,150 160,116 / 132,138 132,212 / 30,196 56,212'),
    figure({ head: '172,84', trunk: '155,99 109,136', legs: '109,136 48,190 58,202', arms: '156,101 168,170' }),
    equipment('62,210 190,178 / 156,174 180,174 / 168,174 168,184'),
    disc(204, 174, 15),
  ],
  'bi-ghd-back-ext': [
    IlluGround(200),
    IlluBench(138, 112, 222, 200),
    figure({ head: '48,124', trunk: '70,124 129,124', legs: '129,124 208,124 212,140', arms: '72,124 76,92 50,106' }),
    disc(198, 109, 8),
  ],
  'bi-assisted-pullup': [
    IlluGround(232),
    support('104,28 192,28 192,230'),
    figure({ head: '108,70', trunk: '116,92 116,151', legs: '116,151 120,190 82,190', arms: '116,92 134,64 136,32' }),
    equipment('74,203 140,203'),
  ],
  'bi-decline-crunch': [
    IlluGround(212),
    support('34,186 196,134 / 60,178 60,210 / 170,142 170,210'),
    figure({
      head: '52,128',
      trunk: '70,142 94,154 126,144',
      legs: '126,144 154,110 186,128 198,118',
      arms: '72,142 104,126 88,112',
    }),
    disc(184, 110, 8),
  ],
};

/**
 * With the floor at 226, IlluSideFigure puts its shoulder at 110,86 (226 - 140), so the separate
 * arm strokes must start there; a new floor level means new arm points. The woodchop calls
 * IlluCableStack directly because `tower` fixes the post at x 206 and this one stands at 44, to
 * the left. Ghost bars show the other end of the path: in the pulldown the faint bar is at y 46
 * and the solid one at 72.
 */
export const CABLE_STACKS = {
  'bi-lat-pulldown': [
    IlluGround(226),
    support('116,22 200,22 200,224 / 110,186 160,186 / 136,186 136,224'),
    ghost('86,46 146,46'),
    equipment('116,22 116,72 / 86,72 146,72'),
    figure({
      head: '134,92',
      trunk: '136,114 134,173',
      legs: '134,173 96,177 96,220 78,222',
      arms: '136,116 100,108 104,76',
    }),
  ],
  'bi-tricep-pushdown': [
    tower(142, 30),
    ghost('130,104 154,104'),
    figure({
      head: '112,64',
      trunk: '110,86 106,145',
      legs: '106,145 108,183 106,220 124,222',
      arms: '110,88 122,116 138,144',
    }),
    equipment('142,30 142,146 / 130,148 154,148'),
  ],
  'bi-seated-row': [
    IlluGround(204),
    support('140,174 200,174 / 170,174 170,202 / 46,112 46,96'),
    weightStack(46, 112, 200),
    figure({
      head: '168,80',
      trunk: '169,102 168,161',
      legs: '168,161 130,164 104,196 90,188',
      arms: '169,104 194,130 152,136',
    }),
    equipment('62,138 146,136 / 146,126 146,146'),
  ],
  'bi-face-pull': [
    tower(184, 60),
    IlluSideFigure(226),
    body('110,86 150,82 132,60'),
    equipment('184,60 132,58 / 130,46 130,68'),
  ],
  'bi-cable-curl': [
    IlluGround(226),
    support('200,110 200,224'),
    weightStack(200, 164, 216),
    IlluSideFigure(226),
    body('110,86 118,122 142,98'),
    equipment('198,162 148,98 / 146,86 146,108'),
  ],
  'bi-cable-crossover': [
    tower(182, 30),
    IlluSideFigure(226),
    body('110,86 132,110 152,130'),
    equipment('182,30 158,124 / 157,122 157,144'),
  ],
  'bi-cable-crunch': [
    tower(150, 36),
    figure({
      head: '130,112',
      trunk: '116,130 96,152 86,178',
      legs: '86,178 88,216 48,218',
      arms: '116,132 152,122 150,90',
    }),
    equipment('150,36 150,72 / 150,72 150,92'),
  ],
  'bi-pallof-press': [
    tower(186, 92),
    figure({
      head: '98,66',
      trunk: '97,88 94,147',
      legs: '94,147 112,183 110,220 128,222 / 94,147 88,185 76,220 92,222',
      arms: '97,90 122,104 148,106',
    }),
    equipment('186,92 186,106 152,106'),
  ],
  'bi-cable-woodchop': [
    IlluGround(226),
    IlluCableStack({ pulleyX: 66, postX: 44, topY: 34, groundY: 226, stackTop: 150, stackBottom: 214 }),
    equipment('66,34 184,154'),
    figure({
      head: '150,68',
      trunk: '148,90 140,148',
      legs: '140,148 166,182 166,220 184,222 / 140,148 122,186 104,220 120,222',
      arms: '148,92 184,154',
    }),
  ],
};
