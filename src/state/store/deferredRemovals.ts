import type { AppState } from '@/model/records/appState';

export interface DeferredFileRemoval {
  /** No record of this state needs the files. */
  readonly isFree: (state: AppState) => boolean;
  readonly run: () => unknown;
}

/** Runs the removals that all given states allow, in their order, and gives those that have to wait. */
export function runDeferredDeletions(
  queue: readonly DeferredFileRemoval[],
  ...states: readonly AppState[]
): DeferredFileRemoval[] {
  const due = queue.filter(({ isFree }) => states.every((state) => isFree(state)));
  for (const { run } of due) void runReporting(run);
  return queue.filter((removal) => !due.includes(removal));
}

/** A file that stays behind harms nobody, and must not make a good save look failed. */
async function runReporting(run: () => unknown): Promise<void> {
  try {
    await run();
  } catch (error) {
    console.error('A stored file was not removed', error);
  }
}
