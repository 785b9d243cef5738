/*
 * Draws a stuccoed Mediterranean villa with a main block, a lower wing carrying a terrace, and
 * climbing plants. buildVilla raises both walls first, with archedWindow and addDoor supplying
 * what goes into their openings, then passes the same plan on for the balcony, roof, terrace and
 * flowers. Wall openings are rectangular, so archCorners paints the wall's own fill over their
 * upper corners to make them look round. The main block is centred on x = 270, and its door, roof
 * and balcony follow that axis.
 */
import { seaBackdrop } from '@/body/street/drawing/backdrops';
import {
  addBlocks,
  addDoorSteps,
  addFlowerPot,
  addStreetLamp,
  addStreetWindow,
  blossom,
  dots,
  IRON,
} from '@/body/street/drawing/sharedPieces';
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
  opacity,
  outline,
  type Point,
  paint,
  shade,
  svgArchPath,
  svgCircle,
  svgLabel,
  svgPath,
  svgRect,
  svgStroke,
  times,
} from '@/body/street/drawing/svgText';

/**
 * Shared by both walls and by archCorners. The corners blend in only while they have exactly the
 * wall's fill.
 */
const STUCCO = paint('pStucco');
const STONE = '#e3d5ba';
const BLUE = '#2f6fa8';
const WOOD = '#8a5f3a';

export function buildVilla(number: number): StreetHouse {
  const house = createStreetPlan();
  addBlocks(house, 'Блок фундамента', 0, box(140, 362, 124, 18), 3, paint('pStone'));
  house.wall({
    x0: 150,
    x1: 390,
    y0: 210,
    y1: 362,
    rows: 4,
    maxW: 130,
    fill: STUCCO,
    name: 'Секция стены',
    openings: [
      { ...box(245, 290, 50, 72), parts: () => addDoor(house) },
      archedWindow(house, box(175, 298, 40, 46)),
      archedWindow(house, box(325, 298, 40, 46)),
      archedWindow(house, box(175, 228, 40, 46)),
      archedWindow(house, box(250, 222, 40, 58), false),
      archedWindow(house, box(325, 228, 40, 46)),
    ],
  });
  // Starts at x 390, where the main wall ends, so the two meet without a gap. Its top at y 290 is
  // hidden behind the parapet, which covers 278 to 292.
  house.wall({
    x0: 390,
    x1: 500,
    y0: 290,
    y1: 362,
    rows: 1,
    maxW: 120,
    fill: STUCCO,
    name: 'Секция стены флигеля',
    openings: [archedWindow(house, box(425, 300, 40, 44))],
  });
  addBalconyAndRoof(house);
  addTerrace(house);
  addBougainvillea(house);
  for (const x of [310, 230]) addStreetLamp(house, x, 304, 'Фонарь у двери');
  house.add(
    'Плитка с номером',
    6,
    box(300, 330, 20, 16),
    svgRect(301, 331, 18, 14, '#fff', `rx="1" ${outline(BLUE, 1.8)}`) + svgLabel(number, 310, 342, 10.5, BLUE),
  );
  for (const x of [430, 480]) addFlowerPot(house, x, 362, '#4f9a45', '#ffd34d', 'Кадка с лимоном');
  addDoorSteps(house, 'Ступени', 270, 84, '#d98f62');
  // The trunk begins at y 368 and the crown reaches down to 372, so drawing the crown second hides
  // the joint. The last path is a faint highlight along the left side.
  for (const x of [96, 530]) {
    house.add(
      'Кипарис',
      8,
      box(x - 14, 236, 28, 144),
      svgRect(x - 3, 368, 6, 12, '#7a5638') +
        svgPath(`M${x} 236c10 26 14 70 14 106q0 30 -14 30t-14 -30c0 -36 4 -80 14 -106Z`, '#35693f') +
        svgPath(`M${x} 240c-8 28 -11 68 -11 102q0 22 7 27c-3 -40 -2 -90 4 -129Z`, '#fff', opacity(0.13)),
    );
  }
  return finishHouse(house, {
    id: 'villa',
    title: 'Средиземноморская вилла',
    backdrop: seaBackdrop,
    view: [60, 60, 480, 352],
  });
}

/** The opening in the wall is square: stucco fills its corners over the arch. */
function archedWindow(house: StreetPlanBuilder, area: Box, moulded = true): Opening {
  const { x, y, w } = area;
  // A half circle 4 outside the arch. For the box at (175, 298) with w = 40 it starts at (171,
  // 318), has a radius of 24 and ends at x = 219.
  const moulding = svgStroke(`M${x - 4} ${y + w / 2}a${w / 2 + 4} ${w / 2 + 4} 0 0 1 ${w + 8} 0`, STONE, 4);
  // With moulded set to false only the stone ring goes; the corners are still needed, or the
  // square opening would show around the arch.
  const surround = archCorners(area) + (moulded ? moulding : '');
  return {
    ...area,
    parts: () => addStreetWindow(house, area, { frame: '#fff', sill: null, arch: true, shutters: BLUE, surround }),
  };
}

function archCorners({ x, y, w }: Box): string {
  // Traces the top of the box with 1 unit to spare on the outside, then returns along a half
  // circle of radius w / 2. The spare unit covers the edge between opening and wall. For the door,
  // with w = 50, the arch springs at y = 290 + 25 = 315.
  return svgPath(`M${x - 1} ${y - 1}h${w + 2}v${w / 2 + 1}h-1a${w / 2} ${w / 2} 0 0 0 ${-w} 0h-1Z`, STUCCO);
}

function addDoor({ add }: StreetPlanBuilder): void {
  // Short lines across the stone band, on both jambs and around the arch. They are tied to the
  // portal's coordinates and do not follow if it moves.
  const joints = svgStroke(
    'M237 346h8M237 330h8M237 315h8M295 346h8M295 330h8M295 315h8M247 292l5 5M293 292l-5 5M265 283l1 7M275 283l-1 7',
    '#b9a583',
    1,
  );
  // Two arches in one path with the even-odd rule: the inner one becomes a hole and leaves a band
  // 8 wide. The corners are painted first so that the stone lies over them, and layer 3 keeps the
  // band above the edge of the door leaf.
  add(
    'Каменный портал',
    3,
    box(237, 282, 66, 80),
    archCorners(box(245, 290, 50, 72)) +
      svgPath(svgArchPath(237, 282, 66, 80) + svgArchPath(245, 290, 50, 72), '#d9c7a3', 'fill-rule="evenodd"') +
      joints,
  );
  // Pairs going down the two leaves: k = 5 gives x = 274 and y = 306 + 18 * 2 = 342, the lowest on
  // the right.
  const panels = times(6, (k) =>
    svgRect(k % 2 ? 274 : 252, 306 + 18 * Math.floor(k / 2), 14, 14, '#673d25', `rx="1" ${outline('#986443', 1)}`),
  );
  add(
    'Резная дверь',
    2,
    box(245, 290, 50, 72),
    svgPath(svgArchPath(245, 290, 50, 72), '#7a4b2f') +
      panels +
      shade(269.5, 290, 1, 72, 0.45) +
      dots(
        [
          [267, 331],
          [273, 331],
        ],
        2,
        '#e8c15a',
      ),
  );
}

function addBalconyAndRoof({ add, roof }: StreetPlanBuilder): void {
  // On layer 4 because it has to cover the crown of the door's portal, which reaches up to y 282
  // on layer 3.
  add(
    'Плита балкона',
    4,
    box(232, 280, 76, 10),
    svgRect(232, 280, 76, 6, STONE, 'rx="1"') + svgRect(236, 286, 68, 4, '#c4b08c'),
  );
  // Eight bars stand at x 235 to 305, 10 apart, and the seven rings are centred in the gaps
  // between them, from 240 to 300.
  add(
    'Кованые перила',
    5,
    box(232, 255, 76, 25),
    svgStroke('M234 257h72M234 279h72', IRON, 2.4) +
      svgStroke(
        times(8, (k) => `M${235 + 10 * k} 257v22`),
        IRON,
        1.5,
      ) +
      times(7, (k) => svgCircle(240 + 10 * k, 263, 4, 'none', outline(IRON, 1.1))),
  );
  // The shading gives 24 small blocks under the cornice, each 5 wide with a gap of 5, ending at x
  // 387.
  add(
    'Карниз',
    4,
    box(140, 204, 260, 10),
    svgRect(140, 204, 260, 10, STONE, 'rx="2"') + times(24, (k) => shade(152 + 10 * k, 211, 5, 3, 0.18)),
  );
  roof({
    pts: [
      [134, 210],
      [214, 158],
      [326, 158],
      [406, 210],
    ],
    rows: 3,
    maxW: 100,
    fill: paint('pTerracotta'),
    name: 'Черепица',
    id: 'villaRoof',
  });
  add(
    'Конёк',
    6,
    box(208, 152, 124, 10),
    svgRect(208, 152, 124, 10, '#c2602f', 'rx="5"') + times(7, (k) => shade(223 + 15.5 * k, 152, 1.2, 10, 0.25)),
  );
}

function addTerrace({ add }: StreetPlanBuilder): void {
  add(
    'Парапет террасы',
    4,
    box(386, 278, 118, 14),
    svgRect(388, 281, 114, 11, STONE) + svgRect(386, 278, 118, 4, '#c2602f', 'rx="1.5"') + shade(390, 290, 110, 2),
  );
  // The posts end at y 278, the top of the parapet, and reach up behind the beam at 229 to 235,
  // which is one layer higher.
  add(
    'Стойки перголы',
    5,
    box(402, 232, 94, 46),
    each([402, 490], (x) => svgRect(x, 232, 6, 46, WOOD)),
  );
  add(
    'Балки перголы',
    6,
    box(390, 222, 116, 14),
    svgRect(390, 229, 116, 6, WOOD, 'rx="1"') + times(6, (k) => svgRect(398 + 19 * k, 222, 5, 9, '#a87848')),
  );
  add(
    'Виноград на перголе',
    7,
    box(389, 211, 120, 40),
    times(6, (k) => {
      // The same step of 19 as the pergola's cross beams, so a bunch hangs by each of them.
      const x = 402 + 19 * k;
      const y = 224 - 2 * (k % 2);
      const hang = 236 + 3 * (k % 2);
      // Odd bunches have leaves 2 higher and grapes 3 lower, which breaks up the row. The grapes
      // taper from three at the top to two and then one, 8 below hang.
      return (
        dots(
          [
            [x - 5, y + 2],
            [x + 4, y + 3],
          ],
          7.5,
          '#4f9a45',
        ) +
        svgCircle(x, y - 3, 7.5, '#6db257') +
        dots(
          [
            [x - 3, hang],
            [x + 3, hang],
            [x, hang - 1],
            [x - 1.6, hang + 4],
            [x + 1.6, hang + 4],
            [x, hang + 8],
          ],
          2.4,
          '#6d3f96',
        )
      );
    }),
  );
}

function addBougainvillea({ add }: StreetPlanBuilder): void {
  // Sways by up to 5 around x = 147 and leans right near the top: the extra term is 0 up to k = 5,
  // then 8 and 16. This follows the last bend of the stem drawn below.
  const climb = Array.from(
    { length: 8 },
    (_, k): Point => [147 + 5 * Math.sin(k * 2.1) + Math.max(0, k - 5) * 8, 322 - 14.5 * k],
  );
  add(
    'Бугенвиллия: стебель',
    7,
    box(132, 210, 46, 170),
    svgStroke('M146 379q-7 -34 2 -62t-2 -56t18 -42', '#6b4a2e', 3.2) +
      each(climb, ([x, y], k) => svgCircle(x + (k % 2 ? 4 : -3), y + 6, 7.5, '#4f9a45')),
  );
  // Uses the same points as the leaves but one layer higher, so the flowers sit on the green. The
  // small second blossom switches sides with each step.
  add(
    'Бугенвиллия: цветы',
    8,
    box(130, 208, 48, 126),
    each(
      climb,
      ([x, y], k) =>
        blossom([x, y], 9.5, k % 2 ? '#d6338a' : '#ea5aa6') + blossom([x + (k % 2 ? -7 : 7), y + 6], 5, '#f58fc4'),
    ),
  );
}
