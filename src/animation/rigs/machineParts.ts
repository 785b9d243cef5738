import type { Dimensions } from '@/animation/figure/dimensions';
import { forwardDir, forwardOf, TURN, tiltedUp } from '@/animation/figure/directions';
import {
  beam,
  bench,
  crossBar,
  type GearItem,
  plate,
  post,
  rail,
  sideRail,
  slab,
  stack,
} from '@/animation/figure/gear';
import { bothSides, onBothSides, type Sides } from '@/animation/figure/sides';
import {
  along,
  atX,
  direction,
  dot,
  length,
  lerp,
  lerp3,
  normalize,
  remainingReach,
  sub,
  type Vec3,
  vec3,
  yz,
} from '@/animation/figure/vectors';
import { kneesUp, trunk } from './stances';

export const SEAT_HEIGHT = 45;
/** From the shoulder to a handle at the far end of its path. */
export const ARM_REACH = 60.5;
export const PLATE_RADIUS = 17;

export const seat = (pelvis: Vec3, seatY: number): GearItem => bench(18, seatY, pelvis.z - 20, pelvis.z + 22);

/** The ends of a pad behind the back, starting at the height `fromY`. */
export function backPadLine(pelvis: Vec3, up: Vec3, fromY: number, padLength: number): [Vec3, Vec3] {
  const behind = along(pelvis, forwardOf(up), -13);
  const start = along(behind, up, (fromY - behind.y) / up.y);
  return [start, along(start, up, padLength)];
}

export function backrest(pelvis: Vec3, up: Vec3, seatY: number, padLength: number): GearItem {
  return slab(...backPadLine(pelvis, up, seatY + 2, padLength), 7, 18);
}

export function seatedFeet(pelvis: Vec3, body: Dimensions, ahead = 44) {
  return kneesUp(body.stance + 2, pelvis.z + ahead);
}

/** The figure on the usual seat with its back on a pad, and that seat. */
export function onSeat(z: number, lean: number, padLength: number, body: Dimensions) {
  const { pelvis, up, shoulders } = trunk(yz(57, z), tiltedUp(lean), body);
  return {
    seated: { pelvis, up, ...seatedFeet(pelvis, body) },
    shoulders,
    chair: [seat(pelvis, SEAT_HEIGHT), backrest(pelvis, up, SEAT_HEIGHT, padLength)],
  };
}

export function chestPad(chest: Vec3, body: Dimensions): GearItem[] {
  const z = chest.z + body.chestF + 5;
  return [slab(yz(chest.y - 36, z), yz(chest.y + 4, z), 7, 14), post(yz(chest.y - 36, z - 3))];
}

/** A stack behind the seat with its upright, and a floor rail up to `railTo`. */
export function stackBehind(z: number, share: number, railTo: number, height = 164): GearItem[] {
  return [stack(0, z, share), post(yz(height, z - 20)), rail(z - 20, railTo)];
}

export const stackAside = (x: number, z: number, share: number): GearItem[] => [stack(x, z, share), sideRail(x, z)];

export function rackFrame(z: number, height: number): GearItem[] {
  return [post(vec3(-58, height, z)), post(vec3(58, height, z)), crossBar(yz(height, z), 58)];
}

interface Lever {
  /** The handle. */
  readonly p: Vec3;
  readonly pivot: Vec3;
}

/** A handle on its circle from `start` to `end`; `side` says on which side of that chord the axle lies. */
function leverArc(start: Vec3, end: Vec3, radius: number, side: Vec3, phase: number): Lever {
  const chord = atX(sub(end, start), 0);
  const normal = normalize(yz(-chord.z, chord.y));
  const depth = remainingReach(radius, length(chord) / 2);
  const pivot = along(lerp3(start, end, 0.5), normal, dot(normal, side) < 0 ? -depth : depth);
  const angleOf = (point: Vec3) => Math.atan2(point.y - pivot.y, point.z - pivot.z);
  const sweep = angleOf(end) - angleOf(start);
  const shorterSweep = Math.abs(sweep) > Math.PI ? sweep - Math.sign(sweep) * TURN : sweep;
  const onCircle = along(pivot, forwardDir(angleOf(start) + shorterSweep * phase), radius);
  return { p: atX(onCircle, lerp(start.x, end.x, phase)), pivot };
}

/** A lever for each hand; the points are the left hand's. */
export function leverPair(far: Vec3, near: Vec3, radius: number, axleSide: Vec3, phase: number) {
  const levers = bothSides((side) =>
    leverArc(atX(far, side * far.x), atX(near, side * near.x), radius, axleSide, phase),
  );
  return { levers, hand: { L: levers.L.p, R: levers.R.p }, axle: atX(levers.R.pivot, 0) };
}

export function leverBeams({ L, R }: Sides<Lever>): GearItem[] {
  return [beam(L.pivot, L.p), beam(R.pivot, R.p)];
}

/** So far from `a` towards `b` and so far across, at the given x. */
export function leverPoint(a: Vec3, b: Vec3, ahead: number, across: number, x: number): Vec3 {
  const heading = direction(atX(a, 0), atX(b, 0));
  return atX(along(a, heading, ahead, yz(heading.z, -heading.y), across), x);
}

/** Plates at the left `point` and at its mirror image, on sleeves that begin at `sleeveX`. */
export function platePair(point: Vec3, sleeveX?: number): GearItem[] {
  return onBothSides((side) => {
    const centre = atX(point, side * point.x);
    return [...(sleeveX === undefined ? [] : [beam(atX(centre, side * sleeveX), centre)]), plate(centre, PLATE_RADIUS)];
  });
}
