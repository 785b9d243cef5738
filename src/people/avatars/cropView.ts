/** The geometry of framing a photo in a square. `frame` is the square's side on the screen. */
import { clamp } from '@/core/arithmetic';
import type { SquareCrop } from '@/core/images/downscaleImage';

export const AVATAR_CROP_FRAME_PX = 260;
export const MAX_CROP_ZOOM = 4;

export interface NaturalSize {
  readonly width: number;
  readonly height: number;
}

/** `x` and `y` lead from the frame's centre to the picture's, in pixels of the screen. */
export interface CropView {
  readonly zoom: number;
  readonly x: number;
  readonly y: number;
}

/** Pixels of the screen for one of the picture. */
function cropBaseScale({ width, height }: NaturalSize, frame: number, zoom: number): number {
  return (frame / Math.min(width, height)) * zoom;
}

/** The picture always covers the whole frame. */
export function clampCropView(natural: NaturalSize, frame: number, view: CropView): CropView {
  const zoom = clamp(view.zoom, 1, MAX_CROP_ZOOM);
  const scale = cropBaseScale(natural, frame, zoom);
  const within = (offset: number, side: number) => {
    const spare = Math.max(0, (side * scale - frame) / 2);
    return clamp(offset, -spare, spare);
  };
  return { zoom, x: within(view.x, natural.width), y: within(view.y, natural.height) };
}

/** What is in the frame's centre stays there, also while the fingers go on spreading beyond the limit. */
export function zoomCropView(natural: NaturalSize, frame: number, view: CropView, wanted: number): CropView {
  const zoom = clamp(wanted, 1, MAX_CROP_ZOOM);
  const growth = zoom / view.zoom;
  return clampCropView(natural, frame, { zoom, x: view.x * growth, y: view.y * growth });
}

/** In whole pixels: of a square that begins only a rounding error outside the picture, Safari draws nothing. */
export function cropRectOf(natural: NaturalSize, frame: number, view: CropView): SquareCrop {
  const { zoom, x, y } = clampCropView(natural, frame, view);
  const scale = cropBaseScale(natural, frame, zoom);
  const size = Math.round(frame / scale);
  const startOf = (side: number, offset: number) =>
    clamp(Math.round((side - size) / 2 - offset / scale), 0, side - size);
  return { x: startOf(natural.width, x), y: startOf(natural.height, y), size };
}

export function cropImageStyle(natural: NaturalSize, frame: number, view: CropView) {
  const scale = cropBaseScale(natural, frame, view.zoom);
  const width = natural.width * scale;
  const height = natural.height * scale;
  return { width, height, left: (frame - width) / 2 + view.x, top: (frame - height) / 2 + view.y };
}
