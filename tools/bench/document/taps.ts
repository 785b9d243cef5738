/*
 * Times what happens between a coach's tap and the data for the next picture: the dispatch into a
 * store, and then the reads of the screen that is open. One store serves the whole section, so
 * each tap finds the document as the earlier ones left it, and their order is part of the
 * measurement. A tap is given as a function that prepares it for a session and returns the act
 * itself, followed by the read. The results go into a frame table, whose misses are what the
 * section returns.
 */
import { addDays } from '@/core/dates/localDate';
import { createId } from '@/core/ids/createId';
import { computeSessionDeduction, reverseAndRededuct } from '@/model/money/charges/sessionDeduction';
import type { Session } from '@/model/records/session';
import { heldSessionsNewestFirst } from '@/model/sessions/heldSessions';
import { findById } from '@/model/slices/listEdits';
import { aPayment } from '@/model/testing/samples';
import { coachWorkoutAsSession, mergeCoachWorkoutsIntoState } from '@/model/workouts/coach/coachWorkoutView';
import { setRowsOfSession } from '@/model/workouts/workoutIndex';
import { stampNow } from '@/state/actions/actionContext';
import { decidedUpdate } from '@/state/actions/sessionActions';
import type { AppAction } from '@/state/appReducer';
import { inTurn } from '../../seed/document/chance';
import { frameTable } from '../frameTable';
import type { Section } from '../section';
import { timeRuns } from '../timing';
import { benchStore, comingSessions, found, nextSetOf, openingActions } from './benchStore';
import { readClientList, readDay, readMoney, readWorkout } from './screenReads';

/**
 * Shared by all the taps on purpose: correcting and deleting work on the set that the same run of
 * an earlier tap recorded, so they must go over the same sessions.
 */
const RUNS = 21;

export const taps: Section = {
  name: 'taps',
  title: 'the action, the reducer, the indexes and what the open screen then reads; no drawing',
  run(subject) {
    const { today } = subject;
    const { getState, dispatch } = benchStore(subject.document());
    // Taken once, before the first tap. The list and its session objects do not follow later
    // changes in the store.
    const sessions = comingSessions(getState(), today);
    const table = frameTable();

    /** The taps build on each other, each run with another client. `prepare` gives the tap. */
    function tap(name: string, prepare: (session: Session) => () => void, read: (session: Session) => unknown): void {
      // Preparation is done before the inner function is returned, and that function holds only
      // the act and the read. The read comes second, so it sees the new state and pays for
      // whatever the act has made stale.
      const timing = timeRuns(RUNS, (run) => {
        const session = inTurn(sessions, run);
        const act = prepare(session);
        return () => {
          act();
          read(session);
        };
      });
      table.row(name, timing);
    }
    /** For a tap whose action is ready beforehand. */
    const sends = (actionFor: (session: Session) => AppAction) => (session: Session) => {
      // Built during preparation from the state of that moment, which keeps looking up sets and
      // making ids out of the tap itself.
      const action = actionFor(session);
      return () => dispatch(action);
    };

    // This read and the two below call `getState` when they run, not when they are defined.
    // Holding on to one state here would make them read the document from before the tap.
    const workout = (session: Session) => readWorkout(getState(), session, subject);
    const day = ({ date }: Session) => readDay(getState(), date, subject);
    const money = ({ clientId }: Session) => readMoney(getState(), clientId, subject);
    // Unlike `sends`, this computes the deduction as part of the tap, since charging belongs to
    // the cost of moving or finishing a session.
    const update = (session: Session) =>
      dispatch(decidedUpdate(computeSessionDeduction(session, getState(), stampNow())));
    const lastSet = ({ id }: Session) => found(setRowsOfSession(getState().workoutSets, id).at(-1));
    // The newest held session that is more than a week old. The comparison is strict: if today is
    // 15 March, a session on 8 March is passed over and one on 7 March is accepted. Each client
    // used here needs such a session.
    const lastHeld = ({ clientId }: Session) =>
      found(heldSessionsNewestFirst(getState().sessions, clientId).find(({ date }) => date < addDays(today, -7)));

    // Has to come first, as the later taps read the same clients' histories again. The opening
    // actions are worked out inside the tap and dispatched in one call.
    tap(
      'open a workout, the client’s history not yet read',
      (session) => () => dispatch(...openingActions(getState(), session)),
      workout,
    );
    tap(
      'record a set',
      sends(({ id }) => ({ type: 'ADD_WORKOUT_SET', payload: nextSetOf(getState(), id) })),
      workout,
    );
    // Relies on the tap before it: the last set of the session is the one just recorded.
    tap(
      'correct it',
      sends((it) => ({ type: 'UPDATE_WORKOUT_SET', payload: { ...lastSet(it), reps: 11 } })),
      workout,
    );
    // Takes away the same set again, so the next tap numbers its set from the rows that are left.
    tap(
      'delete it',
      sends((it) => ({ type: 'DELETE_WORKOUT_SET', payload: lastSet(it) })),
      workout,
    );
    tap(
      'a poll brings the client’s mark',
      sends(({ id: sessionId }) => {
        const workoutSets = [{ ...nextSetOf(getState(), sessionId), recordedBy: 'client' as const }];
        return { type: 'MERGE_CLIENT_FACTS', payload: { sessionId, exerciseExecutions: [], workoutSets } };
      }),
      workout,
    );
    // The edited set is in an old workout, but the read is that of the open one, whose advice and
    // records draw on this history.
    tap(
      'correct a set of an old workout',
      sends((it) => ({ type: 'UPDATE_WORKOUT_SET', payload: { ...lastSet(lastHeld(it)), reps: 31 } })),
      workout,
    );
    tap('move a session; the day', (session) => () => update({ ...session, time: '05:00' }), day);
    // The spread starts from the session as it was at the beginning, so the object handed over has
    // the original time again and not the 05:00 of the tap before. The read covers all clients,
    // whichever of them was charged.
    tap(
      'finish a workout and charge it; the list of clients',
      (session) => () => update({ ...session, status: 'done' }),
      () => readClientList(getState(), subject),
    );
    tap(
      'plan a session; the day',
      sends((session) => ({ type: 'ADD_SESSION', payload: { ...session, id: createId('se'), time: '04:00' } })),
      day,
    );
    tap(
      'take a payment; the client’s money',
      sends(({ clientId }) => ({ type: 'ADD_PAYMENT', payload: aPayment({ id: createId('pay'), clientId }) })),
      money,
    );
    // Only the search for the old session is prepared. The reversal and the new deduction are
    // computed in the tap, from the state at that moment. The day that is read afterwards is the
    // open session's, not the deleted one's.
    tap(
      'delete a held session; the day',
      (session) => {
        const { id } = lastHeld(session);
        return () =>
          dispatch({ type: 'DELETE_SESSION', payload: { id }, ...reverseAndRededuct(id, getState(), stampNow()) });
      },
      (session) => [day(session), setRowsOfSession(getState().workoutSets, session.id)],
    );

    // Looked up once, so each run adds its set to the same workout, which grows as the runs go on.
    const { id } = found(getState().coachWorkouts.find(({ status }) => status === 'planned'));
    // The coach's own workouts lie in a slice of their own. Merging them into the state lets the
    // helpers for client sessions find their sets, and the merge is done anew at each call, so its
    // cost counts in the read.
    const view = () => mergeCoachWorkoutsIntoState(getState());
    tap(
      'record a set of his own workout',
      sends(() => ({
        type: 'COACH_WORKOUT_ENGINE',
        payload: { id, action: { type: 'ADD_WORKOUT_SET', payload: nextSetOf(view(), id) } },
      })),
      () => readWorkout(view(), coachWorkoutAsSession(found(findById(getState().coachWorkouts, id))), subject),
    );
    return table.misses;
  },
};
