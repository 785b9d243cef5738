/*
 * Turns past sessions of one client into the coach's own workouts, copying executions and sets
 * under new ids. Sessions with recorded sets become finished workouts on their own dates, and the
 * latest of them serves once more as the plan for tomorrow, which has executions but no sets.
 * Sessions, executions and sets must be in the state before the call.
 */
import { defined } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import type { CoachWorkout } from '@/model/records/coachWorkout';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { executionOrderKey } from '@/model/workouts/order/orderKeys';
import { planFromWorkoutSets } from '@/model/workouts/sets/setPlans';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import { instantAt, type Scene } from './scene';

const LUNCH = '13:00';

/** He trains in his lunch break, by the workouts of his first male client. The next is tomorrow. */
export function coachWorkouts(scene: Scene, state: AppState): CoachWorkout[] {
  const { chance } = scene;
  const model = state.clients.find(({ gender }) => gender === 'male');
  const copied = sessionsOfClient(state.sessions, model?.id ?? '').filter(
    ({ id, date }) => date < scene.today && setRowsOfSession(state.workoutSets, id).length > 0,
  );
  // The date is kept beside the session because one session can stand here twice, under its own
  // date and under tomorrow's.
  const dated = copied.map((session) => ({ session, date: session.date }));
  const last = copied.at(-1);
  if (last) dated.push({ session: last, date: scene.day(1) });

  return dated.map(({ session, date }) => {
    const sessionId = chance.id('cw');
    // No entry is dated today: copied sessions lie before it and the added one after it, so this
    // check splits past from planned cleanly.
    const isDone = date < scene.today;
    const copiedSets = setRowsOfSession(state.workoutSets, session.id);
    const executions = executionsOfSession(state.exerciseExecutions, session.id).map((execution) => {
      const done = copiedSets.filter(({ exerciseId }) => exerciseId === execution.exerciseId);
      // A finished workout keeps the plan it was done by. For tomorrow the plan is made from the
      // sets the client recorded for that exercise.
      const plan = isDone ? execution.plan : planFromWorkoutSets(done, false);
      return defined({ ...execution, id: chance.id('ee'), sessionId, plan });
    });
    // Sets are spaced by a minute and a half after a two-minute start: the first ends at 13:02,
    // the fifth at 2 + 4 * 1.5 = 8 minutes past. The new sessionId must come after the spread, or
    // the set would still belong to the client's session.
    const sets = (isDone ? copiedSets : []).map((set, passed) => ({
      ...set,
      id: chance.id('ws'),
      sessionId,
      completedAt: instantAt(date, LUNCH, 2 + passed * 1.5),
    }));
    return {
      id: sessionId,
      programId: session.programId,
      dayId: session.dayId,
      date,
      time: LUNCH,
      status: isDone ? 'done' : 'planned',
      comment: '',
      sessionType: null,
      ...(isDone && { startedAt: instantAt(date, LUNCH), completedAt: instantAt(date, LUNCH, 55) }),
      executions,
      sets,
      exerciseOrder: executions.map(({ id }) => executionOrderKey(id)),
      overrides: [],
    };
  });
}
