/** Runs the work once the next frame is on the screen. A timer alone may come before that frame, and hold it up. */
export function afterPaint(work: () => void): void {
  requestAnimationFrame(() => setTimeout(work));
}
