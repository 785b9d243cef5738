/*
 * Checks the brief together with the real attention queue, so a change in a signal's kind or
 * priority can show up here too. Each test builds a small state from samples, and `briefOf` turns
 * it into a queue and then into the brief for one day of March 2026. The first test covers choice,
 * order and limit, the second the load advice.
 */
import { expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import type { Effort } from '@/model/records/workout';
import { aClient, aContract, anExercise, aSession, aState } from '@/model/testing/samples';
import { afterTrainings } from '@/model/testing/trainings';
import { buildAttentionQueue } from './attentionQueue';
import { buildCoachBrief } from './coachBrief';

/**
 * Month 2 is March, as `Date` counts months from zero. Both calls must mean the same day: 5 gives
 * six in the morning of 5 March and the text "2026-03-05".
 */
function briefOf(state: AppState, day: number) {
  const queue = buildAttentionQueue(state, new Date(2026, 2, day, 6));
  return buildCoachBrief(state, queue, `2026-03-${String(day).padStart(2, '0')}`);
}

// "large" trains at 12:00 and 14:00 and is advised once, at "se2". His 5000 is just enough for a
// high priority, while 4999 stays medium. "late" owes too, but comes fourth and is cut off.
it('advises three of the clients of the day, once each, the pressing matters first', () => {
  const ids = ['small', 'ending', 'large', 'late'];
  const state = aState({
    clients: ids.map((id) => aClient({ id, joinedAt: '2026-03-01' })),
    sessions: [...ids, 'large'].map((clientId, i) => aSession({ id: `se${i}`, clientId, time: `1${i}:00` })),
    activeContracts: [
      aContract({ id: 'a', clientId: 'small', priceSnapshot: 4999 }),
      aContract({ id: 'b', clientId: 'ending', priceSnapshot: 0, sessionsLeft: 2 }),
      aContract({ id: 'c', clientId: 'large', priceSnapshot: 5000, sessionsLeft: 1 }),
      aContract({ id: 'd', clientId: 'late', priceSnapshot: 100 }),
    ],
  });
  expect(briefOf(state, 5).map(({ id, sessionId, priority }) => [id, sessionId, priority])).toEqual([
    ['debt:large', 'se2', 'high'],
    ['package_renewal:ending', 'se1', 'high'],
    ['debt:small', 'se0', 'medium'],
  ]);
});

it('advises a change of the load when the same weight has become easier, unless the exercise was skipped', () => {
  const lifted = (effort: Effort) => ({ sets: [{ weight: 80, effort }] });
  const easier = [lifted(3), lifted(2), lifted(1)];
  const around = { clients: [aClient()], exercises: [anExercise()] };
  expect(briefOf({ ...afterTrainings(...easier), ...around }, 20)).toMatchObject([
    {
      title: 'Повысить нагрузку',
      detail: 'Жим лёжа: Повышение рекомендовано 2 тренировки подряд',
      actionType: 'start_workout',
    },
  ]);
  // The skipped exercise is in the newest workout, and only that workout is searched, so the
  // earlier progress is not advised either.
  const skipped = { ...lifted(1), execution: { skippedReason: 'client' } };
  expect(briefOf({ ...afterTrainings(...easier, skipped), ...around }, 20)).toEqual([]);
});
