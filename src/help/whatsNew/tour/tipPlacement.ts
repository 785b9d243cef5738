import { clamp } from '@/core/arithmetic';

/** What the dimming leaves open, in the pixels of the viewport. */
export interface Hole {
  readonly top: number;
  readonly left: number;
  readonly width: number;
  readonly height: number;
}

export interface Size {
  readonly width: number;
  readonly height: number;
}

interface TipPlace {
  readonly top: number;
  readonly left: number;
  readonly below: boolean;
  /** From the tip's left edge. */
  readonly arrow: number;
}

const MARGIN = 16;
const WIDEST_TIP = 480;
const ARROW_WIDTH = 18;
/** The arrow keeps off the tip's round corners. */
const ARROW_INSET = 24;

/** Below is also the answer when neither side has room. */
function tipFitsBelow(holeTop: number, holeBottom: number, tipHeight: number, viewHeight: number): boolean {
  return holeBottom + MARGIN + tipHeight <= viewHeight - MARGIN || holeTop - MARGIN - tipHeight < MARGIN;
}

/** On a screen wider than the tip, it moves sideways to stand by the hole. */
export function placeTip(hole: Hole, tipHeight: number, view: Size): TipPlace {
  const holeBottom = hole.top + hole.height;
  const below = tipFitsBelow(hole.top, holeBottom, tipHeight, view.height);
  const top = below ? holeBottom + MARGIN : hole.top - MARGIN - tipHeight;
  const width = Math.min(WIDEST_TIP, view.width - 2 * MARGIN);
  const centre = hole.left + hole.width / 2;
  const left = clamp(centre - width / 2, MARGIN, view.width - width - MARGIN);
  return {
    below,
    left,
    top: clamp(top, MARGIN, view.height - tipHeight - MARGIN),
    arrow: clamp(centre - left - ARROW_WIDTH / 2, ARROW_INSET, width - ARROW_INSET - ARROW_WIDTH),
  };
}
