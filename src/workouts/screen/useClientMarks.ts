import { usePoll } from '@/core/polling/usePoll';
import { useWorkoutActions } from '@/state/CoachWorkoutScope';

const CLIENT_FACTS_POLL_MS = 3000;

/** Keeps a session that the coach looks at up to date with what its client marks on his own phone. */
export function useClientMarks(sessionId: string): void {
  const { refreshClientFacts } = useWorkoutActions();
  usePoll(() => refreshClientFacts(sessionId), CLIENT_FACTS_POLL_MS);
}
