import { createContext, type ReactNode, useContext } from 'react';
import { createCell, type Watched } from '@/core/cell';
import { type IndicatedStatus, SaveIndicator } from '@/ui/notices/SaveIndicator';

/** Every write of a client runs through it: it shows the save mark and keeps the background refresh away. */
interface SaveTracker {
  /** Gives the result of the write or fails with it. The caller shows its own message. */
  track<Result>(write: () => Promise<Result>): Promise<Result>;
  isWriting(): boolean;
  readonly status: Watched<IndicatedStatus>;
}

export function createSaveTracker(): SaveTracker {
  const status = createCell<IndicatedStatus>('idle');
  let pendingWrites = 0;
  return {
    status,
    isWriting: () => pendingWrites > 0,
    async track(write) {
      status.set('saving');
      pendingWrites += 1;
      try {
        const result = await write();
        status.set('saved');
        return result;
      } catch (error) {
        status.set('idle');
        throw error;
      } finally {
        pendingWrites -= 1;
      }
    },
  };
}

// Outside a provider a write simply runs, and nobody shows it.
const SaveTrackerContext = createContext(createSaveTracker());

export function SaveTrackerProvider({
  tracker,
  children,
}: {
  readonly tracker: SaveTracker;
  readonly children: ReactNode;
}) {
  return (
    <SaveTrackerContext value={tracker}>
      {children}
      <SaveIndicator status={tracker.status} />
    </SaveTrackerContext>
  );
}

export function useSaveTracker(): SaveTracker {
  return useContext(SaveTrackerContext);
}
