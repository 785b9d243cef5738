/*
 * Draws a modern villa of two stacked volumes, with furnished rooms behind glass, a roof terrace,
 * a garden and a pool. One plan passes through all the helpers, and the walls call addRoom for
 * their openings to place a room and its panes. Lights are functions of the frozen flag that give
 * empty text or leave out the glow in the cold, so the pieces keep their number and order in both
 * looks. The furniture is fixed text made once at load, in the same coordinates as the windows.
 */
import { streetGround } from '@/body/street/drawing/backdrops';
import { addBlocks, addStreetTree, dots, FROZEN, glint, IRON } from '@/body/street/drawing/sharedPieces';
import {
  createStreetPlan,
  finishHouse,
  type StreetHouse,
  type StreetPlanBuilder,
} from '@/body/street/drawing/streetPlan';
import {
  type Box,
  box,
  each,
  opacity,
  outline,
  paint,
  shade,
  svgBox,
  svgCircle,
  svgLabel,
  svgLine,
  svgPath,
  svgRect,
  svgStroke,
  times,
} from '@/body/street/drawing/svgText';
import { pad2 } from '@/core/text/numbers';

const SLAB = '#f4f3f0';
const GLASS = '#cfe6f5';
const LIGHT = '#ffe7a8';
/**
 * Used as the wall opening, as the room and as the area split into panes. LIVING_ROOM is drawn in
 * absolute coordinates to fit it, so moving this box does not move the furniture; RIBBON_WINDOW
 * and BEDROOM are tied in the same way.
 */
const GLAZING = box(192, 292, 204, 70);
const RIBBON_WINDOW = box(226, 214, 244, 54);

const LIVING_ROOM = [
  svgRect(208, 334, 70, 18, '#46586b', 'rx="5"'),
  svgRect(204, 344, 78, 14, '#37485a', 'rx="4"'),
  svgRect(214, 336, 13, 10, '#d9763f', 'rx="2"'),
  svgLine(320, 292, 320, 312, IRON, 1.2),
  svgPath('M309 322a11 11 0 0 1 22 0Z', IRON),
  svgStroke('M302 345h36M308 345l-3 16M332 345l3 16', '#7a4a26', 3),
  dots(
    [
      [372, 330],
      [364, 338],
      [380, 338],
    ],
    8,
    '#3f7c3a',
  ),
  svgRect(365, 346, 14, 16, '#fff', 'rx="2"'),
].join('');

const BEDROOM = [
  svgRect(244, 240, 5, 28, '#7a4a26'),
  svgRect(249, 253, 78, 12, '#fff', 'rx="3"'),
  svgRect(251, 247, 18, 7, '#fff', 'rx="3"'),
  svgRect(274, 251, 54, 15, '#46586b', 'rx="3"'),
  svgRect(338, 226, 26, 18, '#d9763f', outline('#fff', 2)),
  svgCircle(440, 244, 12, '#3f7c3a'),
  svgRect(434, 255, 12, 13, '#7a4a26'),
].join('');

export function buildModernVilla(number: number): StreetHouse {
  const house = createStreetPlan();
  const { add, wall } = house;
  // The dark line covers the lowest 2 units only if the slab is 12 high, as it is in both calls
  // below.
  const slab = (name: string, layer: number, area: Box) =>
    add(name, layer, area, svgBox(area, SLAB) + shade(area.x, area.y + 10, area.w, 2));

  addBlocks(house, 'Бетонная плита', 0, box(120, 362, 196, 18), 2, '#b9b7b1');
  wall({
    x0: 130,
    x1: 400,
    y0: 288,
    y1: 362,
    rows: 3,
    maxW: 40,
    fill: paint('pConcrete'),
    name: 'Бетонная стена',
    openings: [
      { ...GLAZING, parts: () => addRoom(house, GLAZING, 'Свет в доме', LIVING_ROOM, 'Панорамное стекло', 4) },
    ],
  });
  // Runs on to x 510 while the lower wall stops at 400, so it also roofs the terrace. It overlaps
  // the top of that wall, which begins at y 288, by 6.
  slab('Плита перекрытия', 3, box(186, 282, 324, 12));
  // Sits right under the overhanging part of the slab. When frozen it draws nothing, yet it still
  // counts as a piece.
  add('Светодиодная лента', 3, box(402, 294, 104, 8), ({ frozen }) =>
    frozen ? '' : svgRect(402, 294, 104, 7, LIGHT, opacity(0.4)) + svgRect(402, 294, 104, 3, LIGHT),
  );
  wall({
    x0: 196,
    x1: 504,
    y0: 196,
    y1: 282,
    rows: 4,
    maxW: 60,
    fill: paint('pCladding'),
    name: 'Деревянная обшивка',
    openings: [
      {
        ...RIBBON_WINDOW,
        parts: () => addRoom(house, RIBBON_WINDOW, 'Свет на втором этаже', BEDROOM, 'Ленточное окно', 3),
      },
    ],
  });
  slab('Плита кровли', 4, box(188, 186, 324, 12));
  addRoofTerrace(house);
  addGarden(house);
  // The beam widens from 6 to 28 over a drop of 30 and fills the piece's box. It is drawn before
  // the fitting, which then covers its narrow end.
  for (const x of [216, 380]) {
    add(
      'Настенный светильник',
      4,
      box(x - 14, 294, 28, 38),
      ({ frozen }) =>
        (frozen ? '' : svgPath(`M${x - 3} 302h6l11 30h-28Z`, '#fffbe8', opacity(0.55))) +
        svgRect(x - 3.5, 294, 7, 9, IRON, 'rx="1"'),
    );
  }
  // The white number is read against the rusty panel from addGarden, which covers the same spot on
  // layer 2; this layer has to stay above that.
  add('Номер дома', 4, box(132, 296, 18, 16), svgLabel(pad2(number), 141, 309, 13, '#fff', 300));
  addStreetTree(house, 72, 1.05, '#4a8a5a', 'Сосна');
  addPool(house);
  return finishHouse(house, {
    id: 'modern',
    title: 'Современная вилла',
    backdrop: streetGround('#c9d9a8', '#b8cf96'),
    view: [50, 70, 500, 367],
  });
}

/** A lit room, then the panes in front of it. */
function addRoom(
  { add }: StreetPlanBuilder,
  room: Box,
  name: string,
  furniture: string,
  paneName: string,
  panes: number,
): void {
  // Layer 1.5 puts the room behind its panes on layer 2 and still in front of anything on layer 1.
  // In the cold the furniture is left out and only the dark room colour stays.
  add(name, 1.5, room, ({ frozen }) => (frozen ? svgBox(room, FROZEN.room) : svgBox(room, paint('gWarm')) + furniture));
  for (let index = 0; index < panes; index++) {
    // Each edge is worked out from the full width rather than by adding up pane widths, so
    // rounding does not build up. The glazing of 204 with 4 panes gives 51 each, starting at x
    // 192, 243, 294 and 345.
    const pane = box(room.x + (index * room.w) / panes, room.y, room.w / panes, room.h);
    add(paneName, 2, pane, svgBox(pane, GLASS, opacity(0.38)) + glint(pane) + svgBox(pane, 'none', outline(IRON, 2.4)));
  }
}

function addRoofTerrace({ add }: StreetPlanBuilder): void {
  for (const x of [200, 250, 300]) {
    // The box is 28 high and dips into the roof slab, but the glass ends at y 186, on top of it.
    // That is why glint gets a copy of the box with the height cut to 26.
    const panel = box(x, 160, 50, 28);
    add(
      'Стеклянное ограждение',
      5,
      panel,
      svgRect(x, 160, 50, 26, GLASS) + glint({ ...panel, h: 26 }) + svgStroke(`M${x} 186v-25h50v25`, '#8b949e', 1.8),
    );
  }
  // The panels begin at x 380 and the glass ends at 350; the planter below fills the space between
  // them. The legs end at y 186, the upper face of the roof slab.
  for (const x of [380, 420, 460]) {
    add(
      'Солнечная панель',
      5,
      box(x, 164, 40, 24),
      svgStroke(`M${x + 8} 181v5M${x + 30} 181v5`, '#8b949e', 2) +
        svgPath(`M${x + 1} 182l7 -17h31l-7 17Z`, '#233f73', outline('#c9d0d8', 1.2)) +
        svgStroke(`M${x + 4.5} 173.5h31M${x + 11} 182l7 -17M${x + 22} 182l7 -17`, '#6f93cf', 0.8),
    );
  }
  add(
    'Кашпо на крыше',
    5,
    box(352, 154, 26, 32),
    dots(
      [
        [360, 168],
        [370, 168],
        [365, 161],
      ],
      7,
      '#4f9a45',
    ) + svgRect(354, 172, 22, 14, '#4a5058', 'rx="1.5"'),
  );
}

function addGarden({ add }: StreetPlanBuilder): void {
  add(
    'Панель кортен',
    2,
    box(130, 288, 22, 74),
    svgRect(130, 288, 22, 74, '#a5522b') + each([316, 339], (y) => shade(130, y, 22, 0.8, 0.3)),
  );
  // Seven clumps zigzag between x 166 and 178 while y goes from 304 to 350.8, so neighbours
  // overlap and hide the wall. The colours repeat every three; k % 3 stays within the list, so the
  // empty fallback is not reached.
  add(
    'Вертикальный сад',
    3,
    box(155, 293, 34, 68),
    times(
      7,
      (k) =>
        svgCircle(k % 2 ? 178 : 166, 304 + 7.8 * k, 10.5, ['#4f9a45', '#3f853c', '#68b056'][k % 3] ?? '') +
        svgCircle(k % 2 ? 176 : 163, 301 + 7.8 * k, 3, '#fff', opacity(0.18)),
    ),
  );
  // The lounger and the tub stand on this deck: both boxes end at y 354, where it starts. Raise or
  // lower the three together.
  add('Деревянная терраса', 1, box(400, 354, 112, 10), svgRect(400, 354, 112, 10, paint('pDeck')));
  add(
    'Шезлонг',
    6,
    box(412, 328, 54, 26),
    svgStroke('M426 347l-3 6M458 347l3 6', IRON, 2) +
      svgStroke('M416 332l13 13h33', '#fff', 6) +
      svgStroke('M419 331l6 6', '#d9763f', 5),
  );
  add(
    'Кадка с оливой',
    6,
    box(474, 303, 34, 51),
    svgStroke('M491 342q-2 -10 0 -20', '#6b5a44', 2.6) +
      dots(
        [
          [483, 321],
          [499, 321],
          [491, 313],
        ],
        9,
        '#86a36a',
      ) +
      dots(
        [
          [484, 322],
          [493, 312],
          [499, 323],
        ],
        1.5,
        '#3c4a2e',
      ) +
      svgPath('M482 339h18l-2.5 15h-13Z', SLAB),
  );
}

/**
 * Layers build the pool from the bottom: the rim with its empty basin on 1, water on 2, lights on
 * 3.
 */
function addPool({ add, clip }: StreetPlanBuilder): void {
  const water = box(404, 385, 154, 9);
  add(
    'Бортик бассейна',
    1,
    box(396, 380, 170, 18),
    svgRect(396, 380, 170, 18, SLAB, 'rx="3"') + svgBox(water, '#b4c4cc'),
  );
  // The same rectangle as water, given as corners. The renderer collects the clips of all houses
  // in one defs block, so the id must not be used by another house.
  clip('mPool', [
    [404, 385],
    [558, 385],
    [558, 394],
    [404, 394],
  ]);
  const ripples = svgStroke('M490 389q4 -2 8 0t8 0M524 391q4 -2 8 0t8 0', '#fff', 1);
  // Two tiles of 77 fill the 154 of the basin. Each is drawn 77.3 wide so that the first runs
  // under the second and no hairline shows at x = 481; the clip trims the excess of the second at
  // 558. Only the right tile carries ripples, since their path lies between x 490 and 540.
  for (const [x, extra] of [
    [404, ''],
    [481, ripples],
  ] as const) {
    add('Вода', 2, box(x, 385, 77, 9), svgRect(x, 385, 77.3, 9, '#3fb4e0') + extra, { clip: 'mPool' });
  }
  add('Подсветка бассейна', 3, water, ({ frozen }) =>
    frozen
      ? ''
      : svgBox(water, '#bff0ff', opacity(0.35)) +
        dots(
          [
            [420, 390],
            [450, 390],
            [480, 390],
            [514, 390],
            [548, 390],
          ],
          1.7,
          '#fff',
        ),
  );
}
