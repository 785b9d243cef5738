import type { DataStore } from '@/state/dataStore';
import { type LoadResult, loadAsResult } from './loadResult';

/** A connection can die inside an answer without any failure being reported. */
export const HUNG_LOAD_MS = 300_000;

export interface SingleLoad {
  /** Joins the load that is running, or starts one. */
  run(): Promise<LoadResult>;
  isRunning(): boolean;
}

/**
 * Years of workouts take longer to arrive than any time limit allows, and a second load would only halve the speed of
 * the first. One that seems to hang is replaced by one that gets twice the time, so the slowest line ends too.
 */
export function createSingleLoad(dataStore: Pick<DataStore, 'load'>): SingleLoad {
  let flight: { result: Promise<LoadResult>; hungAt: number; abort: AbortController } | null = null;
  let patienceMs = HUNG_LOAD_MS;

  const isRunning = () => flight !== null && Date.now() < flight.hungAt;

  return {
    isRunning,
    run() {
      if (flight) {
        if (isRunning()) return flight.result;
        flight.abort.abort();
        patienceMs *= 2;
      }
      const abort = new AbortController();
      const result = loadAsResult(() => dataStore.load(abort.signal)).finally(() => {
        if (!abort.signal.aborted) flight = null;
      });
      flight = { result, hungAt: Date.now() + patienceMs, abort };
      return result;
    },
  };
}
