import { type RefObject, useEffect, useSyncExternalStore } from 'react';
import { createCell, type Watched } from '@/core/cell';

const NOT_TYPED_INTO = ['checkbox', 'radio', 'button', 'submit', 'reset', 'range', 'color', 'file', 'hidden', 'image'];

/** Whether the element brings up the keyboard, or a picker in its place. */
export function isTextEntryElement(element: unknown): element is HTMLElement {
  if (element instanceof HTMLInputElement) return !NOT_TYPED_INTO.includes(element.type);
  if (element instanceof HTMLTextAreaElement || element instanceof HTMLSelectElement) return true;
  return element instanceof HTMLElement && element.isContentEditable;
}

/** The height that the keyboard leaves free; null when not followed or when the device doesn't tell. */
export function useVisualViewportHeight(follow: boolean): number | null {
  return useVisualViewport(follow, 'height');
}

/** How far the browser has pushed the page up to make room for the keyboard. */
export function useVisualViewportTop(follow: boolean): number | null {
  return useVisualViewport(follow, 'offsetTop');
}

function useVisualViewport(follow: boolean, measure: keyof ViewportMeasures): number | null {
  const { subscribe, get } = watchedViewport();
  return useSyncExternalStore(subscribe, () => (follow ? (get()?.[measure] ?? null) : null));
}

type ViewportMeasures = Pick<VisualViewport, 'height' | 'offsetTop'>;

let viewport: Watched<ViewportMeasures | null> | undefined;

/** Measured when it changes and not at each redraw of a dialog: measuring makes the browser lay the page out at once. */
function watchedViewport(): Watched<ViewportMeasures | null> {
  if (viewport) return viewport;
  const { visualViewport } = window;
  const measure = () =>
    visualViewport ? { height: visualViewport.height, offsetTop: visualViewport.offsetTop } : null;
  const cell = createCell(measure());
  for (const event of ['resize', 'scroll']) visualViewport?.addEventListener(event, () => cell.set(measure()));
  viewport = cell;
  return cell;
}

export function useKeepInputInView(
  panelRef: RefObject<HTMLElement | null>,
  active: boolean,
  viewportHeight: number | null,
): void {
  useEffect(() => {
    const panel = panelRef.current;
    if (!active || !panel) return;
    const reveal = () => revealFocusedField(panel);
    if (viewportHeight !== null) reveal();
    panel.addEventListener('focusin', reveal);
    return () => panel.removeEventListener('focusin', reveal);
  }, [panelRef, active, viewportHeight]);
}

function revealFocusedField(panel: HTMLElement): void {
  const field = document.activeElement;
  if (!isTextEntryElement(field) || !panel.contains(field)) return;
  const box = panel.getBoundingClientRect();
  // A sticky head or footer covers part of the panel, and says how much by the scroll padding.
  const { scrollPaddingTop, scrollPaddingBottom } = getComputedStyle(panel);
  const top = box.top + (Number.parseFloat(scrollPaddingTop) || 0);
  const bottom = box.bottom - (Number.parseFloat(scrollPaddingBottom) || 0);
  const place = field.getBoundingClientRect();
  if (place.top < top || place.bottom > bottom) field.scrollIntoView({ block: 'center' });
}
