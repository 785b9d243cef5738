/*
 * Runs the clock of the scene. An effect builds the timeline and a painter, then on each animation
 * frame adds to the elapsed time, paints the frame for it and puts up the banner that is due. The
 * drawing goes straight to the SVG element; only the banners are React state.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { prefersReducedMotion } from '@/ui/styles/motion';
import { StreetBanner } from './StreetBanner';
import { sceneFrame } from './sceneFrame';
import { createScenePainter } from './scenePainter';
import type { StreetChange } from './streetChange';
import { streetBuildTimeline, type TimedBanner } from './streetTimeline';
import './StreetBuildScene.css';

/** The scene plays while the application is still starting: when a frame is late it waits, and no piece falls unseen. */
const LONGEST_STEP_MS = 100;

interface StreetBuildSceneProps {
  readonly show: StreetChange;
  readonly frozen: boolean;
  readonly finalCrack: number | null;
}

/** Plays a change of the street once. A tap, or a wish for less motion, goes straight to its end. */
export function StreetBuildScene({ show, frozen, finalCrack }: StreetBuildSceneProps) {
  const svg = useRef<SVGSVGElement>(null);
  // A ref and not state, so that a tap does not render again: the running loop reads it on its
  // next frame.
  const skipped = useRef(false);
  const [banners, setBanners] = useState<readonly TimedBanner[]>([]);

  useLayoutEffect(() => {
    if (!svg.current) return;
    const timeline = streetBuildTimeline(show);
    const paintFrame = createScenePainter(svg.current, frozen, show.bonus);
    const waiting = [...timeline.banners];
    const timers: ReturnType<typeof setTimeout>[] = [];
    let elapsed = 0;
    let lastFrameAt = performance.now();
    let nextFrame = 0;
    skipped.current = prefersReducedMotion();

    function showBanner(banner: TimedBanner) {
      // A new banner pushes out the one at the same position, while top and bottom can show
      // together. Removal goes by identity, so the timer of a banner already pushed out takes
      // nothing else away.
      setBanners((shown) => [...shown.filter(({ pos }) => pos !== banner.pos), banner]);
      timers.push(setTimeout(() => setBanners((shown) => shown.filter((other) => other !== banner)), banner.dur));
    }

    function step() {
      if (skipped.current) {
        const lastBanner = waiting.at(-1);
        paintFrame(sceneFrame(show, timeline, finalCrack, timeline.end));
        // Of the banners not yet shown only the last is told. Once the last segment is over, a tap
        // just ends the loop and the rest stay untold.
        if (lastBanner && elapsed < timeline.end) showBanner(lastBanner);
        return;
      }
      const now = performance.now();
      // A stall of 500 ms moves the scene on by 100 ms only.
      elapsed += Math.min(now - lastFrameAt, LONGEST_STEP_MS);
      lastFrameAt = now;
      paintFrame(sceneFrame(show, timeline, finalCrack, elapsed));
      if (waiting[0] && waiting[0].at <= elapsed) waiting.splice(0, 1).forEach(showBanner);
      // Milestone and new-site banners come at or after the end, so the loop runs until none is
      // waiting.
      if (elapsed < timeline.end || waiting.length > 0) nextFrame = requestAnimationFrame(step);
    }

    // The first frame is painted within the layout effect, before the browser can show an empty
    // SVG.
    step();
    return () => {
      cancelAnimationFrame(nextFrame);
      timers.forEach(clearTimeout);
    };
  }, [show, frozen, finalCrack]);

  return (
    <div className="csb-stage">
      <svg
        ref={svg}
        className="csb-scene"
        role="img"
        aria-label="Стройка: что изменилось с прошлого раза"
        data-testid="street-build-scene"
        onPointerUp={() => {
          skipped.current = true;
        }}
      />
      {banners.map((banner) => (
        <StreetBanner key={banner.kind} banner={banner} />
      ))}
    </div>
  );
}
