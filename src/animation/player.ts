/*
 * Connects a playback to a canvas and the browser's clock. Each frame asks the playback for a
 * moment, reports a change of shot and draws it; resizes and jumps draw a still moment at once,
 * outside the loop. Visibility and reduced motion decide whether the loop runs, and `stop` must be
 * called to release the observers and the listener.
 */
import { prefersReducedMotion } from '@/ui/styles/motion';
import { createPlayback } from './playback';
import { drawFrame, type Moment } from './render/drawFrame';
import type { TechniqueSpec } from './technique/techniqueSpec';

const MOST_PIXELS_PER_CSS_PIXEL = 3;

export interface Player {
  jumpTo(index: number): void;
  stop(): void;
}

/** Plays on the canvas for as long as it is on the screen of a visible page; `onShot` hears of every new shot. */
export function startPlayer(canvas: HTMLCanvasElement, spec: TechniqueSpec, onShot: (index: number) => void): Player {
  const ctx = canvas.getContext('2d', { alpha: false });
  const isStill = prefersReducedMotion();
  const playback = createPlayback(spec, isStill);
  // No shot has this index, so the first drawing reports its shot too.
  let shown = -1;
  let dpr = 1;
  let isOnScreen = true;
  let frameRequest = 0;
  let lastFrameAt = 0;

  function show(moment: Moment & { index: number }): void {
    if (moment.index !== shown) onShot(moment.index);
    shown = moment.index;
    if (ctx) drawFrame(ctx, dpr, spec, moment);
  }

  function resize(): void {
    const ratio = Math.min(MOST_PIXELS_PER_CSS_PIXEL, window.devicePixelRatio || 1);
    const { clientWidth, clientHeight } = canvas;
    // Setting the size clears the canvas, which is why a still is drawn at the end.
    canvas.width = Math.max(1, Math.round(clientWidth * ratio));
    canvas.height = Math.max(1, Math.round(clientHeight * ratio));
    dpr = clientWidth > 0 ? canvas.width / clientWidth : 1;
    show(playback.still());
  }

  function onFrame(now: number): void {
    show(playback.advance(now - lastFrameAt, now));
    lastFrameAt = now;
    frameRequest = requestAnimationFrame(onFrame);
  }

  function runOrPause(): void {
    // Cancelling first keeps repeated calls from running two loops side by side.
    cancelAnimationFrame(frameRequest);
    if (isStill || !isOnScreen || document.hidden) return;
    // Starting the clock afresh keeps the pause out of the next step.
    lastFrameAt = performance.now();
    frameRequest = requestAnimationFrame(onFrame);
  }

  const sizeWatcher = new ResizeObserver(resize);
  const screenWatcher = new IntersectionObserver((reports) => {
    isOnScreen = reports.at(-1)?.isIntersecting ?? isOnScreen;
    runOrPause();
  });
  resize();
  runOrPause();
  sizeWatcher.observe(canvas);
  screenWatcher.observe(canvas);
  document.addEventListener('visibilitychange', runOrPause);

  return {
    jumpTo(index) {
      playback.jumpTo(index, performance.now());
      // Under reduced motion no frame would follow to show the jump.
      show(playback.still());
    },
    stop() {
      cancelAnimationFrame(frameRequest);
      sizeWatcher.disconnect();
      screenWatcher.disconnect();
      document.removeEventListener('visibilitychange', runOrPause);
    },
  };
}
