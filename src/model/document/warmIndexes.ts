import { sessionChatMessages } from '@/model/chat/chatMessages';
import { sessionsOfContract } from '@/model/money/contracts/contractIndex';
import { eventsOfContract, eventsOfSession } from '@/model/money/contracts/deductedUnits';
import { collectExercisePerformances } from '@/model/progress/performances';
import type { AppState } from '@/model/records/appState';
import type { LocalDate } from '@/model/records/values';
import { sessionsByClient, sessionsByDate, sessionsOnDate } from '@/model/sessions/sessionIndex';
import { byId } from '@/model/slices/sliceIndex';
import {
  executionsByIdEnding,
  executionsBySession,
  setsByIdEnding,
  setsBySession,
} from '@/model/workouts/workoutIndex';

/**
 * Builds the indexes of a document's long slices, a few milliseconds at each step. After a load that is a fifth of a
 * second of work; for every later version of the document the indexes are derived from these.
 */
export function* warmIndexes(state: AppState, today: LocalDate): Generator<void> {
  const { sessions, contractEvents, workoutSets, exerciseExecutions } = state;
  // In the order in which a coach comes to need them: the day, the money, a workout, its corrections.
  yield* sessionsByDate.warm(sessions);
  yield* sessionsByClient.warm(sessions);
  for (const lookUp of [
    () => byId(sessions),
    () => sessionsOfContract(sessions, ''),
    () => eventsOfContract(contractEvents, ''),
    () => eventsOfSession(contractEvents, ''),
    () => sessionChatMessages(state.workoutMessages, { id: '', clientId: '' }),
  ]) {
    lookUp();
    yield;
  }
  yield* setsBySession.warm(workoutSets);
  yield* executionsBySession.warm(exerciseExecutions);
  // Opening a workout reads all of the client's history for his records, which is then remembered.
  for (const { clientId, status } of sessionsOnDate(sessions, today)) {
    if (status !== 'planned') continue;
    collectExercisePerformances({ ...state, clientId, today });
    yield;
  }
  yield* setsByIdEnding.warm(workoutSets);
  yield* executionsByIdEnding.warm(exerciseExecutions);
}
