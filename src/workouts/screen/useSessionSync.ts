import { usePoll } from '@/core/polling/usePoll';
import { useWorkoutActions } from '@/state/CoachWorkoutScope';

const SESSION_ROWS_POLL_MS = 3000;

/** Keeps a session that the coach looks at up to date with its client's phone and with his own other devices. */
export function useSessionSync(sessionId: string): void {
  const { refreshClientFacts, refreshCoachRows } = useWorkoutActions();
  usePoll(() => Promise.all([refreshClientFacts(sessionId), refreshCoachRows(sessionId)]), SESSION_ROWS_POLL_MS);
}

/** Before the workout: it may have begun on another device, which must not be planned and begun again. */
export function useOtherDevices(sessionId: string, enabled: boolean): void {
  const { refreshCoachRows } = useWorkoutActions();
  usePoll(() => refreshCoachRows(sessionId), SESSION_ROWS_POLL_MS, enabled);
}
