import type { NewsRole, WhatsNewItem } from '@/help/whatsNew/whatsNewItem';
import shots from './shots.json';

/** The screen of which the pictures are taken. */
const SHOT_SIZE = { width: 390, height: 844 };

/** In the pixels of `SHOT_SIZE`. It may run past the lower edge. */
interface ShotBox {
  readonly x: number;
  readonly y: number;
  readonly w: number;
  readonly h: number;
}

export interface Shot {
  readonly src: string;
  readonly box: ShotBox;
}

export interface ReelFrame extends Shot {
  readonly say: string;
  /** The control is pressed, not only looked at. */
  readonly tap: boolean;
}

/** By `reelKey`. Written, like the pictures, by `npm run shots`. */
export const WHATS_NEW_SHOTS: Readonly<Record<string, readonly Shot[]>> = shots;

export function reelKey(version: string, role: NewsRole, title: string): string {
  return `${version}:${role}:${title}`;
}

/** Null also when the counts differ: the pictures were then taken of other steps. */
export function reelFrames({ show }: WhatsNewItem, taken: readonly Shot[] | undefined): ReelFrame[] | null {
  if (!show || taken?.length !== show.length) return null;
  return show.flatMap((step, index) => {
    const shot = taken[index];
    return shot ? [{ ...shot, say: step.say, tap: 'tap' in step }] : [];
  });
}

export function reelBoxPercent({ x, y, w, h }: ShotBox) {
  const across = (pixels: number) => (pixels / SHOT_SIZE.width) * 100;
  const down = (pixels: number) => (pixels / SHOT_SIZE.height) * 100;
  return { left: across(x), top: down(y), width: across(w), height: down(h) };
}
