/*
 * Covers the review of a finished workout and neighbouring rules for copying workouts, counting
 * streaks and ordering the history. The trainings are built in order as se1, se2 and so on unless
 * a case names its session, so a later one is read against those before it. Expected values are
 * written out as plain numbers, which also catches remainders of floating point arithmetic.
 */
import { expect, it } from 'vitest';
import { ASSISTED_EXERCISE_IDS } from '@/model/progress/assistedExercises';
import { mergedHistoryOrder } from '@/model/sessions/historyOrder';
import { clientRecentRecord } from '@/model/sessions/recentRecord';
import { aSession } from '@/model/testing/samples';
import { afterTrainings } from '@/model/testing/trainings';
import { emptyClientWorkout } from '@/model/workouts/client/composeClientWorkout';
import {
  newestCopyCandidates,
  plansFromLoggedSets,
  plansOfSession,
  previousWorkoutSession,
} from '@/model/workouts/plan/planSources';
import { buildWorkoutReview } from './workoutReview';

// 52.6 − 50.3 and 52.6 × 12 are not exact in floating point, so 2.3 and 631.2 hold only with
// rounding. The hint adds 2.5 to the last weight and gives 55.1.
it('reads a workout against the one before it, without remainders of calculation', () => {
  const state = afterTrainings(
    { sets: [{ weight: 50.3 }] },
    { sets: [{ weight: 52.6, reps: 12, effort: 1, recordedBy: 'client' }] },
  );
  expect(buildWorkoutReview(state, 'se2')).toMatchObject({
    totalVolume: 631.2,
    progress: [{ weightDelta: 2.3, repsDelta: 2 }],
    difficultExercises: [],
    nextWorkoutHints: [{ action: 'increaseWeight', suggestedWeight: 55.1 }],
    clientMarked: [{ count: 1, total: 1 }],
  });
});

// Half of the sets at effort 3 is enough, so 2 of 4 count and 1 of 3 does not. A technique issue
// counts in any set, but it leads to a recommended reduction only in the last one, on which the
// decision rests.
it.each([
  [[{ effort: 3 }, { effort: 3 }, {}, {}], [['highEffort']]],
  [[{ effort: 3 }, {}, {}], []],
  [[{ techniqueStatus: 'issue' }, {}], [['techniqueIssue']]],
  [[{}, { techniqueStatus: 'issue' }], [['techniqueIssue', 'reduceRecommended']]],
] as const)('the sets %j need attention for %j', (sets, reasons) => {
  const review = buildWorkoutReview(afterTrainings({ sets }), 'se1');
  expect(review?.difficultExercises.map((exercise) => exercise.reasons)).toEqual(reasons);
});

// On such a machine a larger number means more help. From 20 to 25 at 8 repetitions is therefore
// no progress, and from 25 to 30 only the ninth repetition counts, with the weight difference left
// null.
it('neither advises nor praises more help on an assisted machine', () => {
  const [exerciseId = ''] = ASSISTED_EXERCISE_IDS;
  const training = (weight: number, reps: number) =>
    ({ execution: { exerciseId }, sets: [{ weight, reps, effort: 1 }] }) as const;
  const state = afterTrainings(training(20, 8), training(25, 8), training(30, 9));
  expect(buildWorkoutReview(state, 'se2')).toMatchObject({ nextWorkoutHints: [], progress: [] });
  expect(buildWorkoutReview(state, 'se3')?.progress).toMatchObject([{ weightDelta: null, repsDelta: 1 }]);
});

it('plans again what was done, else what was planned', () => {
  const plan = { sets: [{ reps: 0, cardio: { level: 5 } }] };
  // se1 has one set done and one skipped, se2 has only a skipped set, and se3 belongs to another
  // client.
  const state = afterTrainings(
    { sets: [{ weight: 40 }, { completionStatus: 'skipped' }], execution: { plan } },
    { sets: [{ completionStatus: 'skipped' }], execution: { plan } },
    { sets: [{}], session: { clientId: 'c2' } },
  );
  const today = aSession({ id: 'today', date: '2026-03-20' });
  // The skipped set is left out of the copy and the done one replaces the plan. With nothing done,
  // as in se2, the plan itself is copied.
  expect(plansOfSession(state, 'se1')).toEqual([{ exerciseId: 'e1', plan: { sets: [{ reps: 10, weight: 40 }] } }]);
  expect(plansOfSession(state, 'se2')).toEqual([{ exerciseId: 'e1', plan }]);
  // se2 is more recent, but nothing was done in it, so se1 is the previous workout.
  expect(previousWorkoutSession(state, today)?.id).toBe('se1');
  expect(newestCopyCandidates(state, today).map(({ id }) => id)).toEqual(['se2', 'se3']);
});

// A cardio set ticked off without values keeps its place as an empty cardio object and does not
// turn into a set of zero repetitions.
it('repeats cardio too, also what was ticked off without a number', () => {
  const done = { reps: 0, cardio: { durationSec: 45 } };
  expect(plansFromLoggedSets(afterTrainings({ sets: [done, { reps: 0 }] }), 'se1')).toEqual([
    { exerciseId: 'e1', plan: { sets: [done, { reps: 0, cardio: {} }] } },
  ]);
});

it('copies a workout that is still running with the sets to come, as they are offered by now', () => {
  const plan = { sets: Array(3).fill({ reps: 10, weight: 40 }) };
  const session = { id: 'now', status: 'planned' } as const;
  // Both trainings share the session 'now': one exercise is begun with a set heavier than planned,
  // the other is untouched.
  const state = afterTrainings(
    { session, sets: [{ reps: 8, weight: 45 }], execution: { plan } },
    { session, sets: [], execution: { exerciseId: 'e2', plan } },
  );
  // The sets still to come take the weight just lifted, 45 instead of 40, but keep the 10 planned
  // repetitions.
  const offered = { reps: 10, weight: 45 };
  expect(plansOfSession(state, 'now')).toEqual([
    { exerciseId: 'e1', plan: { sets: [{ reps: 8, weight: 45 }, offered, offered] } },
    { exerciseId: 'e2', plan },
  ]);
});

it('a cancelled session ends a streak, and one left planned does not', () => {
  const sessions = (['done', 'cancelled', 'done', 'planned', 'solo'] as const).map((status, index) =>
    aSession({ id: `se${index}`, date: `2026-03-0${index + 1}`, status }),
  );
  // Counting back from 5 March, solo and done make 2, the planned session between them is passed
  // over, and the cancelled one stops the count. Seen from 2 March the cancelled session comes
  // first, so the streak is 0 although the last held date is still the day before.
  expect(clientRecentRecord(sessions, 'c1', '2026-03-05')).toEqual({ streak: 2, lastHeldDate: '2026-03-05' });
  expect(clientRecentRecord(sessions, 'c1', '2026-03-02')).toEqual({ streak: 0, lastHeldDate: '2026-03-01' });
});

it("a history lists the past backwards, today's own workout first, and then what is to come", () => {
  const sessions = ['09:00', '18:00', '20:00'].map((time) => aSession({ id: time, time }));
  // Its time lies an hour after the 'now' of the test, yet it is sorted with the past because it
  // is already done.
  sessions.push(aSession({ id: 'held early', time: '13:00', status: 'done' }));
  const own = ['2026-03-05', '2026-03-06'].map((date) => emptyClientWorkout(date, 'c1', date));
  // Months count from 0 in Date, so this is noon on 5 March. The session at 09:00 has passed by
  // the clock but was not held, and it stays among those to come, which run forwards.
  const items = mergedHistoryOrder(sessions, own, new Date(2026, 2, 5, 12));
  expect(items.map((item) => (item.kind === 'own' ? item.workout : item.session).id)).toEqual([
    '2026-03-05',
    'held early',
    '09:00',
    '18:00',
    '20:00',
    '2026-03-06',
  ]);
});
