import { onTestFinished, vi } from 'vitest';

export const HOUR_MS = 3_600_000;
export const DAY_MS = 24 * HOUR_MS;

/** The backend runs in this process, so its tokens really run out. Its clock then stands until the end of the test. */
export function timePassesOnServer(ms: number): void {
  const later = Date.now() + ms;
  const clock = vi.spyOn(Date, 'now').mockReturnValue(later);
  onTestFinished(() => clock.mockRestore());
}
