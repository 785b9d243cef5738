/*
 * Describes conditioning exercises, most of them seen from the side, as lists of parts keyed by
 * exercise id. The poses at the top hold a head, a trunk and legs, and an entry spreads one into
 * `figure` and adds its arms. The parts share no anchor: a hand, the thing it holds and the floor
 * agree only because their coordinates were chosen together. A foot that stands on the floor ends
 * 4 above its line, as 216 does over 220 in `WALKING`.
 */
import { figure, frontTrunk } from '@/illustrations/figures';
import { HORIZONTAL, IlluDumbbell, IlluGround, IlluKettlebell } from '@/illustrations/shapes';
import { both, circle, curve, disc, equipment, support } from '@/illustrations/strokes';

/** Facing right on a floor at 220, shoulder at 126,82. */
const WALKING = {
  head: '128,60',
  trunk: '126,82 124,141',
  legs: '124,141 144,176 150,214 168,216 / 124,141 94,210 108,216',
};
/** On a floor at 238, with room overhead: shoulder at 124,98. */
const TALL = { head: '116,77', trunk: '124,98 124,157', legs: '124,157 124,232 142,234' };
/** On a floor at 216, shoulder at 88,88. */
const HALF_SQUAT = { head: '92,66', trunk: '88,88 76,146', legs: '76,146 100,176 84,210 102,212' };

/** The bell uppermost, its handle in the hand at this point. */
const kettlebellOverhead = (x: number, y: number) => [
  ...disc(x, y - 24, 14),
  ...equipment(`${x - 9},${y - 14} ${x - 7},${y} ${x + 7},${y} ${x + 9},${y - 14}`),
];

/**
 * The trunk's last point is the legs' first, or the figure comes apart at the hip; in
 * 'bi-skater-jump' the legs begin at the two ends of the hip line instead. The side-view trunks
 * keep a length of about 59 at any lean: in 'bi-broad-jump' 38 across and 45 down make 58.9. The
 * gap under the feet shows the jump, 198 over a floor at 228 in 'bi-squat-jump'. The rope there is
 * two curves that meet at 126,224, below the feet.
 */
export const JUMPS = {
  'bi-box-jump': [
    IlluGround(226),
    support('146,224 146,172 214,172 214,224'),
    figure({ head: '112,46', trunk: '106,68 94,126', legs: '94,126 132,122 118,156 134,160', arms: '106,70 64,112' }),
  ],
  'bi-burpee': [
    IlluGround(238),
    figure({
      head: '128,58',
      trunk: '128,80 127,139',
      legs: '127,139 130,175 124,208 132,222',
      arms: '128,82 102,58 100,24 / 128,82 154,58 156,24',
    }),
  ],
  'bi-jump-rope': [
    IlluGround(236),
    figure({
      head: '128,52',
      trunk: '126,74 124,133',
      legs: '124,133 124,200 138,208',
      arms: '126,76 134,110 160,122',
    }),
    curve([162, 122], [200, 222], [126, 224]),
    curve([126, 224], [56, 218], [86, 108]),
  ],
  'bi-squat-jump': [
    IlluGround(228),
    figure({
      head: '136,48',
      trunk: '134,70 130,129',
      legs: '130,129 158,156 134,184 146,194 / 130,129 142,164 112,186 120,198',
      arms: '134,72 92,114 / 134,72 84,102',
    }),
  ],
  'bi-broad-jump': [
    IlluGround(222),
    figure({
      head: '92,62',
      trunk: '106,79 144,124',
      legs: '144,124 108,142 84,174 68,168',
      arms: '106,80 168,76 / 106,80 166,92',
    }),
  ],
  'bi-skater-jump': [
    IlluGround(216),
    figure({
      head: '98,72',
      trunk: '102,85 122,150 / 87,99 123,88 / 110,154 134,146',
      legs: '110,154 90,178 100,210 / 86,212 106,212 / 134,146 106,184 54,190',
      arms: '87,99 108,128 146,132 / 123,88 184,62',
    }),
  ],
};

/**
 * Loads are set by the end of the arm that holds them: in 'bi-farmers-walk' the hands are at y 140
 * and the dumbbells at 146, in 'bi-db-snatch' the hand is at 38 and the dumbbell at 30. For
 * 'bi-kb-snatch' the point 140,50 puts the bell's centre at 140,26, and with a radius of 14 its
 * top is at 12, still inside the picture. That is why `TALL` stands on a floor as low as 238. In
 * 'bi-devil-press' the feet are 20 above the floor, in the air.
 */
export const LIFTS_AND_CARRIES = {
  'bi-turkish-get-up': [
    IlluGround(220),
    figure({
      head: '52,152',
      trunk: '74,156 133,158',
      legs: '133,158 162,176 166,214 182,216 / 133,158 210,176 218,164',
      arms: '76,156 72,214 / 76,156 80,96',
    }),
    kettlebellOverhead(80, 92),
  ],
  'bi-farmers-walk': [
    IlluGround(220),
    figure({ ...WALKING, arms: '126,84 104,140 / 126,84 146,140' }),
    IlluDumbbell(100, 146, HORIZONTAL),
    IlluDumbbell(150, 146, HORIZONTAL),
  ],
  'bi-kb-snatch': [
    IlluGround(238),
    figure({ ...TALL, arms: '124,98 140,78 140,52 / 124,100 102,154' }),
    kettlebellOverhead(140, 50),
  ],
  'bi-kb-clean-jerk': [
    IlluGround(220),
    figure({
      head: '118,58',
      trunk: '118,80 120,139',
      legs: '120,139 125,177 120,214 138,216',
      arms: '118,82 138,120 146,84 / 118,82 98,136',
    }),
    IlluKettlebell(154, 96),
  ],
  'bi-kb-rack-carry': [
    IlluGround(220),
    figure({ ...WALKING, arms: '126,84 142,122 152,88 / 126,84 102,136' }),
    IlluKettlebell(162, 100),
  ],
  'bi-db-snatch': [
    IlluGround(238),
    figure({ ...TALL, arms: '124,98 140,76 140,38 / 124,100 102,154' }),
    IlluDumbbell(140, 30, HORIZONTAL),
  ],
  'bi-devil-press': [
    IlluGround(240),
    figure({
      head: '128,66',
      trunk: '128,88 127,147',
      legs: '127,147 131,184 126,218 144,220',
      arms: '128,90 102,68 102,36 / 128,90 154,68 154,36',
    }),
    IlluDumbbell(102, 28, HORIZONTAL),
    IlluDumbbell(154, 28, HORIZONTAL),
  ],
  'bi-suitcase-carry': [
    IlluGround(220),
    figure({ ...WALKING, arms: '126,84 142,140 / 126,84 104,106 90,130' }),
    IlluDumbbell(146, 146, HORIZONTAL),
  ],
};

/**
 * In 'bi-battle-ropes' each rope is two curves, and the end of the first is the start of the
 * second, at 178,146 and 178,160. The ropes begin at the two hands and meet at 220,176 by the
 * post, so moving a joint means changing both curves. In 'bi-sled-pull' the strap is the last
 * stroke of the equipment and begins at the hands' point, 120,124. In 'bi-medball-wall-throw' the
 * ball's centre, 150, less its radius, 14, gives 136, where both hands end; the ghost ball of
 * 'bi-medball-slam' shows where the throw lands.
 */
export const ROPES_SLEDS_AND_BALLS = {
  'bi-battle-ropes': [
    IlluGround(216),
    support('222,140 222,214'),
    figure({ ...HALF_SQUAT, arms: '88,90 108,114 132,126 / 88,90 102,122 128,142' }),
    curve([132, 126], [156, 86], [178, 146]),
    curve([178, 146], [198, 200], [220, 176]),
    curve([128, 142], [152, 196], [178, 160]),
    curve([178, 160], [200, 124], [220, 176]),
  ],
  'bi-sled-push': [
    IlluGround(210),
    equipment('168,108 168,202 / 214,108 214,202 / 156,202 226,202 / 168,180 214,180'),
    figure({
      head: '124,84',
      trunk: '110,102 78,148',
      legs: '78,148 32,198 42,206 / 78,148 112,166 112,204 128,206',
      arms: '110,104 166,110',
    }),
  ],
  'bi-sled-pull': [
    IlluGround(216),
    equipment('176,172 176,208 / 164,208 226,208 / 176,190 216,190 216,208 / 120,124 176,174'),
    figure({
      head: '68,68',
      trunk: '70,90 76,148',
      legs: '76,148 108,174 114,210 130,212 / 76,148 78,186 50,210 66,212',
      arms: '70,92 120,124',
    }),
  ],
  'bi-medball-slam': [
    IlluGround(238),
    circle('illu-ghost', 186, 219, 14),
    figure({
      head: '122,80',
      trunk: '122,102 120,160',
      legs: '120,160 140,195 138,232 154,234 / 120,160 114,198 102,232 118,234',
      arms: '122,104 98,78 110,42 / 122,104 146,78 136,42',
    }),
    disc(123, 30, 14),
  ],
  'bi-medball-wall-throw': [
    IlluGround(216),
    support('206,28 206,214'),
    figure({ ...HALF_SQUAT, arms: '88,90 112,110 136,106 / 88,90 136,90' }),
    disc(150, 98, 14),
  ],
  'bi-medball-rotational-throw': [
    IlluGround(220),
    support('38,34 38,218'),
    figure({
      ...frontTrunk(82, 141),
      legs: both('115,141 104,177 100,214 / 88,216 108,216'),
      arms: '109,82 164,136 / 147,82 178,126',
    }),
    disc(180, 142, 14),
  ],
};

/**
 * Here the feet are measured from the machine, not from the floor, and end about 10 above what
 * they stand on. The deck of 'bi-treadmill' is at 214 and the front foot at 204. In
 * 'bi-stair-climber' the steps rise by 20, and the feet at 200 and 180 belong to those at 210 and
 * 190. On 'bi-exercise-bike' the hip at 130 is 12 above the saddle at 142, the same distance as on
 * the seat of the front views. A machine that is moved takes its figure along.
 */
export const CARDIO_MACHINES = {
  'bi-treadmill': [
    IlluGround(228),
    support('206,216 198,92 / 184,84 212,96 / 198,122 170,122'),
    equipment('42,214 208,214'),
    figure({
      head: '124,50',
      trunk: '120,72 112,131',
      legs: '112,131 138,162 142,202 158,204 / 112,131 94,166 58,172 54,186',
      arms: '120,74 130,104 156,92',
    }),
  ],
  'bi-curved-treadmill': [
    IlluGround(228),
    support('208,196 202,104 / 202,112 182,112 / 48,200 48,226 / 206,200 206,226'),
    curve([42, 194], [126, 238], [210, 194]),
    figure({
      head: '160,70',
      trunk: '146,87 108,132',
      legs: '108,132 134,166 118,204 134,206 / 108,132 82,162 48,174 46,186',
      arms: '146,89 160,112 184,112',
    }),
  ],
  'bi-elliptical': [
    IlluGround(230),
    support('206,228 186,84'),
    circle('illu-support', 196, 204, 19),
    equipment('64,214 190,202 / 162,88 178,200'),
    figure({
      head: '112,48',
      trunk: '110,70 108,129',
      legs: '108,129 134,160 132,196 148,196 / 108,129 96,166 82,201 98,201',
      arms: '110,72 132,96 160,90',
    }),
  ],
  'bi-stair-climber': [
    IlluGround(232),
    support('212,230 212,76 / 212,100 156,106'),
    equipment('64,228 64,210 110,210 110,190 146,190 146,170 176,170 176,150 206,150'),
    figure({
      head: '104,44',
      trunk: '102,66 98,125',
      legs: '98,125 84,200 100,201 / 98,125 132,144 122,180 138,181',
      arms: '102,68 126,94 156,104',
    }),
  ],
  'bi-exercise-bike': [
    IlluGround(226),
    support('78,142 110,142 / 94,142 122,186 170,108 / 160,106 182,102 / 84,224 122,186 168,224'),
    disc(122, 188, 18),
    figure({ head: '124,53', trunk: '116,74 96,130', legs: '96,130 134,146 138,184 154,186', arms: '116,76 166,102' }),
  ],
};

/**
 * Both legs begin at the hip, one stroke each. In 'bi-leg-swings' the swinging leg goes 66 across
 * and 37 up, a length of about 76, next to 75 for the standing one, so it reads as straight. In
 * 'bi-standing-quad-stretch' the first arm ends at 96,140, just over the ankle at 96,142 that it
 * holds; the two must move together. The arms begin 2 below the top of the trunk.
 */
export const STANDING_DRILLS = {
  'bi-leg-swings': [
    IlluGround(220),
    figure({
      head: '102,58',
      trunk: '104,80 108,139',
      legs: '108,139 108,214 126,216 / 108,139 174,102 172,86',
      arms: '104,82 72,130',
    }),
  ],
  'bi-standing-quad-stretch': [
    IlluGround(220),
    figure({
      head: '130,58',
      trunk: '128,80 128,139',
      legs: '128,139 132,214 150,216 / 128,139 112,180 96,142 84,136',
      arms: '128,82 106,110 96,140 / 128,82 186,92',
    }),
  ],
};
