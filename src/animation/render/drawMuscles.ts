/*
 * Paints muscles as glowing shapes over the body part beneath. A shape lays its outline as the
 * current path, and the shared fill then colours it by the muscle's role and activation and
 * strokes fibres over it. The path must therefore be laid immediately before the fill.
 */
import { along, direction, dot, lerp3, scale, sub, type Vec3 } from '@/animation/figure/vectors';
import { type MuscleKey, muscleActivation, ROLE_PALETTE } from '@/animation/technique/muscles';
import { centroid, type DrawContext, paint, polyline, roundAbout, smoothClosedPath } from './brush';
import { perpendicular } from './camera';
import type { MuscleBelly } from './muscleBellies';

/** They make the body's outline, so where the exercise is about them they show from every side. */
const OUTLINE_MUSCLES: readonly MuscleKey[] = ['trap', 'lat', 'delt', 'add'];

export function drawMuscleBelly(draw: DrawContext, { key, a, b, n, r, w, f0, f1 }: MuscleBelly): void {
  const { ctx, cam } = draw;
  const facing = dot(n, cam.c);
  const showsAnyway = OUTLINE_MUSCLES.includes(key) && draw.spec.muscles[key]?.[0] === 'P';
  // A belly turned away from the viewer is skipped, with a little tolerance so that it does not
  // vanish right at the edge.
  if (facing < -0.2 && !showsAnyway) return;
  const end = (share: number) => cam.proj(along(lerp3(a, b, share), n, 0.8 * r));
  const [from, to] = [end(f0), end(f1)];
  const middle = lerp3(from, to, 0.5);
  // A quadratic curve reaches half way to its control point, so a belly facing the viewer is 0.65
  // w wide on either side, and one seen edge-on about 0.36 w.
  const bulge = scale(perpendicular(direction(from, to)), 1.3 * w * (0.55 + 0.45 * Math.max(0, facing)));
  const lens = (size: number) => {
    const [there, back] = [along(middle, bulge, size), along(middle, bulge, -size)];
    ctx.beginPath();
    ctx.moveTo(from.x, from.y);
    ctx.quadraticCurveTo(there.x, there.y, to.x, to.y);
    ctx.quadraticCurveTo(back.x, back.y, from.x, from.y);
  };
  lens(1);
  // Smaller lenses serve as fibres; one call lays two curves, so two sizes give four fibres.
  fillGlow(draw, key, [0.33, 0.66], lens);
}

/** `outline` is the hip's, as twelve points of the picture. */
export function drawGlute(draw: DrawContext, outline: readonly Vec3[]): void {
  const centre = centroid(outline);
  const inner = outline.map((point) => lerp3(centre, point, 0.84));
  const spoke = (index: number) => sub(roundAbout(inner, index), centre);
  smoothClosedPath(draw, inner);
  fillGlow(draw, 'glute', [-0.35, 0, 0.35], (aside) =>
    polyline(
      draw,
      [9, 3].map((index) => along(centre, spoke(index), 0.8, spoke(0), aside)),
    ),
  );
}

/** Fills the path that has been laid, if the exercise works this muscle, and strokes its fibres over it. */
function fillGlow(
  draw: DrawContext,
  key: MuscleKey,
  fibres: readonly number[],
  layFibre: (fibre: number) => void,
): void {
  const { ctx, spec, load, dpr } = draw;
  const work = spec.muscles[key];
  if (!work) return;
  const colour = ROLE_PALETTE[work[0]];
  const activation = muscleActivation(work, load);
  // The save and restore confine the glow to the fill, so the fibres stay sharp.
  ctx.save();
  ctx.globalAlpha = 0.18 + 0.82 * activation;
  ctx.shadowColor = colour;
  // Canvas shadows ignore the transform, so the blur is scaled by dpr rather than by PX.
  ctx.shadowBlur = (20 * activation * dpr) / 1.5;
  paint(draw, { fill: colour });
  ctx.restore();
  ctx.globalAlpha = 0.25 + 0.3 * activation;
  for (const fibre of fibres) {
    layFibre(fibre);
    paint(draw, { pen: ['rgba(255,240,230,0.7)', 0.7] });
  }
  // Back to full opacity, not to an earlier value, so a caller's own alpha would be lost.
  ctx.globalAlpha = 1;
}
