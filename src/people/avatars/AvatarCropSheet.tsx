/*
 * Lets the user place a picked image within a square frame and hands back the chosen crop. The
 * sheet holds the image's natural size, known once it has loaded, and a view made of zoom and
 * offset. Finger gestures and the slider both change that view through `zoomTo` and `moveBy`, and
 * the button turns it into a crop rectangle. Nothing is cut or uploaded here.
 */
import { type PointerEvent, useRef, useState } from 'react';
import type { SquareCrop } from '@/core/images/downscaleImage';
import { Button } from '@/ui/controls/Button';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import {
  type CropView,
  clampCropView,
  cropImageStyle,
  cropRectOf,
  AVATAR_CROP_FRAME_PX as FRAME,
  MAX_CROP_ZOOM,
  type NaturalSize,
  zoomCropView,
} from './cropView';
import './AvatarCropSheet.css';

interface AvatarCropSheetProps {
  readonly imageUrl: string;
  readonly onCancel: () => void;
  readonly onDone: (crop: SquareCrop) => void;
  /** The browser can't show this file. */
  readonly onUnreadable: () => void;
}

export function AvatarCropSheet({ imageUrl, onCancel, onDone, onUnreadable }: AvatarCropSheetProps) {
  // Null until the image loads. Until then it stays hidden, the slider and the button are
  // disabled, and gestures change nothing, because every calculation of the view needs the real
  // size.
  const [natural, setNatural] = useState<NaturalSize | null>(null);
  const [view, setView] = useState<CropView>({ zoom: 1, x: 0, y: 0 });
  // Both setters work from the latest view rather than the rendered one, so several pointer events
  // before a redraw add up instead of overwriting each other.
  const zoomTo = (zoom: number) => natural && setView((now) => zoomCropView(natural, FRAME, now, zoom));
  const moveBy = (dx: number, dy: number) =>
    natural && setView((now) => clampCropView(natural, FRAME, { ...now, x: now.x + dx, y: now.y + dy }));
  const gestures = usePanAndPinch(view.zoom, moveBy, zoomTo);

  return (
    <BottomSheet open title="Фото профиля" onClose={onCancel}>
      <div className="avatar-crop stack" data-testid="avatar-crop-sheet">
        <div
          className="avatar-crop__frame"
          style={{ width: FRAME, height: FRAME }}
          data-testid="avatar-crop-frame"
          {...gestures}
        >
          <img
            src={imageUrl}
            alt=""
            draggable={false}
            style={natural ? cropImageStyle(natural, FRAME, view) : { visibility: 'hidden' }}
            onLoad={({ currentTarget: image }) =>
              setNatural({ width: image.naturalWidth, height: image.naturalHeight })
            }
            onError={onUnreadable}
          />
        </div>
        <input
          type="range"
          min={1}
          max={MAX_CROP_ZOOM}
          step={0.01}
          value={view.zoom}
          disabled={!natural}
          aria-label="Увеличение"
          data-testid="avatar-crop-zoom"
          onChange={({ target }) => zoomTo(target.valueAsNumber)}
        />
        <p className="small muted">Двигайте фото пальцем, чтобы лицо было в круге.</p>
        <Button
          size="lg"
          className="btn--block"
          disabled={!natural}
          data-testid="avatar-crop-done"
          onClick={() => natural && onDone(cropRectOf(natural, FRAME, view))}
        >
          Готово
        </Button>
      </div>
    </BottomSheet>
  );
}

/** One finger moves, two zoom. When one of two is lifted, the other moves on from where it is. */
function usePanAndPinch(zoom: number, moveBy: (dx: number, dy: number) => void, zoomTo: (zoom: number) => void) {
  // Last known position of each finger that is down. It lives in a ref because it changes with
  // every move and must outlast the redraws that those moves cause, without causing any itself.
  const fingers = useRef(new Map<number, { readonly x: number; readonly y: number }>()).current;
  // Spread and zoom at the moment the second finger landed; null when no pinch is going on.
  const pinch = useRef<{ readonly distance: number; readonly zoom: number } | null>(null);
  const track = ({ pointerId, clientX, clientY }: PointerEvent) => fingers.set(pointerId, { x: clientX, y: clientY });

  // Measures between the first two fingers in the map, and gives 0 when there are fewer than two.
  function distance(): number {
    const [a, b] = fingers.values();
    return a && b ? Math.hypot(a.x - b.x, a.y - b.y) : 0;
  }
  function release({ pointerId }: PointerEvent) {
    fingers.delete(pointerId);
    // Ends the pinch but leaves the other finger's last position in the map, so its next move is
    // measured from there and the image doesn't jump.
    pinch.current = null;
  }
  return {
    onPointerDown(event: PointerEvent) {
      // With the pointer captured, moves keep arriving after the finger slides off the frame, and
      // so does the release that removes it from the map.
      event.currentTarget.setPointerCapture(event.pointerId);
      track(event);
      // The new finger has to be tracked before this count. A zero spread starts no pinch, since
      // it is a divisor later. A third finger cancels the pinch, and then nothing moves or zooms.
      pinch.current = fingers.size === 2 && distance() > 0 ? { distance: distance(), zoom } : null;
    },
    onPointerMove(event: PointerEvent) {
      // The old position must be read before `track` replaces it, or each shift would come out as
      // 0. A mouse that hovers without a press has no entry and is ignored.
      const from = fingers.get(event.pointerId);
      if (!from) return;
      track(event);
      // The zoom is scaled from the start of the pinch and not from the previous move, so small
      // errors don't pile up. Fingers that began 100 px apart at zoom 1.5 and are now 200 px apart
      // ask for 1.5 × 200 / 100 = 3.
      if (pinch.current) zoomTo((pinch.current.zoom * distance()) / pinch.current.distance);
      else if (fingers.size === 1) moveBy(event.clientX - from.x, event.clientY - from.y);
    },
    onPointerUp: release,
    onPointerCancel: release,
  };
}
