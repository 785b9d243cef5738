import { useEffect, useState } from 'react';
import type { Hole, Size } from './tipPlacement';
import { spotSelector } from './tourSteps';

const SPOT_MARGIN = 7;
/** One that is closing is inert. */
const OPEN_DIALOG = '[aria-modal="true"]:not([inert] *)';
const NOT_YET_LOADED = '.skeleton-block, [data-testid="screen-load-error"]';

interface TourStep {
  /** -1 while none of the spots is on the screen. */
  readonly step: number;
  /** Nothing can be said yet of a control that is missing. */
  readonly loading: boolean;
  readonly hole: Hole | null;
  readonly view: Size;
}

/** The step is never stored: it is read from the screen at every frame, and so follows him forward and back. */
export function useTourStep(spots: readonly string[]): TourStep {
  const [current, setCurrent] = useState<TourStep>(() => ({ ...stepAt(-1, undefined), loading: true }));

  useEffect(() => {
    let scrolledTo = '';
    let known = '';
    let request = requestAnimationFrame(function look() {
      const targets = spots.map(findTourTarget);
      const step = targets.findLastIndex((target) => target !== undefined);
      const target = targets[step];
      // Parts of a screen that arrive later push the control away; his own scrolling leaves the height alone.
      const place = `${step} ${document.documentElement.scrollHeight}`;
      if (place !== scrolledTo) target?.scrollIntoView({ block: 'center', behavior: 'instant' });
      scrolledTo = place;

      const found = stepAt(step, target);
      const described = JSON.stringify(found);
      if (described !== known) setCurrent(found);
      known = described;
      request = requestAnimationFrame(look);
    });
    return () => cancelAnimationFrame(request);
  }, [spots]);

  return current;
}

function stepAt(step: number, target: Element | undefined): TourStep {
  const { clientWidth: width, clientHeight: height } = document.documentElement;
  const loading = !target && [...document.querySelectorAll(NOT_YET_LOADED)].some(isDrawn);
  return { step, loading, hole: target ? spotHole(target) : null, view: { width, height } };
}

/** The page under an open dialog is still drawn, but a ring on it would stand on something else. */
function findTourTarget(spot: string): Element | undefined {
  const isCovered = document.querySelector(OPEN_DIALOG) !== null;
  return [...document.querySelectorAll(spotSelector(spot))].find(
    (element) => isDrawn(element) && !element.closest('.spot-tour') && (!isCovered || element.closest(OPEN_DIALOG)),
  );
}

function isDrawn(element: Element): boolean {
  return element.getClientRects().length > 0;
}

function spotHole(element: Element): Hole {
  const { top, left, width, height } = element.getBoundingClientRect();
  return {
    top: top - SPOT_MARGIN,
    left: left - SPOT_MARGIN,
    width: width + 2 * SPOT_MARGIN,
    height: height + 2 * SPOT_MARGIN,
  };
}
