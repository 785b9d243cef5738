import type { DataStore } from '@/state/dataStore';
import { type LoadResult, loadAsResult } from './loadResult';

/** A load that has received nothing for so long has failed: a connection can die inside an answer without a word. */
const STATE_LOAD_TIMEOUT_MS = 20_000;
const REPORT_INTERVAL_MS = 500;

export interface LoadProgress {
  readonly bytes: number;
  /** When the last of them came. */
  readonly at: number;
}

interface SingleLoad {
  /** Joins the load that is still receiving, or starts one. */
  run(): Promise<LoadResult>;
  /** How long the running load may yet stay silent; 0 without one. */
  patienceLeft(): number;
  /** What the running load brings is no longer wanted. */
  abandon(): void;
}

/** Years of workouts take longer to arrive than any time limit allows, and a second load would only slow the first. */
export function createSingleLoad(
  dataStore: Pick<DataStore, 'load'>,
  report: (progress: LoadProgress) => void,
): SingleLoad {
  let flight: { result: Promise<LoadResult>; abort: AbortController } | null = null;
  let heardAt = 0;

  const patienceLeft = () => (flight ? Math.max(0, heardAt + STATE_LOAD_TIMEOUT_MS - Date.now()) : 0);

  function run(): Promise<LoadResult> {
    if (flight && patienceLeft() > 0) return flight.result;
    flight?.abort.abort();
    const abort = new AbortController();
    let bytes = 0;
    let reportedAt = 0;
    function onProgress(more: number): void {
      if (abort.signal.aborted) return;
      heardAt = Date.now();
      bytes += more;
      if (heardAt - reportedAt < REPORT_INTERVAL_MS) return;
      reportedAt = heardAt;
      report({ bytes, at: heardAt });
    }
    heardAt = Date.now();
    const result = loadAsResult(() => dataStore.load(abort.signal, onProgress)).finally(() => {
      if (!abort.signal.aborted) flight = null;
    });
    flight = { result, abort };
    return result;
  }

  function abandon(): void {
    flight?.abort.abort();
    flight = null;
  }

  return { run, patienceLeft, abandon };
}
