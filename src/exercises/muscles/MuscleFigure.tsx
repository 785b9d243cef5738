import { type MouseEvent, useCallback, useDeferredValue, useEffect, useMemo, useRef } from 'react';
import { useLoaded } from '@/core/loading/useLoaded';
import type { LoadLevel } from '@/model/exercises/muscleLoad';
import { type MuscleId, muscleName } from '@/model/exercises/tables/muscleTable';
import { classNames } from '@/ui/classNames';
import { arrivedMuscleLabelMap, loadMuscleLabelMap } from './loadMuscleLabelMap';
import {
  FIGURE_HEIGHT,
  FIGURE_WIDTH,
  type FigureView,
  MUSCLE_LABEL_ORDER,
  muscleAt,
  muscleFigureCrop,
} from './muscleLabelMap';
import { LOAD_LEVEL_TINTS, MUSCLE_TINTS, tintFigure } from './tintFigure';
import './MuscleFigure.css';

interface MuscleFigureProps {
  readonly view: FigureView;
  readonly levelOf: (muscle: MuscleId) => LoadLevel | null | undefined;
  /** Shows a square around this muscle in place of the whole body. */
  readonly focus?: MuscleId | null | undefined;
  /** Each muscle in its own colour, not in that of its level. */
  readonly natural?: boolean | undefined;
  readonly className?: string | undefined;
  readonly onPick?: ((muscle: MuscleId) => void) | undefined;
}

/** Takes the width that it is given; its height follows. */
export function MuscleFigure({ view, levelOf, focus, natural = false, className, onPick }: MuscleFigureProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const map = useLoaded(useCallback(() => loadMuscleLabelMap(view), [view])).value ?? arrivedMuscleLabelMap(view);
  const crop = useMemo(() => map && muscleFigureCrop(map, focus), [map, focus]);

  const levels = MUSCLE_LABEL_ORDER.map((muscle) => ({ muscle, level: levelOf(muscle) }));
  // As one text, so that a new `levelOf` with the same answers repaints nothing.
  const colours = levels
    .map(({ muscle, level }) => level && (natural ? MUSCLE_TINTS[muscle] : LOAD_LEVEL_TINTS[level]))
    .join();
  // Tinting takes longer than a frame: the screen around the figure is drawn first.
  const painted = useDeferredValue<string | null>(colours, null);

  useEffect(() => {
    if (!map || !crop || painted === null) return;
    const picture = new ImageData(tintFigure(map, crop, painted.split(',')), crop.w);
    canvas.current?.getContext('2d')?.putImageData(picture, 0, 0);
  }, [map, crop, painted]);

  function pickAt({ currentTarget, clientX, clientY }: MouseEvent) {
    if (!map || !crop) return;
    const shown = currentTarget.getBoundingClientRect();
    const x = Math.floor(crop.x + ((clientX - shown.left) / shown.width) * crop.w);
    const y = Math.floor(crop.y + ((clientY - shown.top) / shown.height) * crop.h);
    const muscle = muscleAt(map, x, y);
    if (muscle) onPick?.(muscle);
  }

  return (
    <span
      className={classNames('muscle-figure', onPick && 'muscle-figure--pick', className)}
      data-view={view}
      data-levels={levels.flatMap(({ muscle, level }) => (level ? `${muscle}:${level}` : [])).join(' ')}
    >
      {/* biome-ignore lint/a11y/noAriaHiddenOnFocusable: a canvas takes no focus; the buttons below stand in for it. */}
      <canvas
        ref={canvas}
        width={crop?.w ?? FIGURE_WIDTH}
        height={crop?.h ?? (focus ? FIGURE_WIDTH : FIGURE_HEIGHT)}
        aria-hidden="true"
        data-testid="muscle-figure-canvas"
        onClick={onPick && pickAt}
      />
      {onPick && map && (
        <fieldset className="muscle-figure__list" aria-label={view === 'front' ? 'Фигура спереди' : 'Фигура сзади'}>
          {[...map.boxes].map(([muscle, { cx, cy }]) => (
            <button
              key={muscle}
              type="button"
              aria-pressed={Boolean(levelOf(muscle))}
              data-muscle={muscle}
              data-x={(cx / map.width).toFixed(4)}
              data-y={(cy / map.height).toFixed(4)}
              onClick={() => onPick(muscle)}
            >
              {muscleName(muscle)}
            </button>
          ))}
        </fieldset>
      )}
    </span>
  );
}

/** The front and the back side by side. */
export function MuscleFigurePair({ className, ...figure }: Omit<MuscleFigureProps, 'view' | 'focus'>) {
  return (
    <div className={classNames('muscle-figure-pair', className)}>
      <MuscleFigure view="front" {...figure} />
      <MuscleFigure view="back" {...figure} />
    </div>
  );
}
