/*
 * Draws hanging, dipping and split-stance exercises as lists of strokes under exercise ids. Front
 * views start from a trunk given by shoulder and hip heights and pass one side's path through a
 * helper for the pair, while side views spell out each point. Bars, posts and boxes are placed by
 * hand to meet the hands and feet, so a pose and its apparatus have to be changed together.
 */
import { figure, frontTrunk } from '@/illustrations/figures';
import { HORIZONTAL, IlluDumbbell, IlluGround, IlluPlate, SMALL_PLATE } from '@/illustrations/shapes';
import { both, equipment, support } from '@/illustrations/strokes';

/** From the front, shoulders at y 94. */
const HANGING = { ...frontTrunk(94, 153), legs: both('115,153 111,190 113,228') };

/**
 * One flat list of ground, posts and rail, so an entry can place it as a single item. The rail
 * lies at y 128 and the dip figures using it end their hands at y 124, four units above. The posts
 * stop at 226, just over the ground at 228. The array is shared by reference, so changing it in
 * place would alter both dips.
 */
const DIP_BARS = [...IlluGround(228), ...support('84,128 84,226 / 188,128 188,226'), ...equipment('70,128 202,128')];

/**
 * Hands meet the bar from the side the body is on: the pull-up's end at y 42 under a bar at 40,
 * the muscle-up's at 134 over a bar at 138. Arms must start at the shoulder height given to
 * frontTrunk, so the poses built on HANGING begin at 109,94. Shoulder to hip stays 59 units in
 * these front views, such as 94 to 153 or 68 to 127, which keeps the body the same size when it is
 * moved. The dead hang replaces the bent legs with straight ones after the spread.
 */
export const HANGS = {
  'bi-pullup': [
    support(both('62,40 62,20')),
    equipment('46,40 210,40'),
    figure({ ...HANGING, arms: both('109,94 88,72 80,42') }),
  ],
  'bi-chinup': [
    support(both('76,34 76,16')),
    equipment('76,34 180,34'),
    figure({ ...HANGING, arms: both('109,94 98,64 116,36') }),
  ],
  'bi-rope-climb': [
    equipment('128,12 128,244'),
    figure({
      ...frontTrunk(108, 167),
      legs: both('115,167 92,192 122,218'),
      arms: '109,108 94,72 124,36 / 147,108 160,78 132,56',
    }),
  ],
  'bi-muscle-up': [
    support(both('58,138 58,236')),
    equipment('46,138 210,138'),
    figure({ ...frontTrunk(68, 127), legs: both('115,127 116,204'), arms: both('109,68 96,134') }),
  ],
  'bi-inverted-row': [
    IlluGround(200),
    support('84,56 84,198'),
    figure({ head: '54,136', trunk: '76,144 132,166', legs: '132,166 202,194 210,178', arms: '78,144 104,126 86,102' }),
    IlluPlate(84, 96, SMALL_PLATE),
  ],
  'bi-dead-hang': [
    support(both('72,34 72,16')),
    equipment('56,34 200,34'),
    figure({ ...HANGING, legs: both('115,153 117,228'), arms: both('109,94 98,36') }),
  ],
};

/**
 * Side views, so one arm path stands for both arms and ends two units under the bar, for example
 * 110,48 below a bar at y 46. In the toes-to-bar pose the feet finish at 102,60, eight below its
 * bar at 52. The captain's chair has no overhead bar; its forearms lie level at y 108, above
 * armrests at 120.
 */
export const HANGING_CORE = {
  'bi-hanging-leg-raise': [
    support('64,46 64,26 / 152,46 152,26'),
    equipment('64,46 152,46'),
    figure({ head: '86,92', trunk: '104,110 108,170', legs: '108,170 184,160 192,146', arms: '104,110 110,48' }),
  ],
  'bi-captains-chair-raise': [
    IlluGround(226),
    support('90,62 90,224'),
    figure({
      head: '108,56',
      trunk: '106,78 106,142',
      legs: '106,142 148,142 148,182 164,186',
      arms: '106,80 114,108 146,108',
    }),
    equipment('96,120 154,120'),
  ],
  'bi-toes-to-bar': [
    support('76,52 76,32 / 172,52 172,32'),
    equipment('76,52 172,52'),
    figure({ head: '168,108', trunk: '146,116 142,178', legs: '142,178 112,128 94,70 102,60', arms: '146,116 136,54' }),
  ],
};

/**
 * The two bar dips differ mainly in lean: the first trunk travels 20 units sideways from shoulder
 * to hip, the triceps one only 2. The assisted dip has its own rails and posts because it also
 * needs a platform at y 190, which sits 13 below the knees at 177.
 */
export const DIPS = {
  'bi-dip': [
    DIP_BARS,
    figure({
      head: '110,59',
      trunk: '118,80 138,138',
      legs: '138,138 128,176 162,196 162,208',
      arms: '118,82 152,94 126,124',
    }),
  ],
  'bi-dip-tricep': [
    DIP_BARS,
    figure({
      head: '124,52',
      trunk: '126,74 128,134',
      legs: '128,134 126,172 134,208 120,214',
      arms: '126,76 156,96 138,124',
    }),
  ],
  'bi-assisted-dip': [
    IlluGround(228),
    support('76,128 76,226 / 192,128 192,226 / 104,190 180,190'),
    equipment('66,128 202,128'),
    figure({ head: '106,57', trunk: '114,78 134,136', legs: '134,136 126,177 168,177', arms: '114,80 146,94 124,124' }),
  ],
};

/**
 * Both legs start at the hip, one on each side of the slash, as with 126,151 twice in the lunge. A
 * held dumbbell is offset from the hand by 4 left and 6 down: the lunge hand at 112,146 gives
 * 108,152, and the step-up hand at 96,138 gives 92,144. Keep that offset when an arm moves. A foot
 * on a raised surface is measured from that surface, so the step-up foot at y 179 clears the box
 * top at 186, not the ground at 222.
 */
export const SPLIT_STANCES = {
  'bi-lunge': [
    IlluGround(212),
    figure({
      head: '128,70',
      trunk: '127,92 126,151',
      legs: '126,151 164,165 164,206 182,208 / 126,151 98,182 62,198 66,208',
      arms: '127,94 112,146',
    }),
    IlluDumbbell(108, 152, HORIZONTAL),
  ],
  'bi-pistol-squat': [
    IlluGround(206),
    figure({
      head: '112,82',
      trunk: '104,103 86,160',
      legs: '86,160 126,172 106,200 124,202 / 86,160 170,154 176,140',
      arms: '104,107 166,112',
    }),
  ],
  'bi-bulgarian-split-squat': [
    IlluGround(214),
    support('34,176 84,176 / 44,176 44,212 / 74,176 74,212'),
    figure({
      head: '142,78',
      trunk: '140,100 136,159',
      legs: '136,159 176,168 176,208 194,210 / 136,159 112,196 76,166 60,166',
      arms: '140,102 124,152',
    }),
    IlluDumbbell(120, 158, HORIZONTAL),
  ],
  'bi-step-up': [
    IlluGround(222),
    support('134,220 134,186 200,186 200,220'),
    figure({
      head: '116,60',
      trunk: '114,82 110,141',
      legs: '110,141 150,143 156,178 174,179 / 110,141 98,216 116,218',
      arms: '114,84 96,138',
    }),
    IlluDumbbell(92, 144, HORIZONTAL),
  ],
  'bi-worlds-greatest-stretch': [
    IlluGround(204),
    figure({
      head: '184,124',
      trunk: '162,132 112,162',
      legs: '112,162 176,162 180,198 198,200 / 112,162 78,186 40,188 42,199',
      arms: '160,134 154,198 / 160,132 156,70',
    }),
  ],
  'bi-kneeling-hip-flexor': [
    IlluGround(208),
    figure({
      head: '128,80',
      trunk: '128,102 130,161',
      legs: '130,161 170,163 170,202 188,204 / 130,161 112,201 68,202',
      arms: '128,104 104,130 126,152',
    }),
  ],
  'bi-calf-wall-stretch': [
    IlluGround(218),
    support('202,36 202,216'),
    figure({
      head: '152,70',
      trunk: '142,90 116,144',
      legs: '116,144 150,174 146,212 164,214 / 116,144 72,212 90,214',
      arms: '142,92 168,104 194,94',
    }),
  ],
};
