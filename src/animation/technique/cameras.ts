/** In degrees: the turn from the figure's face towards its left, the height over level, the roll of the picture. */
export interface CameraOrbit {
  readonly psi: number;
  readonly phi: number;
  readonly roll?: number;
}

export const CAMERA_FRONT: CameraOrbit = { psi: 0, phi: 8 };
export const CAMERA_FRONT_HIGH: CameraOrbit = { psi: 0, phi: 45 };
export const CAMERA_THREE_QUARTER: CameraOrbit = { psi: -35, phi: 0 };
export const CAMERA_SIDE_LYING: CameraOrbit = { psi: 0, phi: 0, roll: -90 };
export const CAMERA_REAR: CameraOrbit = { psi: -150, phi: 24 };
export const CAMERA_REAR_HIGH: CameraOrbit = { psi: -150, phi: 34 };
export const CAMERA_DOORWAY: CameraOrbit = { psi: -55, phi: 18 };
export const CAMERA_SIDE_HIGH: CameraOrbit = { psi: -75, phi: 20 };
