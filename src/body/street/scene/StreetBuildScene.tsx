import { useLayoutEffect, useRef, useState } from 'react';
import { prefersReducedMotion } from '@/ui/styles/motion';
import { StreetBanner } from './StreetBanner';
import { sceneFrame } from './sceneFrame';
import { createScenePainter } from './scenePainter';
import type { StreetChange } from './streetChange';
import { streetBuildTimeline, type TimedBanner } from './streetTimeline';
import './StreetBuildScene.css';

interface StreetBuildSceneProps {
  readonly show: StreetChange;
  readonly frozen: boolean;
  readonly finalCrack: number | null;
}

/** Plays a change of the street once. A tap, or a wish for less motion, goes straight to its end. */
export function StreetBuildScene({ show, frozen, finalCrack }: StreetBuildSceneProps) {
  const svg = useRef<SVGSVGElement>(null);
  const skipped = useRef(false);
  const [banners, setBanners] = useState<readonly TimedBanner[]>([]);

  useLayoutEffect(() => {
    if (!svg.current) return;
    const timeline = streetBuildTimeline(show);
    const paintFrame = createScenePainter(svg.current, frozen, show.bonus);
    const startedAt = performance.now();
    skipped.current = prefersReducedMotion();
    let nextFrame = 0;
    const timers = timeline.banners.map((banner) => setTimeout(() => skipped.current || showBanner(banner), banner.at));

    function showBanner(banner: TimedBanner) {
      setBanners((shown) => [...shown.filter(({ pos }) => pos !== banner.pos), banner]);
      timers.push(setTimeout(() => setBanners((shown) => shown.filter((other) => other !== banner)), banner.dur));
    }

    function step() {
      const elapsed = skipped.current ? timeline.end : performance.now() - startedAt;
      const lastBanner = timeline.banners.at(-1);
      paintFrame(sceneFrame(show, timeline, finalCrack, elapsed));
      if (elapsed < timeline.end) nextFrame = requestAnimationFrame(step);
      else if (skipped.current && lastBanner) showBanner(lastBanner);
    }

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
