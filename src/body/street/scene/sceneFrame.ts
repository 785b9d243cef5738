/*
 * Turns an elapsed time into a description of the picture: it finds the segment being played and
 * works out the view, the standing pieces, the crack, the falling piece and the effects. Nothing
 * is kept between calls, so a skip can ask for the end directly.
 */
import type { ViewBox } from '@/body/street/drawing/streetPlan';
import { clamp } from '@/core/arithmetic';
import { repairSparkles, streetPieceDropTransform, streetPieceLandingPuff } from './pieceEffects';
import { easeInOutCubic, lerpViewBox } from './streetCamera';
import type { StreetChange } from './streetChange';
import {
  STREET_PIECE_DROP_MS,
  STREET_PIECE_GLOW_MS,
  STREET_PIECE_INTERVAL_MS,
  STREET_PIECE_SETTLE_MS,
  type StreetTimeline,
} from './streetTimeline';

/** What the scene shows at one moment. */
export interface SceneFrame {
  readonly view: ViewBox;
  /**
   * A count, and so also the index of the piece that lands next.
   */
  readonly standing: number;
  readonly crack?: number | null;
  readonly crackOpacity?: number;
  readonly falling?: { readonly piece: number; readonly transform: string };
  readonly effects?: string;
}

export function sceneFrame(
  change: StreetChange,
  timeline: StreetTimeline,
  finalCrack: number | null,
  elapsed: number,
): SceneFrame {
  const { segs, first } = timeline;
  // The pause for a bonus banner has no segment of its own. A moment in it finds the coming pieces
  // with a negative time, and after the end the last segment holds.
  const segment = segs.find(({ t1 }) => t1 > elapsed) ?? segs.at(-1);
  if (!segment) return { view: first, standing: change.to };
  const { view } = segment;
  const time = elapsed - segment.t0;
  switch (segment.kind) {
    case 'repair': {
      // The crack starts to close after 300 ms and is gone at 1000 ms; at 650 ms it is half
      // closed.
      const closed = clamp((time - 300) / 700, 0, 1);
      const effects = repairSparkles(change.repair ?? 0, closed);
      return { view, standing: change.from, crack: change.repair, crackOpacity: 1 - closed, effects };
    }
    case 'pieces':
      return fallingPieces(change, view, time);
    case 'crack': {
      const [x, y, width, height] = view;
      const shake = Math.sin(time / 22) * 2 * Math.max(0, 1 - time / 600);
      return {
        view: [x + shake, y, width, height],
        standing: change.to,
        crack: change.crack,
        crackOpacity: Math.min(1, time / 500),
      };
    }
    case 'pull': {
      const way = easeInOutCubic(Math.min(1, time / (segment.t1 - segment.t0)));
      // The camera sets out from the view of the segment before. The crack is now the one the
      // street really has, which may be an old one that this change does not mention.
      return { view: lerpViewBox(segs.at(-2)?.view ?? first, view, way), standing: change.to, crack: finalCrack };
    }
  }
}

function fallingPieces({ from, to }: StreetChange, view: ViewBox, time: number): SceneFrame {
  let effects = '';
  for (let piece = from; piece < to; piece++) {
    // With pieces from 9 and a time of 1000, piece 9 has long settled, and piece 10 is 100 ms into
    // its fall.
    const own = time - (piece - from) * STREET_PIECE_INTERVAL_MS;
    const sinceLanding = own - STREET_PIECE_DROP_MS;
    // Between two falls the earlier piece already stands, and its dust goes on.
    if (own < 0) return { view, standing: piece, effects };
    if (sinceLanding < STREET_PIECE_SETTLE_MS) {
      const fall = Math.min(1, own / STREET_PIECE_DROP_MS);
      const transform = streetPieceDropTransform(piece, view, fall, sinceLanding / STREET_PIECE_SETTLE_MS);
      return { view, standing: piece, falling: { piece, transform }, effects };
    }
    effects += streetPieceLandingPuff(piece, view, sinceLanding / STREET_PIECE_GLOW_MS);
  }
  return { view, standing: to, effects };
}
