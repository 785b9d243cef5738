/** How long a closing thing stays on the page: the token `--motion-exit`. */
export const EXIT_MS = 160;

/** Scrolling that glides, unless the person has asked for less motion. */
export function scrollBehavior(): ScrollBehavior {
  return prefersReducedMotion() ? 'auto' : 'smooth';
}

export function prefersReducedMotion(): boolean {
  return window.matchMedia('(prefers-reduced-motion: reduce)').matches;
}
