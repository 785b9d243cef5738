/*
 * Draws a brick cottage as separate pieces, each with a name, a layer, a bounding box and SVG
 * text. buildCottage opens one plan and passes it through the helpers, which add to that same plan
 * from the foundation up to the roof, then the porch and flowers, before finishHouse closes it.
 * The order of calls sets the sequence in which pieces are handed over; the layer number sets what
 * covers what, lower layers being painted first. Coordinates are fixed, and the door, windows and
 * roof are mirrored about x = 300.
 */
import { streetGround } from '@/body/street/drawing/backdrops';
import {
  addBlocks,
  addDoorSteps,
  addStreetLamp,
  addStreetWindow,
  blossom,
  dots,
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
  outline,
  type Point,
  paint,
  pointsBounds,
  shade,
  svgCircle,
  svgLabel,
  svgLine,
  svgPath,
  svgRect,
  svgStroke,
  times,
} from '@/body/street/drawing/svgText';

const WHITE = '#f7f3ec';
const GOLD = '#e8c15a';
const LEAF = '#4f9a45';

/**
 * Two windows on the ground floor, then three above. The same boxes cut the wall openings and
 * place the windows, so the two cannot drift apart; they have to stay inside the wall, x 130 to
 * 470 and y 222 to 362.
 */
const WINDOWS = [
  box(155, 287, 62, 46),
  box(383, 287, 62, 46),
  box(155, 230, 62, 40),
  box(269, 232, 62, 34),
  box(383, 230, 62, 40),
];
/**
 * Two slopes and the ridge, lying just inside the slate outline in addRoof: the ridge is at y 132
 * against 128 there. Change both together, or the timber will show past the slates.
 */
const RAFTERS: readonly (readonly [Point, Point])[] = [
  [
    [112, 224],
    [196, 132],
  ],
  [
    [488, 224],
    [404, 132],
  ],
  [
    [196, 132],
    [404, 132],
  ],
];

export function buildCottage(number: number): StreetHouse {
  const house = createStreetPlan();
  addBlocks(house, 'Блок фундамента', 0, box(120, 362, 120, 18), 3, paint('pStone'));
  // Door and windows go in as functions, so their pieces are added when the wall runs them and not
  // while this list is being built.
  house.wall({
    x0: 130,
    x1: 470,
    y0: 222,
    y1: 362,
    rows: 4,
    maxW: 90,
    fill: paint('pBrick'),
    name: 'Секция кладки',
    openings: [
      { ...box(270, 282, 60, 80), parts: () => addDoor(house) },
      ...WINDOWS.map((area) => ({ ...area, parts: () => addStreetWindow(house, area) })),
    ],
  });
  addRoof(house);
  addPorch(house);
  addFlowers(house);
  house.add(
    'Табличка с номером',
    6,
    box(236, 300, 22, 16),
    svgRect(236.5, 300.5, 21, 15, '#24508f', `rx="3" ${outline('#fff', 1)}`) + svgLabel(number, 247, 312, 11, '#fff'),
  );
  return finishHouse(house, {
    id: 'cottage',
    title: 'Кирпичный коттедж',
    backdrop: streetGround('#b7dc95', '#a9d487'),
    view: [60, 50, 480, 352],
  });
}

/**
 * The frame is a band 6 wide around the door's box. It is added first but sits on layer 3, so it
 * still covers the edge of the door on layer 2.
 */
function addDoor({ add }: StreetPlanBuilder): void {
  add('Дверная коробка', 3, box(264, 276, 72, 86), svgPath('M264 362V276h72v86h-6V282h-60v80Z', WHITE));
  // Two columns and two rows: k = 3 gives x = 277 + 25 = 302 and y = 335, the lower right panel.
  const panels = times(4, (k) =>
    svgRect(277 + 25 * (k % 2), k < 2 ? 309 : 335, 21, 21, '#962a24', `rx="1" ${outline('#c04a40', 1)}`),
  );
  const fanlight =
    svgPath('M282 304a18 18 0 0 1 36 0Z', paint('gGlass'), outline(WHITE, 2)) +
    svgStroke('M300 304V286M300 304l-12 -13M300 304l12 -13', WHITE, 1.4);
  add('Дверь', 2, box(270, 282, 60, 80), svgRect(270, 282, 60, 80, '#a8322b') + panels + fanlight);
  add(
    'Ручка и молоток',
    4,
    box(293, 308, 35, 29),
    svgCircle(324, 333, 3, GOLD) +
      svgCircle(300, 312, 2.4, GOLD) +
      svgCircle(300, 317, 4.5, 'none', outline(GOLD, 1.8)),
  );
}

function addRoof({ add, roof }: StreetPlanBuilder): void {
  // The stroke is 8 wide and reaches 4 to each side of its line, so a margin of 5 keeps it within
  // the bounds.
  for (const [from, to] of RAFTERS)
    add('Стропило', 4, pointsBounds([from, to], 5), svgLine(...from, ...to, '#8a5f3a', 8));
  roof({
    pts: [
      [106, 226],
      [194, 128],
      [406, 128],
      [494, 226],
    ],
    rows: 3,
    maxW: 110,
    fill: paint('pSlate'),
    name: 'Кровля',
    id: 'cotRoof',
  });
  add(
    'Конёк',
    6,
    box(188, 122, 224, 10),
    svgRect(188, 122, 224, 10, '#323d4b', 'rx="4"') + svgRect(192, 123.5, 216, 2, '#66768a', 'rx="1"'),
  );
  add(
    'Труба',
    7,
    box(372, 96, 32, 54),
    svgRect(372, 96, 32, 54, paint('pBrick')) + shade(396, 96, 8, 54) + svgRect(372, 146, 32, 4, '#8d949c'),
  );
  const pots = each(
    [376, 390],
    (x) => svgRect(x + 1, 80, 8, 11, '#c2673f') + svgRect(x, 79, 10, 3, '#d97e52', 'rx="1"'),
  );
  // The chimney point tells the street renderer where smoke starts. It belongs to the cap, so
  // there is no smoke until this piece stands.
  add('Колпак трубы', 7, box(368, 79, 40, 19), pots + svgRect(368, 90, 40, 8, '#cfc8bc', 'rx="1.5"'), {
    chimney: [386, 80],
  });
}

function addPorch(house: StreetPlanBuilder): void {
  addDoorSteps(house, 'Ступень', 300, 92, '#d6d0c5');
  house.add(
    'Козырёк над дверью',
    6,
    box(250, 256, 100, 42),
    svgStroke('M260 280v15M260 294l-5 -12M340 280v15M340 294l5 -12', WHITE, 3) +
      svgPath('M256 281l44 -19l44 19Z', WHITE) +
      svgStroke('M253 280l47 -20l47 20', '#3f4c5c', 6),
  );
  addStreetLamp(house, 346, 300, 'Фонарь у двери');
}

function addFlowers({ add }: StreetPlanBuilder): void {
  // These are the left edges of the ground-floor windows. Each planter is 66 wide, the 62 of the
  // window plus 2 on either side.
  for (const x of [155, 383]) {
    const plants = times(5, (k) => {
      const centre = x + 7 + 12 * k;
      return svgCircle(centre, 338, 7, LEAF) + blossom([centre, 334 - 2 * (k % 2)], 4.5, k % 2 ? '#ffd34d' : '#f07aa0');
    });
    add(
      'Ящик с цветами',
      7,
      box(x - 2, 326, 66, 26),
      plants + svgRect(x - 2, 341, 66, 11, '#3f6b55', 'rx="2"') + shade(x - 2, 349, 66, 3),
    );
  }
  // A stem's worth of points swaying up to 7 around x = 133 and climbing from y = 358 to 243. The
  // sine takes the place of chance, so the rose looks the same on each drawing.
  const climb = Array.from({ length: 11 }, (_, k): Point => [133 + 7 * Math.sin(k * 1.9), 358 - 11.5 * k]);
  // Leaves shrink from 8.5 to 6.5 on the way up. The light dots use 266 - x, the mirror image
  // about x = 133, which fills the other side of the stem; blossoms come last and skip k = 1, 4, 7
  // and 10 to leave green gaps.
  add(
    'Плетистая роза',
    8,
    box(116, 232, 34, 148),
    svgStroke('M130 379q8 -30 2 -60t2 -78', '#5b4a2e', 2.6) +
      each(climb, ([x, y], k) => svgCircle(x, y, 8.5 - 0.2 * k, k % 2 ? LEAF : '#3f853c')) +
      dots(
        climb.map(([x, y]) => [266 - x, y - 5]),
        4.5,
        '#68b056',
      ) +
      each(climb, ([x, y], k) =>
        k % 3 === 1 ? '' : blossom([x, y - 1], 5.2, k % 2 ? '#f58fb0' : '#e24a72', '#a8224a'),
      ),
  );
}
