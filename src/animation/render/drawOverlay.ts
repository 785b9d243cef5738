/*
 * Draws the guide line of a shot over the finished figure. Joints are taken from the skeleton and
 * projected, then marked with dots whose size, like the dashes, is scaled by PX and so stays the
 * same at any zoom. Opacity is left to the caller.
 */
import { BODY_DIMENSIONS } from '@/animation/figure/dimensions';
import type { GearItem } from '@/animation/figure/gear';
import type { Joint, Skeleton } from '@/animation/figure/skeleton';
import { AXIS_X, AXIS_Z, along, lerp3, type Vec3, vec3 } from '@/animation/figure/vectors';
import type { ShotOverlay } from '@/animation/technique/techniqueSpec';
import { type DrawContext, drawDisc, drawLine, type Pen, paint, polyline } from './brush';

const OVERLAY_GREEN = '#5bd68a';
const SOLID: Pen = [OVERLAY_GREEN, 2.6];

/** The line that a cue speaks of: solid where the body should be, dashed for a level or a plumb line. */
export function drawOverlay(
  draw: DrawContext,
  overlay: ShotOverlay,
  skeleton: Skeleton,
  gear: readonly GearItem[],
  fromSide: boolean,
): void {
  const { ctx, cam, PX } = draw;
  const dots = (...points: Vec3[]) => {
    for (const point of points) drawDisc(draw, point, 4.5 * PX, { fill: OVERLAY_GREEN });
  };
  const dashed = (...picturePoints: Vec3[]) => {
    ctx.setLineDash([5 * PX, 4 * PX]);
    polyline(draw, picturePoints);
    paint(draw, { pen: ['#e8ecf6', 1.6] });
    // Without this reset, the lines drawn next would be dashed too.
    ctx.setLineDash([]);
  };
  // Moves a joint backwards by a multiple of the back's depth, so a line can run along the back
  // instead of through the body.
  const behind = (joint: Joint, depth: number) => along(skeleton[joint], skeleton.fwd, -depth * BODY_DIMENSIONS.backU);

  switch (overlay.kind) {
    case 'vline': {
      // For 'bar' without a barbell in the gear, the right hand takes its place.
      const point =
        overlay.at === 'bar'
          ? (gear.find((item) => item.type === 'barbell')?.c ?? skeleton.handR)
          : skeleton[overlay.at];
      const { x } = cam.proj(point);
      dashed(vec3(x, 0, 0), vec3(x, -400, 0));
      dots(point);
      break;
    }
    case 'hline': {
      const point = skeleton[overlay.at];
      // The line runs along the axis that lies across the picture in the given view, 90 units
      // either way.
      dashed(...[-90, 90].map((far) => cam.proj(along(point, fromSide ? AXIS_Z : AXIS_X, far))));
      dots(point);
      break;
    }
    case 'segment': {
      const ends = [overlay.a, overlay.b].map((joint) => behind(joint, 1.1 * (overlay.back ?? 0)));
      drawLine(draw, ends, SOLID);
      dots(...ends);
      break;
    }
    case 'arch': {
      const [from, through, to] = [behind(overlay.a, 1.05), behind(overlay.m, 1.05), behind(overlay.b, 1.05)];
      // The control point is twice the middle joint minus the midpoint of the ends, which makes
      // the curve pass through the middle joint half way.
      const [control, end] = [cam.proj(lerp3(lerp3(from, to, 0.5), through, 2)), cam.proj(to)];
      // A single point only sets where the curve starts.
      polyline(draw, [cam.proj(from)]);
      ctx.quadraticCurveTo(control.x, control.y, end.x, end.y);
      paint(draw, { pen: SOLID });
      dots(from, through, to);
      break;
    }
    case 'floor': {
      // The joints may stand in either order in the picture, hence the minimum and maximum below.
      const xs = [overlay.a, overlay.b].map((joint) => cam.proj(skeleton[joint]).x);
      polyline(draw, [vec3(Math.min(...xs) - 6, 1.5, 0), vec3(Math.max(...xs) + 6, 1.5, 0)]);
      paint(draw, { pen: SOLID });
      break;
    }
  }
}
