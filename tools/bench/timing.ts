/**
 * Times synchronous and asynchronous work in milliseconds and reduces a series of runs to its
 * first, median and worst.
 */
export const FRAME_MS = 16;

export interface Timing {
  readonly first: number;
  readonly median: number;
  readonly worst: number;
}

export function elapsed(work: () => unknown): number {
  const start = performance.now();
  work();
  return performance.now() - start;
}

export async function elapsedUntilDone(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

export function timingOf(times: readonly number[]): Timing {
  // Sorts a copy, since `first` needs the order of running: 9, 2, 4 gives first 9, median 4, worst
  // 9. An even count takes the upper middle.
  const sorted = times.toSorted((a, b) => a - b);
  return { first: times[0] ?? 0, median: sorted[Math.floor(sorted.length / 2)] ?? 0, worst: sorted.at(-1) ?? 0 };
}

/** `prepare` is not timed; it gives the work that is. */
export function timeRuns(runs: number, prepare: (run: number) => () => unknown): Timing {
  return timingOf(Array.from({ length: runs }, (_, run) => elapsed(prepare(run))));
}
