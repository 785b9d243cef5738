import { cosDeg, sinDeg } from '@/animation/figure/directions';
import { AXIS_Y, AXIS_Z, along, cross, dot, normalize, ORIGIN, type Vec3, vec3 } from '@/animation/figure/vectors';
import { CAMERA_FRONT, type CameraOrbit } from '@/animation/technique/cameras';
import type { CueShot, TechniqueSpec } from '@/animation/technique/techniqueSpec';

export interface Camera {
  /** From the scene towards the viewer. */
  readonly c: Vec3;
  /** In the picture y grows downward and z is 0, so the vector operations serve the picture too. */
  proj(point: Vec3): Vec3;
  /** Larger is nearer. */
  near(point: Vec3): number;
}

function cameraOf(c: Vec3, right: Vec3, up: Vec3): Camera {
  return { c, proj: (point) => vec3(dot(point, right), -dot(point, up), 0), near: (point) => dot(point, c) };
}

function orbitCamera({ psi, phi, roll = 0 }: CameraOrbit): Camera {
  const c = vec3(sinDeg(psi) * cosDeg(phi), sinDeg(phi), cosDeg(psi) * cosDeg(phi));
  const right = normalize(cross(AXIS_Y, c));
  const up = cross(c, right);
  return cameraOf(
    c,
    along(ORIGIN, right, cosDeg(roll), up, sinDeg(roll)),
    along(ORIGIN, up, cosDeg(roll), right, -sinDeg(roll)),
  );
}

/** At the figure's right side: it faces the right of the picture. */
const SIDE_CAMERA = cameraOf(vec3(-1, 0, 0), AXIS_Z, AXIS_Y);
const FRONT_CAMERA = orbitCamera(CAMERA_FRONT);

export function cameraFor(spec: TechniqueSpec, shot: CueShot): Camera {
  if (spec.camera) return orbitCamera(spec.camera);
  return shot.view === 'front' ? FRONT_CAMERA : SIDE_CAMERA;
}

export function isSideView(spec: TechniqueSpec, shot: CueShot): boolean {
  return !spec.camera && shot.view !== 'front';
}

/** A direction of the picture turned by a right angle. */
export const perpendicular = ({ x, y }: Vec3): Vec3 => vec3(-y, x, 0);
