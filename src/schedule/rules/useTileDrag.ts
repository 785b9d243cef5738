import { type PointerEvent, type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';

const LIFT_SCALE = 1.08;

interface Point {
  readonly x: number;
  readonly y: number;
}

interface Drag {
  readonly tile: HTMLElement;
  readonly pointerId: number;
  /** Where the tile was taken, from its corner. */
  readonly grab: Point;
}

/**
 * Drags one child of the grid among the others, which glide out of its way. The grid must be their offset parent.
 * Gives what a tile calls when it is pressed.
 */
export function useTileDrag(
  grid: RefObject<HTMLElement | null>,
  onMove: (from: number, to: number) => void,
  onDrop: () => void,
): (event: PointerEvent<HTMLElement>) => void {
  const [drag, setDrag] = useState<Drag | null>(null);
  /** Where the finger holds the dragged tile's corner, in the grid. */
  const held = useRef<Point | null>(null);
  const places = useRef(new WeakMap<HTMLElement, Point>());

  const follow = useEffectEvent(({ tile, grab }: Drag, event: globalThis.PointerEvent) => {
    if (!grid.current) return;
    const box = grid.current.getBoundingClientRect();
    const corner = { x: event.clientX - box.left - grab.x, y: event.clientY - box.top - grab.y };
    held.current = corner;
    lift(tile, corner);
    const tiles = tilesOf(grid.current);
    const centre = centreOf(tile, corner);
    const distances = tiles.map((other) => distance(centreOf(other, placeOf(other)), centre));
    const [from, to] = [tiles.indexOf(tile), distances.indexOf(Math.min(...distances))];
    if (from !== to) onMove(from, to);
  });
  const drop = useEffectEvent(onDrop);

  useEffect(() => {
    if (!drag) return;
    const listening = new AbortController();
    const ofThisPointer = (act: (event: globalThis.PointerEvent) => void) => (event: globalThis.PointerEvent) => {
      if (event.pointerId === drag.pointerId) act(event);
    };
    const release = ofThisPointer(() => {
      setDrag(null);
      drop();
    });
    // On the window: a tile that changes its place in the page loses the pointer's capture.
    window.addEventListener(
      'pointermove',
      ofThisPointer((event) => follow(drag, event)),
      listening,
    );
    window.addEventListener('pointerup', release, listening);
    window.addEventListener('pointercancel', release, listening);
    drag.tile.toggleAttribute('data-dragged', true);
    return () => {
      listening.abort();
      held.current = null;
      drag.tile.toggleAttribute('data-dragged', false);
      drag.tile.style.removeProperty('transform');
    };
  }, [drag]);

  useLayoutEffect(() => {
    for (const tile of grid.current ? tilesOf(grid.current) : []) {
      const before = places.current.get(tile);
      places.current.set(tile, placeOf(tile));
      if (tile === drag?.tile && held.current) lift(tile, held.current);
      else if (before && distance(before, placeOf(tile)) > 0) glideFrom(tile, before);
    }
  });

  return ({ currentTarget: tile, pointerId, clientX, clientY }) => {
    const box = grid.current?.getBoundingClientRect();
    if (drag || !box) return;
    setDrag({
      tile,
      pointerId,
      grab: { x: clientX - box.left - tile.offsetLeft, y: clientY - box.top - tile.offsetTop },
    });
  };
}

function lift(tile: HTMLElement, corner: Point): void {
  tile.style.transform = `${shiftTo(tile, corner)} scale(${LIFT_SCALE})`;
}

function glideFrom(tile: HTMLElement, before: Point): void {
  Object.assign(tile.style, { transition: 'none', transform: shiftTo(tile, before) });
  // Makes the browser take the old place as the start of the transition.
  tile.getBoundingClientRect();
  Object.assign(tile.style, { transition: '', transform: '' });
}

function shiftTo(tile: HTMLElement, { x, y }: Point): string {
  return `translate(${x - tile.offsetLeft}px, ${y - tile.offsetTop}px)`;
}

function tilesOf(grid: HTMLElement): HTMLElement[] {
  return [...grid.children].filter((child) => child instanceof HTMLElement);
}

function placeOf(tile: HTMLElement): Point {
  return { x: tile.offsetLeft, y: tile.offsetTop };
}

function centreOf(tile: HTMLElement, corner: Point): Point {
  return { x: corner.x + tile.offsetWidth / 2, y: corner.y + tile.offsetHeight / 2 };
}

function distance(a: Point, b: Point): number {
  return Math.hypot(a.x - b.x, a.y - b.y);
}
