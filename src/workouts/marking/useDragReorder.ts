import { type PointerEvent, type SyntheticEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { dropTarget, withinTapSlop } from './dropTarget';

export const HOLD_TO_DRAG_MS = 400;

interface DragReorderOptions {
  /** In the order shown. */
  readonly keys: readonly string[];
  readonly onMove: (key: string, index: number) => void;
  /** Without it, a row dropped onto another takes its place. */
  readonly onGroup?: ((key: string, targetKey: string) => void) | undefined;
  readonly holdMs?: number | undefined;
  readonly disabled?: boolean | undefined;
}

interface Press {
  readonly key: string;
  readonly x: number;
  readonly y: number;
  readonly pitch: number;
  readonly timer: ReturnType<typeof setTimeout>;
  lastY: number;
  dragging: boolean;
}

const NO_DRAG = { draggingKey: null, offsetY: 0, groupTargetKey: null, dropIndex: null };

interface Drag {
  readonly draggingKey: string | null;
  readonly offsetY: number;
  /** The row that the dragged one would be grouped with if it were dropped now. */
  readonly groupTargetKey: string | null;
  /** Else the index that it would move to. */
  readonly dropIndex: number | null;
}

/** Press and hold a row, then drag it. The list moves the row by `offsetY`, and keeps the order itself. */
export function useDragReorder({ keys, onMove, onGroup, holdMs = HOLD_TO_DRAG_MS, disabled }: DragReorderOptions) {
  const [drag, setDrag] = useState<Drag>(NO_DRAG);
  const press = useRef<Press | null>(null);
  const justDragged = useRef(false);

  function dragOf({ key, y, lastY, pitch }: Press): Drag {
    const start = keys.indexOf(key);
    const { index, groups } = dropTarget(start, lastY - y, pitch, keys.length);
    const groupTargetKey = (groups && onGroup && keys[index]) || null;
    const dropIndex = groupTargetKey || index === start ? null : index;
    return start < 0 ? NO_DRAG : { draggingKey: key, offsetY: lastY - y, groupTargetKey, dropIndex };
  }

  function reset() {
    clearTimeout(press.current?.timer);
    press.current = null;
    setDrag(NO_DRAG);
  }

  function moveTo(x: number, y: number) {
    const current = press.current;
    if (!current) return;
    current.lastY = y;
    if (current.dragging) setDrag(dragOf(current));
    else if (!withinTapSlop(y - current.y, x - current.x)) reset();
  }

  function drop() {
    const { draggingKey, groupTargetKey, dropIndex } = press.current?.dragging ? dragOf(press.current) : NO_DRAG;
    reset();
    if (draggingKey && groupTargetKey) onGroup?.(draggingKey, groupTargetKey);
    else if (draggingKey && dropIndex !== null) onMove(draggingKey, dropIndex);
  }

  const onTouch = useEffectEvent((event: TouchEvent) => {
    const [touch] = event.touches;
    if (!press.current?.dragging) return;
    if (event.type === 'touchcancel') reset();
    else if (event.type === 'touchend') drop();
    else if (touch) {
      if (event.cancelable) event.preventDefault();
      moveTo(touch.clientX, touch.clientY);
    }
  });

  // A browser decides at the start of a touch whether its moves can be kept from scrolling: the listener must be there.
  useEffect(() => {
    const listening = new AbortController();
    for (const type of ['touchmove', 'touchend', 'touchcancel'] as const) {
      document.addEventListener(type, (event) => onTouch(event), { passive: false, signal: listening.signal });
    }
    return () => {
      listening.abort();
      clearTimeout(press.current?.timer);
    };
  }, []);

  function begin(row: HTMLElement, pointerId: number) {
    if (!press.current) return;
    press.current.dragging = true;
    justDragged.current = true;
    setDrag(dragOf(press.current));
    try {
      row.setPointerCapture(pointerId);
    } catch {
      // The pointer is gone already; the end of the touch will end the drag.
    }
  }

  const getItemProps = (key: string) => ({
    onPointerDown(event: PointerEvent<HTMLElement>) {
      justDragged.current = false;
      if (disabled || (event.pointerType === 'mouse' && event.button !== 0) || press.current?.dragging) return;
      if (!(event.target instanceof Element) || event.target.closest('input, textarea, [data-no-drag]')) return;
      const { currentTarget: row, clientX: x, clientY: y } = event;
      // React also passes on what happens in a dialog that the row has opened.
      if (!row.contains(event.target)) return;
      clearTimeout(press.current?.timer);
      const timer = setTimeout(begin, holdMs, row, event.pointerId);
      press.current = { key, x, y, lastY: y, pitch: pitchOf(row), timer, dragging: false };
    },
    onPointerMove: (event: PointerEvent) => moveTo(event.clientX, event.clientY),
    onPointerUp(event: PointerEvent) {
      if (press.current) press.current.lastY = event.clientY;
      drop();
    },
    onPointerCancel: reset,
    onPointerLeave: () => press.current?.dragging === false && reset(),
    onContextMenu: (event: SyntheticEvent) => press.current && event.preventDefault(),
    // Letting go of a row is no tap on the tile under the finger.
    onClickCapture(event: SyntheticEvent) {
      if (justDragged.current) event.stopPropagation();
      justDragged.current = false;
    },
  });

  return { ...drag, getItemProps };
}

/** From one row's top to the next, so that the gap counts. */
function pitchOf(row: HTMLElement): number {
  const { top, height } = row.getBoundingClientRect();
  const neighbour = row.nextElementSibling ?? row.previousElementSibling;
  return Math.max(height, neighbour ? Math.abs(neighbour.getBoundingClientRect().top - top) : 0);
}
