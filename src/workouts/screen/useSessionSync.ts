import { usePoll } from '@/core/polling/usePoll';
import { useWorkoutActions } from '@/state/CoachWorkoutScope';

const CLIENT_ROWS_POLL_MS = 3000;
/** A second device of the coach is rare, and asking for its rows takes more requests. */
const COACH_ROWS_POLL_MS = 15_000;

/** Keeps a session that the coach looks at up to date with its client's phone and with his own other devices. */
export function useSessionSync(sessionId: string): void {
  const { refreshClientFacts } = useWorkoutActions();
  usePoll(() => refreshClientFacts(sessionId), CLIENT_ROWS_POLL_MS);
  useOtherDevices(sessionId, true);
}

/** Before the workout too: it may have begun on another device, which must not be planned and begun again. */
export function useOtherDevices(sessionId: string, enabled: boolean): void {
  const { refreshCoachRows } = useWorkoutActions();
  usePoll(() => refreshCoachRows(sessionId), COACH_ROWS_POLL_MS, enabled);
}
