/*
 * Composes one picture from a technique, a shot and a phase. The phase gives a pose, the pose a
 * skeleton, and the skeleton the muscle bellies; these go with a shared draw context to the
 * painter for the side view or the depth-sorted one. The background must come first, as it also
 * sets the transform that the later drawing relies on, and the overlay comes last so that it lies
 * on top.
 */
import { BODY_DIMENSIONS } from '@/animation/figure/dimensions';
import { solveSkeleton } from '@/animation/figure/skeleton';
import { vec3 } from '@/animation/figure/vectors';
import type { CueShot, TechniqueSpec } from '@/animation/technique/techniqueSpec';
import { type DrawContext, paint, polyline } from './brush';
import { cameraFor, isSideView } from './camera';
import { drawOverlay } from './drawOverlay';
import type { Framing } from './framing';
import { muscleBellies } from './muscleBellies';
import { paintDepthSorted } from './paintDepthSorted';
import { paintSideView } from './paintSideView';

export interface Moment {
  readonly shot: CueShot;
  readonly framing: Framing;
  readonly phase: number;
  readonly overlayAlpha: number;
}

/** The wall stands so far behind the figure that, seen from above, its foot does not cut through a body. */
const STAGE = { halfWidth: 600, height: 400, cell: 20, depth: 130 };

/** One picture over the whole canvas; `dpr` is the canvas's pixels in one CSS pixel. */
export function drawFrame(
  ctx: CanvasRenderingContext2D,
  dpr: number,
  spec: TechniqueSpec,
  { shot, framing, phase, overlayAlpha }: Moment,
): void {
  const pose = spec.pose(phase, BODY_DIMENSIONS);
  const skeleton = solveSkeleton(pose);
  // Bellies of muscles that the technique does not list are dropped here, before either painter
  // sees them.
  const bellies = muscleBellies(skeleton).filter(({ key }) => spec.muscles[key]);
  const fromSide = isSideView(spec, shot);
  const draw: DrawContext = {
    ctx,
    cam: cameraFor(spec, shot),
    PX: (dpr * framing.h) / ctx.canvas.height,
    dpr,
    spec,
    load: pose.load,
  };

  ctx.save();
  drawBackground(draw, framing);
  ctx.lineCap = 'round';
  ctx.lineJoin = 'round';
  (fromSide ? paintSideView : paintDepthSorted)(draw, skeleton, pose.gear, bellies);
  if (shot.overlay && overlayAlpha > 0.01) {
    ctx.globalAlpha = overlayAlpha;
    drawOverlay(draw, shot.overlay, skeleton, pose.gear, fromSide);
  }
  // Undoes the transform, the line styles and the overlay's alpha, so the next frame starts from
  // the caller's state.
  ctx.restore();
}

/** A gridded wall over a floor. It leaves the canvas set to the picture's units. */
function drawBackground(draw: DrawContext, { cx, cy, h }: Framing): void {
  const { ctx } = draw;
  const { width, height } = ctx.canvas;
  const sky = ctx.createLinearGradient(0, 0, 0, height);
  sky.addColorStop(0, '#131a2e');
  sky.addColorStop(1, '#0b0f1a');
  ctx.fillStyle = sky;
  // Filled in canvas pixels, so it has to happen before the transform below is set.
  ctx.fillRect(0, 0, width, height);

  const zoom = height / h;
  const { halfWidth, cell } = STAGE;
  // A camera looking from above sees the distant wall foot higher up: with c.y at 0.5 it lies at
  // -65. At eye level it is 0.
  const wallFoot = -STAGE.depth * draw.cam.c.y;
  // Puts the framing's centre (cx, cy) in the middle of the canvas, with h units filling its
  // height.
  ctx.setTransform(zoom, 0, 0, zoom, width / 2 - cx * zoom, height / 2 - cy * zoom);
  ctx.fillStyle = '#0d1220';
  ctx.fillRect(-halfWidth, wallFoot, 2 * halfWidth, STAGE.height);

  // The grid is one path with one stroke, so the translucent lines do not grow brighter where they
  // cross.
  ctx.beginPath();
  for (let x = -halfWidth; x <= halfWidth; x += cell) {
    ctx.moveTo(x, wallFoot - STAGE.height);
    ctx.lineTo(x, wallFoot);
  }
  for (let y = 0; y <= STAGE.height; y += cell) {
    ctx.moveTo(-halfWidth, wallFoot - y);
    ctx.lineTo(halfWidth, wallFoot - y);
  }
  paint(draw, { pen: ['rgba(91,140,255,0.08)', 1] });
  polyline(draw, [vec3(-halfWidth, wallFoot, 0), vec3(halfWidth, wallFoot, 0)]);
  paint(draw, { pen: ['rgba(232,236,246,0.35)', 1] });
}
