import { lerp } from './figure/vectors';
import { isSideView } from './render/camera';
import type { Moment } from './render/drawFrame';
import { frameShot } from './render/framing';
import type { CueShot, TechniqueSpec } from './technique/techniqueSpec';
import { PEAK_SECONDS, phaseAt, ROUNDING, shotAt, shotStart, VIEW_ASPECT } from './timeline';

/** How long a shot that the person chose keeps repeating. */
const HOLD_MS = 6000;
/** A page that stalled does not skip ahead. */
const LONGEST_STEP_SECONDS = 0.05;
const GLIDE_RATE = 2.6;

interface Playback {
  /** What to draw at once, with the framing at its target. */
  still(): Moment & { index: number };
  /** What to draw `elapsedMs` after the last frame; `now` is the page's clock. */
  advance(elapsedMs: number, now: number): Moment & { index: number };
  jumpTo(index: number, now: number): void;
}

/** The course of one exercise's shots in time. Where nothing may move, every shot stands at its peak. */
export function createPlayback(spec: TechniqueSpec, isStill: boolean): Playback {
  const stage = (shot: CueShot) => ({ shot, target: frameShot(spec, shot, VIEW_ASPECT) });
  const [firstShot, ...laterShots] = spec.shots;
  const overview = stage(firstShot);
  const stages = [overview, ...laterShots.map(stage)];
  const offset = isStill ? PEAK_SECONDS : 0;

  let time = offset;
  let drawn = { shot: overview.shot, framing: overview.target };
  let hold: { start: number; end: number; until: number } | null = null;

  function moment(glide: number) {
    const { index, within, duration } = shotAt(spec, time);
    const { shot, target } = stages[index] ?? overview;
    // From the side to the front there is no way to glide.
    const share = isSideView(spec, shot) === isSideView(spec, drawn.shot) ? glide : 1;
    const { cx, cy, h } = drawn.framing;
    drawn = {
      shot,
      framing: { cx: lerp(cx, target.cx, share), cy: lerp(cy, target.cy, share), h: lerp(h, target.h, share) },
    };
    return {
      ...drawn,
      index,
      phase: phaseAt(spec, time),
      overlayAlpha: Math.min(1, within / 0.6, (duration - within) / 0.4),
    };
  }

  return {
    still: () => moment(1),
    advance(elapsedMs, now) {
      const step = Math.min(LONGEST_STEP_SECONDS, Math.max(0, elapsedMs / 1000));
      time += step;
      if (hold && now > hold.until) hold = null;
      if (hold && hold.end - time <= ROUNDING) time = hold.start + Math.max(0, time - hold.end);
      return moment(1 - Math.exp(-GLIDE_RATE * step));
    },
    jumpTo(index, now) {
      hold = { start: shotStart(spec, index), end: shotStart(spec, index + 1), until: now + HOLD_MS };
      time = hold.start + offset;
    },
  };
}
