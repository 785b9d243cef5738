/*
 * Paints the parts of a figure: limbs, hands, shoes, head, and a trunk in a side and an any-angle
 * version. Joints arrive as scene points of a solved skeleton and the camera projects them; the
 * sole, hair and hull are then worked out in the picture. Nothing here sorts by depth, so a later
 * call covers an earlier one, and muscles are painted right after the part that carries them.
 */
import { BODY_DIMENSIONS } from '@/animation/figure/dimensions';
import { cosDeg, sinDeg } from '@/animation/figure/directions';
import { around } from '@/animation/figure/sides';
import { type Limbs, limbNormal, type Skeleton } from '@/animation/figure/skeleton';
import {
  AXIS_X,
  along,
  direction,
  dot,
  length,
  lerp3,
  normalize,
  ORIGIN,
  scale,
  squareTo,
  sub,
  type Vec3,
} from '@/animation/figure/vectors';
import { type DrawContext, drawCapsule, drawDisc, outlined, paint, polyline, smoothClosedPath } from './brush';
import { perpendicular } from './camera';
import { drawGlute, drawMuscleBelly } from './drawMuscles';
import type { Host, MuscleBelly } from './muscleBellies';

export const BODY_PALETTE = {
  skin: '#2b3347',
  rim: '#56627f',
  far: '#1b2131',
  farRim: '#343d55',
  shoe: '#39445f',
  farShoe: '#1f2536',
  sole: '#e8ecf6',
  hair: '#151a28',
  eye: '#dfe5f5',
};

const SKIN = outlined(BODY_PALETTE.skin, BODY_PALETTE.rim);

const {
  rArm,
  rFore,
  rThigh,
  rKnee,
  rShin,
  rHip,
  hipW,
  sw,
  waistW,
  waistF,
  chestF,
  backU,
  torso,
  head: headRadius,
} = BODY_DIMENSIONS;

/**
 * Bones that meet have the same radius at their joint, rArm at the elbow and rKnee at the knee, so
 * the capsules join without a step.
 */
export const BONES = {
  uarm: { from: 'shoulder', to: 'elbow', radii: [rArm + 1, rArm] },
  farm: { from: 'elbow', to: 'hand', radii: [rArm, rFore] },
  thigh: { from: 'hip', to: 'knee', radii: [rThigh, rKnee] },
  shin: { from: 'knee', to: 'ankle', radii: [rKnee, rShin] },
} as const;

export type Bone = keyof typeof BONES;

/** With those of the bellies that lie on it. */
export function drawBone(
  draw: DrawContext,
  limbs: Limbs,
  bone: Bone,
  bellies: readonly MuscleBelly[],
  look = SKIN,
): void {
  const { from, to, radii } = BONES[bone];
  drawCapsule(draw, limbs[from], limbs[to], radii[0], radii[1], look);
  drawBellies(draw, bellies, bone);
}

function drawBellies(draw: DrawContext, bellies: readonly MuscleBelly[], host: Host): void {
  for (const belly of bellies) if (belly.host === host) drawMuscleBelly(draw, belly);
}

export function drawHand(draw: DrawContext, hand: Vec3): void {
  drawDisc(draw, hand, 1.15 * rFore, SKIN);
}

export function drawShoe(draw: DrawContext, { knee, ankle, heel, toe }: Limbs, isFar = false): void {
  const { shoe, rim, farShoe, sole } = BODY_PALETTE;
  // The far shoe is outlined in its own fill colour and gets no sole, so it stays a flat
  // silhouette.
  drawCapsule(draw, heel, toe, 4.6, 4, isFar ? outlined(farShoe, farShoe) : outlined(shoe, rim));
  if (isFar) return;
  const [from, to] = [draw.cam.proj(heel), draw.cam.proj(toe)];
  const normal = perpendicular(direction(from, to));
  // The normal may point to either side of the foot, and the shin's direction tells which side is
  // the sole. With the toe to the right the normal is (0, 1), downward in the picture; a shin
  // pointing down gives a positive product, so the line moves by +3.8, just inside the shoe's
  // outline.
  const isUnderFoot = dot(normal, draw.cam.proj(sub(ankle, knee))) > 0;
  polyline(
    draw,
    [from, to].map((end) => along(end, normal, isUnderFoot ? 3.8 : -3.8)),
  );
  paint(draw, { pen: [sole, 1.8] });
}

export function drawHead(draw: DrawContext, { chest, neck, head, headUp, headFwd }: Skeleton): void {
  const { ctx, cam } = draw;
  drawCapsule(draw, along(chest, headUp, 3), neck, 5.6, 5, SKIN);
  drawDisc(draw, head, headRadius, SKIN);

  const facing = dot(headFwd, cam.c);
  // The hair sits up and away from the face. With headUp at (0, -1) and headFwd at (1, 0) in the
  // picture, the crown points to (-1.1, -1).
  const crown = along(normalize(cam.proj(headUp)), cam.proj(headFwd), -1.1);
  // Seen from behind, the spread of π either way makes a full circle and hair covers the head;
  // otherwise it is a cap of a little over half.
  const [crownAngle, spread] = [Math.atan2(crown.y, crown.x), facing < -0.3 ? Math.PI : 1.6];
  const centre = cam.proj(head);
  ctx.beginPath();
  ctx.arc(centre.x, centre.y, headRadius, crownAngle - spread, crownAngle + spread);
  paint(draw, { fill: BODY_PALETTE.hair });

  // Eyes show when the face is turned well to the viewer, a nose at the head's edge in the range
  // around profile, and neither from behind.
  if (facing > 0.55) {
    for (const eye of Object.values(around(along(head, headUp, 0.5), 0.35 * headRadius)))
      drawDisc(draw, eye, 1.3, { fill: BODY_PALETTE.eye });
  } else if (facing > -0.3) {
    drawDisc(draw, along(head, headFwd, headRadius), 2.2, { fill: BODY_PALETTE.skin });
  }
}

export function drawTrunkFromSide(
  draw: DrawContext,
  { pelvis, waist, chest, upperUp }: Skeleton,
  bellies: readonly MuscleBelly[],
): void {
  drawCapsule(draw, pelvis, waist, rHip, waistF + 2, SKIN);
  // Starts with the radius the first capsule ended with, so the two meet smoothly at the waist.
  drawCapsule(draw, waist, along(chest, upperUp, -6), waistF + 2, 0.92 * chestF, SKIN);
  drawBellies(draw, bellies, 'torso');
}

/** The near buttock, which turns with the thigh, and its muscle. */
export function drawHipFromSide(draw: DrawContext, { hipR, kneeR, up, fwd }: Skeleton): void {
  const thigh = direction(hipR, kneeR);
  const back = normalize(along(scale(fwd, -0.6), limbNormal(hipR, kneeR), -0.4, thigh, -0.2));
  const long = normalize(along(ORIGIN, thigh, 0.6, up, -0.4));
  const deep = normalize(squareTo(long, back));
  // The order of these points matters: drawGlute takes index 0 as the end of deep and 3 and 9 as
  // the two ends of long.
  const outline = Array.from({ length: 12 }, (_, index) => {
    const [cos, sin] = [cosDeg(30 * index), sinDeg(30 * index)];
    return draw.cam.proj(along(along(hipR, back, 4), deep, cos * (cos > 0 ? 8.5 : 6.5), long, sin * 12.5));
  });
  smoothClosedPath(draw, outline);
  paint(draw, SKIN);
  drawGlute(draw, outline);
}

/** The trunk from any side: a curve around four elliptic cross-sections. */
export function drawTorsoHull(
  draw: DrawContext,
  { pelvis, waist, chest, up, fwd, upperFwd }: Skeleton,
  bellies: readonly MuscleBelly[],
): void {
  const { proj } = draw.cam;
  const spine = proj(sub(chest, pelvis));
  // Seen nearly along the spine, its projection is too short to give a steady direction, so the
  // axis is taken square to the projected x axis instead.
  const isEndOn = length(spine) < 0.35 * torso;
  const axis = normalize(isEndOn ? perpendicular(proj(AXIS_X)) : spine);
  const across = perpendicular(axis);
  // Half the width of an elliptic section's shadow along across. Uneven depths are evened out by
  // moving the centre: front 10 and back 6 move it 2 forward and leave a half depth of 8.
  const section = (centre: Vec3, forward: Vec3, halfWidth: number, front: number, back: number) => ({
    middle: proj(along(centre, forward, (front - back) / 2)),
    extent: Math.hypot(halfWidth * dot(proj(AXIS_X), across), ((front + back) / 2) * dot(proj(forward), across)),
  });
  const hips = section(along(pelvis, up, -4), fwd, hipW + 0.55 * rHip, waistF, 0.75 * rHip);
  const shoulders = section(chest, upperFwd, sw + 1, 0.6 * chestF, 0.8 * backU);
  const sections = [
    hips,
    section(waist, fwd, waistW, waistF, 0.62 * rHip),
    section(lerp3(waist, chest, 0.65), upperFwd, sw - 1, chestF, backU),
    shoulders,
  ];
  const edge = (side: number) => sections.map(({ middle, extent }) => along(middle, across, side * extent));
  // The points must run round the ring: up one edge, over the shoulders, down the other edge and
  // under the hips. Without the reversal the curve would cross itself.
  smoothClosedPath(draw, [
    ...edge(1),
    along(shoulders.middle, axis, 3),
    ...edge(-1).reverse(),
    along(hips.middle, axis, -5),
  ]);
  paint(draw, SKIN);
  drawBellies(draw, bellies, 'torso');
}
