/*
 * Times the model's heavier calculations right after the document has changed, when remembered
 * answers no longer apply. One store serves all the measurements, so the sessions, charges and
 * sets that one adds are still there for the next. Each run prepares its change first and hands
 * back the read as a function.
 */
import { addDays } from '@/core/dates/localDate';
import { createId } from '@/core/ids/createId';
import { computeSessionDeduction } from '@/model/money/charges/sessionDeduction';
import type { Session } from '@/model/records/session';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import { stampNow } from '@/state/actions/actionContext';
import { inTurn } from '../../seed/document/chance';
import { frameTable } from '../frameTable';
import type { Section } from '../section';
import { timeRuns } from '../timing';
import { benchStore, comingSessions, nextSetOf, openingActions } from './benchStore';
import { readAdvice, readClientList, readDaySlots, readMoney, readMonth, readRecords } from './screenReads';

const RUNS = 21;

export const rules: Section = {
  name: 'rules',
  title: 'the first call after a change, each run for another client or day',
  run(subject) {
    const { getState, dispatch } = benchStore(subject.document());
    // Picked once, before anything is dispatched, so each measurement goes through the same list.
    const sessions = comingSessions(getState(), subject.today);
    const table = frameTable();

    /** Before every run a session, the log and the sets change, so that no index or answer is up to date. */
    function measure(name: string, read: (session: Session) => unknown): void {
      const timing = timeRuns(RUNS, (run) => {
        const session = inTurn(sessions, run);
        const isOpen = executionsOfSession(getState().exerciseExecutions, session.id).length > 0;
        // The set added below belongs to the session's first exercise, so the workout must have
        // been opened. Later measurements come back to sessions that are open already, and opening
        // those again would add their exercises twice.
        if (!isOpen) dispatch(...openingActions(getState(), session));
        const past: Session = { ...session, id: createId('se'), date: addDays(subject.today, -1), status: 'done' };
        // The rest of the result goes into the `ADD_SESSION` action beside the payload, so the
        // held session and its charge arrive in one step.
        const { enrichedSession, ...charge } = computeSessionDeduction(past, getState(), stampNow());
        // Both payloads are worked out from the state before this dispatch, and the two actions
        // change the store once.
        dispatch(
          { type: 'ADD_WORKOUT_SET', payload: nextSetOf(getState(), session.id) },
          { type: 'ADD_SESSION', payload: enrichedSession, ...charge },
        );
        return () => read(session);
      });
      table.row(name, timing);
    }

    measure('the day’s slots', ({ date }) => readDaySlots(getState(), date, subject));
    measure('the states of a month’s days', () => readMonth(getState(), subject));
    measure('a client’s money: balance and all moves', ({ clientId }) => readMoney(getState(), clientId, subject));
    measure('all clients: balance, last and next session', () => readClientList(getState(), subject));
    measure('next-set advice for a whole workout', (session) => readAdvice(getState(), session));
    // A new list of exercises makes the rules forget what they remember of each workout.
    measure('a client’s records, from nothing', ({ clientId }) =>
      readRecords({ ...getState(), exercises: [...getState().exercises] }, clientId, subject),
    );
    return table.misses;
  },
};
