/*
 * Lays a change out in time. The segments say what the picture plays and from which view, and the
 * banners have times of their own, which may run over into later segments. A running clock is
 * moved on by each part in turn, so the order of the blocks is the order of the scene.
 */
import type { ViewBox } from '@/body/street/drawing/streetPlan';
import { streetPlotOfPiece } from '@/body/street/streetPlots';
import { streetOverviewBox, streetPiecesView, streetViewForPiece } from './streetCamera';
import {
  BONUS_CAPTION,
  crackCaption,
  newSiteCaption,
  REPAIR_CAPTION,
  type StreetCaption,
  streetMilestoneCaption,
} from './streetCaptions';
import type { StreetChange } from './streetChange';

/** Times are milliseconds from the start of the scene. */
interface StreetSegment {
  readonly kind: 'repair' | 'pieces' | 'crack' | 'pull';
  readonly t0: number;
  readonly t1: number;
  readonly view: ViewBox;
}

export interface TimedBanner extends StreetCaption {
  readonly at: number;
  readonly dur: number;
  readonly pos: 'top' | 'bottom';
  /** Empty for a milestone. */
  readonly kind: 'fix' | 'bonus' | 'miss' | 'start' | '';
}

export interface StreetTimeline {
  readonly segs: readonly StreetSegment[];
  readonly banners: readonly TimedBanner[];
  /** Of the last segment; banners may come later. */
  readonly end: number;
  /**
   * The opening view, also used where no segment came before.
   */
  readonly first: ViewBox;
}

const STREET_REPAIR_MS = 1700;
const STREET_BONUS_MS = 2200;
const STREET_CRACK_MS = 1500;
const STREET_END_HOLD_MS = 1400;
const FINISHED_HOUSE_HOLD_MS = 2400;
/**
 * With the settling this leaves 550 ms after the last landing, enough for the 450 ms of dust; a
 * shorter pause would cut it off.
 */
const PAUSE_AFTER_PIECES_MS = 400;
/**
 * Must not be less than drop and settle together, 800 ms, because sceneFrame shows a single
 * falling piece at a time.
 */
export const STREET_PIECE_INTERVAL_MS = 900;
export const STREET_PIECE_DROP_MS = 650;
export const STREET_PIECE_SETTLE_MS = 150;
export const STREET_PIECE_GLOW_MS = 450;

/** The crack closes, the pieces fall, a new crack opens, the camera pulls back, and the news is told. */
export function streetBuildTimeline(change: StreetChange): StreetTimeline {
  const { repair, crack, from, to, bonus, houseDone, start } = change;
  const segs: StreetSegment[] = [];
  const banners: TimedBanner[] = [];
  let now = 0;

  function play(kind: StreetSegment['kind'], length: number, view: ViewBox) {
    segs.push({ kind, t0: now, t1: now + length, view });
    now += length;
  }

  if (repair !== null) {
    // One second in is the moment when sceneFrame has the crack fully closed.
    banners.push({ ...REPAIR_CAPTION, at: now + 1000, dur: 1800, pos: 'bottom', kind: 'fix' });
    play('repair', STREET_REPAIR_MS, streetPiecesView(repair));
  }
  if (bonus.length > 0) {
    banners.push({ ...BONUS_CAPTION, at: now, dur: 2000, pos: 'top', kind: 'bonus' });
    // Moves the clock without a segment, so the banner is read while the camera already waits at
    // the place of the fall.
    now += STREET_BONUS_MS;
  }
  if (from < to) {
    // Three pieces take 2 × 900 + 650 + 150 = 2600 ms, and 3000 with the pause.
    const lastLanding = (to - from - 1) * STREET_PIECE_INTERVAL_MS + STREET_PIECE_DROP_MS + STREET_PIECE_SETTLE_MS;
    play('pieces', lastLanding + PAUSE_AFTER_PIECES_MS, streetPiecesView(from, to - 1));
  }
  if (crack !== null) {
    banners.push({ ...crackCaption(crack), at: now + 600, dur: 3200, pos: 'bottom', kind: 'miss' });
    play('crack', STREET_CRACK_MS, streetPiecesView(crack));
  }
  const lastView = houseDone === null ? streetViewForPiece(to) : streetOverviewBox(streetPlotOfPiece(to - 1));
  play('pull', houseDone === null ? STREET_END_HOLD_MS : FINISHED_HOUSE_HOLD_MS, lastView);

  // Worked out anew at each call, so the new site waits for the milestone just added. If the pull
  // ends at 10800 and the miss banner at 10700, the milestone comes at 10800 and the site at
  // 13800.
  const whenAllIsOver = () => Math.max(now, ...banners.map(({ at, dur }) => at + dur));
  const milestone = streetMilestoneCaption(change);
  if (milestone) banners.push({ ...milestone, at: whenAllIsOver(), dur: 3000, pos: 'top', kind: '' });
  if (start !== null)
    banners.push({ ...newSiteCaption(start), at: whenAllIsOver(), dur: 3400, pos: 'top', kind: 'start' });
  return { segs, banners, end: now, first: segs[0]?.view ?? lastView };
}
