/*
 * Draws seated upper-body and trunk machines, many of them as a pair: one version with a weight
 * stack or cable, one with a lever and a disc. A pair shares the seat and usually the finished
 * figure, so only the machinery differs between its two entries. Editing a shared figure changes
 * both, and the handles in both must then be moved to match.
 */
import { figure } from '@/illustrations/figures';
import { IlluCableStack, IlluGround, IlluPlate, SMALL_PLATE, weightStack } from '@/illustrations/shapes';
import { disc, equipment, support } from '@/illustrations/strokes';

/**
 * The seat top at y 180 is 14 below the hip at 166 used by the seated poses.
 */
const SEAT = [...IlluGround(222), ...support('84,180 130,180 / 106,180 106,220')];
/**
 * The backrest leans 12 units back over its height, to go with RECLINED, whose shoulder is 11
 * behind the hip.
 */
const SEAT_WITH_BACK = [...SEAT, ...support('88,180 76,104')];

/** Facing right with the shoulder at 104,107. */
const UPRIGHT = { head: '106,85', trunk: '104,107 104,166', legs: '104,166 142,171 142,216 160,218' };
/** The shoulder at 93,108. */
const RECLINED = { ...UPRIGHT, head: '92,86', trunk: '93,108 104,166' };

/**
 * The arm is level at y 110, halfway along the handle that both entries draw from 96 to 124.
 */
const CHEST_PRESS = figure({ ...RECLINED, arms: '93,110 156,110' });
/**
 * The head moves back from x 106 to 98, giving room to the raised arm and the bar in front of it.
 */
const PULLDOWN = figure({ ...UPRIGHT, head: '98,85', arms: '104,109 124,84 130,52' });
/**
 * Lies about 12 units above the thigh, which passes y 168 at x 122.
 */
const THIGH_PAD = support('122,156 146,158');
/**
 * The elbow at x 76 is well behind the trunk at 104, showing the end of the pull; the hand stops
 * just short of the handle at x 118.
 */
const ROW = figure({ ...UPRIGHT, arms: '104,109 76,130 114,136' });
/**
 * Stands 20 units in front of the upright trunk, at chest height.
 */
const CHEST_PAD = support('124,102 124,128');
/**
 * The hand ends at y 52, six below the handle at 46.
 */
const SHOULDER_PRESS = figure({ ...RECLINED, arms: '93,110 118,86 116,52' });
/**
 * The elbow at 138,130 has to stay above ARM_PAD, which is at about y 144 there.
 */
const CURL = figure({ ...UPRIGHT, arms: '104,109 138,130 142,98' });
/**
 * Slopes down and forwards beneath the upper arm, so it also fits the preacher curl, which has its
 * own forearm.
 */
const ARM_PAD = support('114,130 144,148');
/**
 * The elbow bends back to x 76 and the hand comes down to y 154, just above handles at 156.
 */
const DIP = figure({ ...RECLINED, arms: '93,110 76,138 106,154' });

/**
 * A cable has to start at its pulley: pulleyX 150 with topY 42 is matched by an equipment path
 * beginning at 150,42, and 138 with 20 by one beginning at 138,20. Lever discs sit about a radius
 * past the arm's end, so the lever row's arm stops at 188,76 and its disc of radius 14 is centred
 * at 202,76. The crunch adds a middle point to the trunk to curl it, still ending at the hip
 * 104,166 where the legs begin.
 */
export const SEATED_MACHINES = {
  'bi-machine-chest-press': [
    SEAT_WITH_BACK,
    IlluCableStack({ pulleyX: 150, postX: 48, topY: 42, groundY: 222, stackTop: 150, stackBottom: 212 }),
    CHEST_PRESS,
    equipment('150,42 162,96 162,124'),
  ],
  'bi-lever-chest-press': [
    SEAT_WITH_BACK,
    support('56,220 56,42 124,42'),
    CHEST_PRESS,
    equipment('124,42 162,96 162,124 172,134'),
    disc(182, 144, 14),
  ],
  'bi-machine-pulldown': [
    SEAT,
    THIGH_PAD,
    IlluCableStack({ pulleyX: 138, postX: 200, topY: 20, groundY: 222, stackTop: 140, stackBottom: 210 }),
    PULLDOWN,
    equipment('138,20 134,40 / 134,40 134,62'),
  ],
  'bi-lever-pulldown': [
    SEAT,
    THIGH_PAD,
    support('180,48 180,220'),
    PULLDOWN,
    equipment('134,38 134,62 / 134,42 202,48'),
    disc(216, 50, 14),
  ],
  'bi-machine-row': [SEAT, CHEST_PAD, weightStack(202, 116, 218), ROW, equipment('118,128 118,148 / 118,138 188,138')],
  'bi-lever-row': [
    SEAT,
    CHEST_PAD,
    support('192,220 180,76'),
    ROW,
    equipment('118,128 118,148 / 118,138 180,76 188,76'),
    disc(202, 76, 14),
  ],
  'bi-lever-low-row': [
    SEAT,
    CHEST_PAD,
    figure({ ...UPRIGHT, arms: '104,109 80,136 114,150' }),
    equipment('118,140 118,160 / 118,150 164,156 190,188'),
    disc(198, 200, 14),
  ],
  'bi-upper-back-row': [
    SEAT,
    support('122,120 122,148'),
    weightStack(202, 92, 218),
    figure({ ...UPRIGHT, arms: '104,110 70,104 120,104' }),
    equipment('118,104 134,104 / 134,104 188,104'),
  ],
  'bi-machine-back-ext': [
    SEAT,
    support('176,210 190,178'),
    figure({
      head: '56,103',
      trunk: '70,120 108,166',
      legs: '108,166 146,166 172,198 180,182',
      arms: '72,121 102,132 90,112',
    }),
    equipment('50,124 70,148'),
  ],
  'bi-machine-shoulder-press': [
    SEAT_WITH_BACK,
    support('48,50 48,220'),
    weightStack(48, 150, 212),
    SHOULDER_PRESS,
    equipment('106,46 130,46 / 106,46 48,50'),
  ],
  'bi-lever-shoulder-press': [
    SEAT_WITH_BACK,
    SHOULDER_PRESS,
    equipment('106,46 130,46 / 106,46 50,76'),
    disc(38, 84, 14),
  ],
  'bi-machine-curl': [
    SEAT,
    ARM_PAD,
    support('144,148 188,148'),
    weightStack(202, 120, 218),
    CURL,
    equipment('132,92 154,94'),
  ],
  'bi-lever-curl': [
    SEAT,
    ARM_PAD,
    support('132,142 132,160'),
    CURL,
    equipment('132,92 154,94 / 152,94 186,152'),
    disc(192, 166, 14),
  ],
  'bi-preacher-curl': [
    SEAT,
    ARM_PAD,
    support('144,148 174,220'),
    figure({ ...UPRIGHT, arms: '104,109 138,130 152,100' }),
    IlluPlate(154, 94, SMALL_PLATE),
  ],
  'bi-machine-tricep-ext': [
    SEAT_WITH_BACK,
    support('106,130 126,146 188,164'),
    weightStack(202, 120, 218),
    figure({ ...RECLINED, arms: '93,110 122,130 156,136' }),
    equipment('162,124 158,148'),
  ],
  'bi-machine-dip': [SEAT_WITH_BACK, weightStack(202, 104, 218), DIP, equipment('98,156 122,156 / 122,156 188,120')],
  'bi-lever-dip': [SEAT_WITH_BACK, DIP, equipment('98,156 122,156 / 122,156 162,156 188,188'), disc(196, 200, 14)],
  'bi-machine-crunch': [
    SEAT,
    weightStack(48, 120, 218),
    figure({ ...UPRIGHT, head: '140,96', trunk: '128,115 110,138 104,166', arms: '126,118 134,152 156,130' }),
    equipment('150,124 162,138 / 158,130 180,102 166,62 64,62 48,116'),
  ],
};
