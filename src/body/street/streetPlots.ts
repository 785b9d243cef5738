import { clamp, sumOf } from '@/core/arithmetic';
import { PLOT_WIDTH, type StreetHouse, type StreetPiece, type ViewBox } from './drawing/streetPlan';
import { buildAFrame } from './houses/aFrame';
import { buildCottage } from './houses/cottage';
import { buildJapaneseHouse } from './houses/japaneseHouse';
import { buildModernVilla } from './houses/modernVilla';
import { buildVilla } from './houses/villa';

/** A piece with its box in the street's coordinates; its drawing stays in those of its plot. */
interface PlacedStreetPiece extends StreetPiece {
  readonly plot: number;
}

export const STREET_PLOTS = [
  buildCottage(1),
  buildAFrame(2),
  buildVilla(3),
  buildJapaneseHouse(4),
  buildModernVilla(5),
] as const;

/** In the order in which they are set up: an index into this list names a piece everywhere in the game. */
export const STREET_PIECES: readonly PlacedStreetPiece[] = STREET_PLOTS.flatMap(({ plan }, plot) =>
  plan.map((piece) => ({ ...piece, plot, box: { ...piece.box, x: piece.box.x + plot * PLOT_WIDTH } })),
);

export function streetHouse(plot: number): StreetHouse {
  return STREET_PLOTS[plot] ?? STREET_PLOTS[0];
}

/** An index beyond the street gives the piece at that end. */
export function streetPiece(index: number): PlacedStreetPiece {
  const piece = STREET_PIECES[clamp(index, 0, STREET_PIECES.length - 1)];
  if (!piece) throw new Error(`No piece of the street has the index ${index}`);
  return piece;
}

export function streetPlotOfPiece(index: number): number {
  return streetPiece(index).plot;
}

export function streetPlotStart(plot: number): number {
  return sumOf(STREET_PLOTS.slice(0, plot), ({ plan }) => plan.length);
}

export function streetPlotEnd(plot: number): number {
  return streetPlotStart(plot + 1);
}

export function streetPlotView(plot: number): ViewBox {
  const [x, y, width, height] = streetHouse(plot).view;
  return [x + plot * PLOT_WIDTH, y, width, height];
}
