/*
 * Plays an exercise's technique on a canvas, with the cue of the current shot and a dot for each
 * shot below it. The drawing belongs to a player started outside React's rendering, which gets
 * `setShown` to report the shot. Swipes and dots never set that state themselves: they ask the
 * player to jump, and the cue, the dots and the canvas label follow from `shown`.
 */
import { type PointerEvent, useLayoutEffect, useRef, useState } from 'react';
import { type Player, startPlayer } from './player';
import { isSideView } from './render/camera';
import type { TechniqueSpec } from './technique/techniqueSpec';
import { findTechniqueSpec } from './technique/techniqueTable';
import './ExerciseAnimation.css';

const SWIPE_MIN_PX = 40;

/** The technique of a built-in exercise, shot by shot; nothing for any other id. */
export function ExerciseAnimation({ exerciseId }: { readonly exerciseId: string | undefined }) {
  const spec = findTechniqueSpec(exerciseId);
  // The key remounts the player for another exercise, so `shown` starts from 0 again.
  return spec ? <TechniquePlayer key={exerciseId} spec={spec} /> : null;
}

function TechniquePlayer({ spec }: { readonly spec: TechniqueSpec }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const player = useRef<Player>(null);
  // Null when no press is under way, so a release without a start, or after a cancel, does
  // nothing.
  const pressedAt = useRef<{ x: number; y: number }>(null);
  const [shown, setShown] = useState(0);
  const { shots } = spec;
  const shot = shots[shown] ?? shots[0];

  useLayoutEffect(() => {
    if (!canvas.current) return;
    player.current = startPlayer(canvas.current, spec, setShown);
    // Stops the old player before another starts on the same canvas, and on unmount.
    return player.current.stop;
  }, [spec]);

  function endSwipe({ clientX, clientY }: PointerEvent) {
    const start = pressedAt.current;
    pressedAt.current = null;
    if (!start) return;
    const right = clientX - start.x;
    // A swipe must be at least 40 px sideways and more sideways than vertical: 50 across and 60
    // down is ignored.
    if (Math.abs(right) < SWIPE_MIN_PX || Math.abs(right) <= Math.abs(clientY - start.y)) return;
    // Swiping left goes forward, right goes back, and the ends join. With three shots, a right
    // swipe on the first gives (0 - 1 + 3) % 3 = 2; without the added length it would be -1.
    player.current?.jumpTo((shown - Math.sign(right) + shots.length) % shots.length);
  }

  return (
    <div
      className="exercise-animation"
      data-testid="exercise-animation"
      onPointerDown={({ clientX, clientY }) => {
        pressedAt.current = { x: clientX, y: clientY };
      }}
      onPointerCancel={() => {
        pressedAt.current = null;
      }}
      onPointerUp={endSwipe}
    >
      <div className="exercise-animation__view">
        <canvas
          ref={canvas}
          role="img"
          aria-label={`Анимация техники упражнения, вид ${isSideView(spec, shot) ? 'сбоку' : 'спереди'}`}
        />
      </div>
      <div
        className="exercise-animation__cue"
        data-testid="exercise-animation-cue"
        aria-live="polite"
        aria-atomic="true"
      >
        <span className="exercise-animation__step">{shot.step}</span>
        <span>{shot.text}</span>
      </div>
      {shots.length > 1 && (
        <div className="exercise-animation__dots">
          {shots.map(({ step }, index) => (
            <button
              key={step}
              type="button"
              className="exercise-animation__dot"
              data-testid={`exercise-animation-step-${index}`}
              aria-label={`Шаг ${index + 1}: ${step}`}
              aria-current={index === shown ? 'step' : undefined}
              onClick={() => player.current?.jumpTo(index)}
            />
          ))}
        </div>
      )}
    </div>
  );
}
