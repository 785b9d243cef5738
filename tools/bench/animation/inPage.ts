/** Runs in the browser. */
import { createPlayback } from '@/animation/playback';
import { drawFrame } from '@/animation/render/drawFrame';
import { TECHNIQUE_SPECS } from '@/animation/technique/techniqueTable';
import { VIEW_ASPECT } from '@/animation/timeline';
import { elapsed } from '../timing';

export interface FrameTimes {
  readonly exerciseId: string;
  /** The page's own work for the peak of each shot. */
  readonly drawn: readonly number[];
  /** The same with the turning into pixels, which a phone leaves to its graphics processor. */
  readonly rasterised: readonly number[];
}

declare global {
  var timeEveryExercise: () => Promise<FrameTimes[]>;
}

/** The player's width on a phone of 390 px, and the densest display that it serves. */
const WIDTH = 358;
const DPR = 3;

globalThis.timeEveryExercise = async () => {
  const canvas = document.createElement('canvas');
  canvas.width = WIDTH * DPR;
  canvas.height = Math.round(canvas.width / VIEW_ASPECT);
  const ctx = canvas.getContext('2d', { alpha: false, willReadFrequently: true });
  if (!ctx) throw new Error('The browser gives no canvas to draw on.');

  const times: FrameTimes[] = [];
  for (const [exerciseId, spec] of Object.entries(TECHNIQUE_SPECS)) {
    const playback = createPlayback(spec, true);
    const frames = spec.shots.map((_, index) => {
      playback.jumpTo(index, 0);
      const drawn = elapsed(() => drawFrame(ctx, DPR, spec, playback.still()));
      return { drawn, rasterised: drawn + elapsed(() => ctx.getImageData(0, 0, 1, 1)) };
    });
    times.push({
      exerciseId,
      drawn: frames.map(({ drawn }) => drawn),
      rasterised: frames.map(({ rasterised }) => rasterised),
    });
    await new Promise(requestAnimationFrame);
  }
  return times;
};
