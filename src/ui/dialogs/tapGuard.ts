/** The second tap of a double tap must not press what has just come under the finger. */

export const TAP_GUARD_MS = 400;

/**
 * Taps pass through the element for a moment. The keyboard is not held up, nor is a control made for quick repeated
 * taps, which says so with `data-quick-taps`.
 */
export function ignoreTaps(element: Element): Animation {
  return element.animate({ pointerEvents: ['none', 'none'] }, TAP_GUARD_MS);
}

/** Called at start-up. When a tap removes or moves its own row, the rows of that list ignore taps. */
export function guardMovingRows(): void {
  window.addEventListener(
    'click',
    ({ target }) => {
      const row = target instanceof Element ? target.closest('li, .list-row, [data-row]') : null;
      const list = row?.parentElement;
      if (!row || !list) return;
      const above = row.previousElementSibling;
      // By then the tap's answer is drawn.
      setTimeout(() => {
        if (list.isConnected && (!row.isConnected || row.previousElementSibling !== above)) ignoreTaps(list);
      });
    },
    { capture: true },
  );
}
