import { mountainRangeBackdrop } from '@/body/street/drawing/backdrops';
import {
  addBlocks,
  addFlowerPot,
  addStreetLamp,
  addStreetTree,
  FROZEN,
  glint,
  IRON,
} from '@/body/street/drawing/sharedPieces';
import {
  createStreetPlan,
  finishHouse,
  type StreetHouse,
  type StreetPlanBuilder,
} from '@/body/street/drawing/streetPlan';
import {
  box,
  each,
  opacity,
  outline,
  type Point,
  paint,
  pointsBounds,
  shade,
  svgBox,
  svgCircle,
  svgGroup,
  svgLabel,
  svgLine,
  svgPath,
  svgPolygon,
  svgRect,
  svgStroke,
  times,
} from '@/body/street/drawing/svgText';

const TIMBER = '#c8955c';
const DARK_TIMBER = '#7a5638';
const GLASS_FRONT: readonly Point[] = [
  [186, 338],
  [300, 120],
  [414, 338],
];
/** The two halves of the house: left and right of x 300. */
const SIDES = [-1, 1];

export function buildAFrame(number: number): StreetHouse {
  const house = createStreetPlan();
  addPlatform(house);
  addFront(house);
  addRoof(house);
  addDeckWork(house);
  addGarland(house);
  addStreetLamp(house, 260, 300, 'Фонарь у двери');
  addFlowerPot(house, 210, 338, '#3f7c5a', '#fff', 'Горшок с папоротником');
  addStreetTree(house, 72, 1.1, '#2f6b45', 'Ель', 'fir');
  addStreetTree(house, 530, 0.95, '#2f6b45', 'Ель', 'fir');
  house.add(
    'Плед и кресло',
    5,
    box(366, 304, 36, 34),
    svgStroke('M398 307l-5 19H370M372 326l-3 11M392 326l5 11M370 318h22M372 318v8', '#f7f3ec', 3) +
      svgPath('M399 305l-7 -1l-6 19h-10v10h10l8 -7Z', '#c2392f') +
      svgStroke('M390.5 311l6 1M388 317l7 1M381 323v10', '#f6d9c8', 1),
  );
  house.add(
    'Свет зажёгся',
    1.5,
    pointsBounds(GLASS_FRONT),
    ({ frozen }) => (frozen ? svgPolygon(GLASS_FRONT, FROZEN.room) : livingRoom()),
    { clip: 'afGlass' },
  );
  house.add(
    'Табличка с номером',
    6,
    box(334, 296, 22, 18),
    svgRect(334, 296, 22, 18, '#5b3d25', 'rx="3"') + svgLabel(number, 345, 309.5, 12, '#fbeed5'),
  );
  return finishHouse(house, {
    id: 'aframe',
    title: 'Скандинавский А-фрейм',
    backdrop: mountainRangeBackdrop,
    view: [40, 20, 520, 381],
  });
}

function addPlatform(house: StreetPlanBuilder): void {
  for (const x of [150, 240, 360, 450]) {
    house.add(
      'Опора',
      0,
      box(x - 10, 350, 20, 30),
      svgRect(x - 6, 350, 12, 30, '#9aa0a6') + shade(x + 2, 350, 4, 30) + svgRect(x - 10, 375, 20, 5, '#80868d'),
    );
  }
  for (const beam of [box(118, 344, 182, 10), box(300, 344, 184, 10)])
    house.add('Балка платформы', 1, beam, svgBox(beam, DARK_TIMBER));
  addBlocks(house, 'Настил', 1, box(116, 338, 92, 9), 4, paint('pDeck'));
}

function addFront({ add, clip }: StreetPlanBuilder): void {
  for (const side of SIDES) {
    const leg: Point[] = [
      [300 + 150 * side, 340],
      [300, 72],
      [300, 122],
      [300 + 114 * side, 340],
    ];
    const grain = each([126, 138], (foot) =>
      svgLine(300 + foot * side, 339, 300, 122 - (foot - 114) * 1.39, '#a97843', 1),
    );
    add('Несущая арка', 2, pointsBounds(leg), svgPolygon(leg, TIMBER) + grain);
  }

  clip('afGlass', GLASS_FRONT);
  for (const [top, bottom] of [
    [290, 338],
    [240, 290],
    [190, 240],
    [120, 190],
  ] as const) {
    for (const x of [186, 243, 300, 357]) {
      const isMiddle = x === 243 || x === 300;
      // The door takes the middle of the lowest row; the top row is too narrow for outer panes.
      if (isMiddle ? bottom === 338 : top === 120) continue;
      const pane = box(x, top, 57, bottom - top);
      add(
        'Стекло фасада',
        2,
        pane,
        ({ frozen }) => svgBox(pane, frozen ? '#9fb0bf' : '#cfe6f5', opacity(0.42)) + glint(pane),
        { clip: 'afGlass' },
      );
    }
  }

  const boards = each(
    [243, 330],
    (x) => svgRect(x, 290, 27, 48, TIMBER) + svgStroke(`M${x + 9} 291v46M${x + 18} 291v46`, '#a97843', 1),
  );
  add(
    'Переплёт фасада',
    3,
    pointsBounds(GLASS_FRONT, 2),
    boards +
      svgGroup(
        'clip-path="url(#afGlass)"',
        svgStroke('M186 290H414M186 240H414M186 190H414M243 120V338M300 120V290M357 120V338', IRON, 3),
      ) +
      svgPolygon(GLASS_FRONT, 'none', `${outline(IRON, 4)} stroke-linejoin="round"`),
  );
  add(
    'Дверь',
    3,
    box(270, 290, 60, 48),
    svgRect(271, 291, 58, 46, '#8a5a34', outline(IRON, 2)) +
      each([277, 302], (x) => svgRect(x, 296, 21, 17, paint('gGlass')) + shade(x, 318, 21, 15)) +
      svgStroke('M297.5 316v7M302.5 316v7', '#e9e4d8', 1.6),
  );
}

function addRoof({ add }: StreetPlanBuilder): void {
  for (const side of SIDES) {
    const onSlope = (step: number): Point => [300 + side * 150 * (1 - step / 7), 342 - (270 * step) / 7];
    const outside = ([x, y]: Point): Point => [x + 31.68 * side, y - 18];
    for (let step = 0; step < 7; step++) {
      const low = onSlope(step);
      const high = onSlope(step + 1);
      const sheet = [low, high, outside(high), outside(low)];
      add('Кровельный лист', 4, pointsBounds(sheet), svgPolygon(sheet, paint('pMetal'), outline('#1f2329', 0.8)));
    }
  }
  const ridge: Point[] = [
    [264, 60],
    [300, 28],
    [336, 60],
    [300, 80],
  ];
  add(
    'Конёк',
    5,
    pointsBounds(ridge),
    svgPolygon(ridge, '#353c45') +
      svgPolygon(
        [
          [264, 60],
          [300, 28],
          [300, 80],
        ],
        '#fff',
        opacity(0.1),
      ),
  );
  add(
    'Печная труба',
    6,
    box(376, 140, 14, 58),
    svgRect(376, 140, 14, 58, '#15171b') +
      svgRect(378, 140, 2.5, 58, '#7b848f') +
      each([158, 180, 195], (y) => svgRect(376, y, 14, 3, '#9aa3ad')),
  );
  add(
    'Колпак трубы',
    6,
    box(371, 127, 24, 14),
    svgRect(378, 134, 10, 7, '#69727d') + svgPath('M371 136l12 -9l12 9Z', '#15171b'),
    { chimney: [383, 132] },
  );
}

function addDeckWork({ add }: StreetPlanBuilder): void {
  for (const x of [118, 422]) {
    const posts = times(6, (k) => `M${x + 12 * k} 316v21`);
    add(
      'Перила',
      4,
      box(x - 2, 313, 64, 25),
      svgStroke(posts, '#e3c194', 2.4) + svgLine(x, 315, x + 60, 315, '#e3c194', 4),
    );
  }
  add(
    'Лестница',
    4,
    box(482, 342, 46, 38),
    svgStroke('M485 347l34 30', DARK_TIMBER, 5) +
      times(4, (k) => svgRect(482 + 9 * k, 344 + 9 * k, 19, 4.5, '#d2a574', 'rx="1"')),
  );
  add(
    'Поленница',
    2,
    box(160, 358, 72, 22),
    times(12, (k) => {
      const x = k < 6 ? 166 + 11 * k : 171.5 + 11 * (k - 6);
      const y = k < 6 ? 374.5 : 365;
      return svgCircle(x, y, 5.4, DARK_TIMBER) + svgCircle(x, y, 4, '#e6c08c') + svgCircle(x, y, 1.4, '#c2945c');
    }),
  );
}

function addGarland({ add }: StreetPlanBuilder): void {
  const sag = (t: number) => 244 + 72 * t * (1 - t);
  add('Гирлянда', 5, box(212, 242, 176, 30), ({ frozen }) =>
    each(
      [214, 300],
      (x) =>
        svgStroke(`M${x} 244q43 36 86 0`, IRON, 1.2) +
        each(
          [0.17, 0.39, 0.61, 0.83],
          (t) =>
            (frozen ? '' : svgCircle(x + 86 * t, sag(t) + 4, 7, '#fff4c9', opacity(0.55))) +
            svgCircle(x + 86 * t, sag(t) + 4, 3.4, frozen ? '#d0d4d8' : '#ffd36b', outline('#9a6a1e', 0.7)),
        ),
    ),
  );
}

function livingRoom(): string {
  const wood = '#7a4a26';
  return [
    svgPolygon(GLASS_FRONT, paint('gWarm')),
    svgLine(284, 150, 284, 204, wood, 1.2),
    svgPath('M273 214a11 11 0 0 1 22 0Z', '#b4471f'),
    svgCircle(284, 215, 3.5, '#fff'),
    svgRect(308, 226, 36, 3, wood),
    svgRect(312, 219, 9, 7, '#b4471f'),
    svgCircle(316.5, 213, 6.5, '#3f7c3a'),
    svgRect(328, 217, 12, 9, '#35597a'),
    svgRect(306, 272, 46, 18, wood, 'rx="2"'),
    svgPath('M250 290v-19a4 4 0 0 1 8 0v7h28v-7a4 4 0 0 1 8 0v19Z', '#35597a'),
  ].join('');
}
