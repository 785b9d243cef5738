/*
 * Draws a two-storey Japanese house whose ground floor is a timber frame filled with sliding
 * panels, while only the upper storey uses a wall with openings. buildJapaneseHouse passes one
 * plan to the helpers in turn and then adds the garden and small fittings. Pieces that change in
 * the cold are given as functions of the frozen flag, the rest as plain text. The frame and its
 * panels share POSTS, and both roofs share one shape for the eaves, so a change to either carries
 * through.
 */
import { streetMountains } from '@/body/street/drawing/backdrops';
import { addBlocks, blossom, dots, FROZEN, LAMP_LIGHT } from '@/body/street/drawing/sharedPieces';
import {
  createStreetPlan,
  finishHouse,
  type Opening,
  type StreetHouse,
  type StreetPlanBuilder,
} from '@/body/street/drawing/streetPlan';
import {
  type Box,
  box,
  each,
  grown,
  opacity,
  outline,
  paint,
  shade,
  svgBox,
  svgCircle,
  svgEllipse,
  svgLabel,
  svgLine,
  svgPath,
  svgRect,
  svgStroke,
  times,
} from '@/body/street/drawing/svgText';

const WOOD = '#4a3222';
const TILE = '#2c3037';
const INDIGO = '#27457a';
const GRANITE = '#a8a49c';
/**
 * Centres of the posts, 75 apart. The frame and the panels both read them; addPanels relies on
 * this spacing.
 */
const POSTS = [150, 225, 300, 375, 450];

export function buildJapaneseHouse(number: number): StreetHouse {
  const house = createStreetPlan();
  addFrame(house);
  addPanels(house);
  addUpperStorey(house);
  addBlocks(house, 'Энгава', 3, box(118, 340, 122, 8), 3, paint('pDeck'));
  // Hangs over the fourth panel, the entrance, which runs from x 262.5 to 295.5. Moving the
  // entrance means moving this cloth too.
  house.add(
    'Норэн',
    4,
    box(260, 276, 38, 28),
    svgRect(262, 278, 34, 26, INDIGO) +
      svgCircle(279, 289, 6.5, '#fff') +
      svgStroke('M273 297v7M285 297v7', '#f3b860', 1) +
      svgLine(261, 277.5, 297, 277.5, '#c9a56a', 2),
  );
  house.add(
    'Фурин',
    7,
    box(474, 274, 14, 38),
    svgLine(481, 275, 481, 300, WOOD, 1) +
      svgPath('M474.5 292a6.5 7.5 0 1 1 13 0Z', '#a9dcf0') +
      svgRect(478, 298, 6, 14, '#e2574c'),
  );
  addStoneLantern(house);
  addSakura(house);
  for (const x of [270, 300, 330]) {
    house.add(
      'Камень дорожки',
      3,
      box(x - 12, 382, 24, 11),
      svgEllipse(x, 388, 12, 4.5, '#8f8a82') + svgEllipse(x, 386.5, 11, 4, '#c2bdb3'),
    );
  }
  house.add(
    'Табличка с номером',
    6,
    box(157, 282, 16, 32),
    svgRect(157.5, 282.5, 15, 31, '#dcb783', `rx="1" ${outline(WOOD, 1)}`) + svgLabel(number, 165, 303, 14, WOOD),
  );
  // streetMountains is passed uncalled, since the renderer itself calls backdrop with the frozen
  // flag.
  return finishHouse(house, {
    id: 'japanese',
    title: 'Японский дом',
    backdrop: streetMountains,
    view: [30, 40, 540, 396],
  });
}

/**
 * The timbers overlap so that no gap shows at the joints: posts run from y 258 to 346, into the
 * top beam by 4 and the lower beam by 2. Posts are on a higher layer than the lower beam and
 * therefore hide its upper edge.
 */
function addFrame(house: StreetPlanBuilder): void {
  const timber = (name: string, layer: number, area: Box) => house.add(name, layer, area, svgBox(area, WOOD));
  addBlocks(house, 'Каменное основание', 0, box(140, 352, 80, 28), 4, paint('pStone'));
  timber('Нижняя балка', 1, box(136, 344, 328, 10));
  for (const x of POSTS) timber('Столб', 2, box(x - 4.5, 258, 9, 88));
  timber('Верхняя балка', 2, box(140, 252, 320, 10));
}

function addPanels({ add }: StreetPlanBuilder): void {
  // Each bay is 75 less a post of 9, so 66, which holds two panels of 33. They start 4.5 and 37.5
  // past the post's centre, and the second ends at 70.5, against the next post. The last post is
  // dropped because no bay follows it, leaving eight panels.
  const panels = POSTS.slice(0, -1).flatMap((post) => [4.5, 37.5].map((offset) => box(post + offset, 261, 33, 84)));
  // Index 3 is the right half of the second bay, at x = 225 + 37.5 = 262.5, and becomes the
  // entrance. The frame is drawn last in both cases so that its lines stay on top of the fill; it
  // is inset by 1 to keep the stroke of 2 inside the panel.
  panels.forEach((panel, index) => {
    const frame = svgBox(grown(panel, -1), 'none', outline(WOOD, 2));
    if (index === 3) {
      add(
        'Вход',
        2,
        panel,
        ({ frozen }) =>
          svgBox(panel, frozen ? FROZEN.room : paint('gWarm')) + svgBox({ ...panel, h: 18 }, INDIGO) + frame,
      );
    } else {
      add(
        'Сёдзи',
        2,
        panel,
        ({ frozen }) =>
          svgBox(panel, paint('pShoji')) +
          (frozen ? '' : svgBox(panel, '#ffd27a', opacity(0.18))) +
          svgRect(panel.x, 329, 33, 16, '#7a5638') +
          frame,
      );
    }
  });
}

/**
 * The storey is stacked with overlaps: the wall ends at y 228, below the top of the lower roof at
 * 226, and starts at 192, above the foot of the upper roof at 202. Shifting one part alone can
 * open a gap.
 */
function addUpperStorey(house: StreetPlanBuilder): void {
  const { add, roof, wall } = house;
  const tiles = { maxW: 110, fill: paint('pKawara') };
  roof({
    ...tiles,
    pts: [
      [96, 274],
      [140, 226],
      [460, 226],
      [504, 274],
    ],
    rows: 2,
    name: 'Нижняя кровля',
    id: 'jpLow',
  });
  add('Загиб карниза', 6, box(78, 254, 444, 24), eaves(80, 520, 274));
  wall({
    x0: 176,
    x1: 424,
    y0: 192,
    y1: 228,
    rows: 1,
    maxW: 84,
    fill: paint('pPlaster'),
    name: 'Штукатурная панель',
    openings: [206, 350].map((x) => latticeWindow(house, box(x, 198, 44, 24))),
  });
  roof({
    ...tiles,
    pts: [
      [116, 202],
      [214, 132],
      [386, 132],
      [484, 202],
    ],
    rows: 3,
    name: 'Верхняя кровля',
    id: 'jpHigh',
  });
  // Fifteen tile ends from x = 216 to 384, centred on x = 300 like the roof.
  add(
    'Конёк',
    6,
    box(206, 122, 188, 14),
    svgRect(206, 122, 188, 14, TILE, 'rx="3"') + times(15, (k) => svgCircle(216 + 12 * k, 129, 2.2, '#7c8591')),
  );
  // side is -1 or 1 and flips the horizontal offsets, so one path gives both ornaments. On the
  // right it starts at x = 384, rises from y 137 to 105 and comes back down at x = 400.
  const ornaments = each(
    [-1, 1],
    (side) =>
      svgPath(`M${300 + 84 * side} 137v-15q${8 * side} -2 ${12 * side} -17q${12 * side} 14 ${4 * side} 32Z`, TILE) +
      svgCircle(300 + 93 * side, 127, 3, '#d9b04c'),
  );
  // Ornaments and upper eaves form a single piece, which is why its box spans nearly the full
  // width and reaches from y 104 to 206.
  add('Онигавара', 7, box(98, 104, 404, 102), ornaments + eaves(100, 500, 202));
}

/** The board along the foot of a roof, turned up at both ends. */
function eaves(left: number, right: number, y: number): string {
  // The board is 7 thick, from y - 4 to y + 3, and its tips rise to y - 19. With y = 274 that is
  // 255 to 277, which fits the box from 254 to 278 given for the lower roof.
  return svgPath(
    `M${left} ${y - 19}q12 15 40 15H${right - 40}q28 0 40 -15q-4 22 -36 22H${left + 36}q-32 0 -36 -22Z`,
    TILE,
  );
}

function latticeWindow({ add }: StreetPlanBuilder, area: Box): Opening {
  // Five bars divide the width into six equal gaps: with x = 206 and w = 44 the first stands at
  // 213.3 and the last at 242.7.
  const bars = svgStroke(
    times(5, (k) => `M${area.x + ((k + 1) * area.w) / 6} ${area.y}v${area.h}`),
    WOOD,
    2,
  );
  // Nothing is added yet. The window joins the plan only when the wall calls parts.
  const parts = () =>
    add(
      'Решётчатое окно',
      3,
      grown(area, 2),
      ({ frozen }) => svgBox(area, frozen ? FROZEN.glass : paint('gWarm'), outline(WOOD, 4)) + bars,
    );
  return { ...area, parts };
}

function addStoneLantern({ add }: StreetPlanBuilder): void {
  // The lantern is three pieces on layers 7, 8 and 9, so each stone covers the top of the one
  // below it.
  add(
    'Фонарь торо: основание',
    7,
    box(515, 344, 32, 36),
    svgRect(526, 348, 10, 26, GRANITE) +
      shade(532, 348, 4, 26) +
      svgRect(517, 373, 28, 7, '#8f8a82', 'rx="2"') +
      svgPath('M515 344h32l-6 7h-20Z', '#8f8a82'),
  );
  add(
    'Фонарь торо: огонь',
    8,
    box(520, 326, 22, 18),
    ({ frozen }) =>
      svgRect(520, 326, 22, 18, GRANITE) + svgRect(524.5, 329.5, 13, 11, frozen ? FROZEN.lamp : LAMP_LIGHT, 'rx="2"'),
  );
  add(
    'Фонарь торо: крыша',
    9,
    box(510, 306, 42, 22),
    svgPath('M510 324q14 -2 21 -12q7 10 21 12l-3 4h-36Z', '#7d7972') + svgCircle(531, 310, 3.6, GRANITE),
  );
}

function addSakura({ add }: StreetPlanBuilder): void {
  const bark = '#5b3d2e';
  add(
    'Сакура: ствол',
    8,
    box(44, 252, 64, 128),
    svgPath('M66 380q8 -40 2 -74h9q8 36 5 74Z', bark) +
      svgStroke('M72 310q-2 -28 -2 -54M74 314q20 -14 30 -46M71 312q-18 -14 -23 -44', bark, 5),
  );
  // Each centre lies 6 above the tip of a branch in the trunk's path: the middle branch ends at
  // (70, 256) and its clump is at (70, 250). Moving the trunk means moving these as well.
  for (const [x, y] of [
    [70, 250],
    [104, 262],
    [48, 262],
  ] as const) {
    // Deeper discs below, paler ones over them and four small blossoms on top give the clump
    // depth. Frozen swaps the pinks for greys and leaves the shapes alone.
    add(
      'Сакура: цветы',
      9,
      box(x - 26, y - 24, 52, 44),
      ({ frozen }) =>
        dots(
          [
            [x - 12, y + 5],
            [x + 12, y + 5],
          ],
          14,
          frozen ? '#d9d3d8' : '#f0a3bd',
        ) +
        dots(
          [
            [x, y - 9],
            [x - 10, y - 2],
            [x + 10, y - 2],
          ],
          14.5,
          frozen ? '#e6e1e4' : '#f6b8cc',
        ) +
        each(
          [
            [-12, 0],
            [3, -12],
            [11, 5],
            [-2, 8],
          ],
          ([dx = 0, dy = 0]) => blossom([x + dx, y + dy], 4.2, '#fff4f7', frozen ? '#c9c3c8' : '#e0668f'),
        ),
    );
  }
}
