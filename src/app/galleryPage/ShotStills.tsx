import { drawFrame } from '@/animation/render/drawFrame';
import { frameShot } from '@/animation/render/framing';
import { findTechniqueSpec } from '@/animation/technique/techniqueTable';
import { VIEW_ASPECT } from '@/animation/timeline';
import './GalleryPage.css';

const PHASES = [0, 0.5, 1];
/** The end of a cycle is its start again. */
const CYCLE_PHASES = [0, 0.3, 0.6];

/** Every shot of an exercise at the start, the middle and the peak of the movement. */
export function ShotStills({
  exerciseId,
  overviewOnly,
}: {
  readonly exerciseId: string;
  readonly overviewOnly?: boolean;
}) {
  const spec = findTechniqueSpec(exerciseId);
  return spec?.shots.slice(0, overviewOnly ? 1 : undefined).map((shot) => (
    <figure key={shot.step} className="gallery__shot">
      {(spec.cyclic ? CYCLE_PHASES : PHASES).map((phase) => (
        <canvas
          key={phase}
          width={640}
          height={360}
          ref={(canvas) => {
            const ctx = canvas?.getContext('2d');
            if (ctx)
              drawFrame(ctx, 2, spec, { shot, phase, framing: frameShot(spec, shot, VIEW_ASPECT), overlayAlpha: 1 });
          }}
        />
      ))}
      <figcaption>
        {shot.step}: {shot.text}
      </figcaption>
    </figure>
  ));
}
