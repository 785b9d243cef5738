/*
 * Checks which records block the time of an own workout, and how a session form becomes a workout.
 * The conflict cases put one kind of record at a time beside a short series and expect either the
 * message or null.
 */
import { expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import { aBookingRequest, aCoachWorkout, aSession, aSet, aState } from '@/model/testing/samples';
import { coachWorkoutConflictText, coachWorkoutFromSession } from './coachWorkoutPlanning';

const date = '2026-03-05';
const offer = (status: 'accepted' | 'countered') =>
  aBookingRequest({ status, counterDate: date, counterTime: '10:30' });

// A workout at ten lasts an hour, so a session at 11:00 only touches it, while one from 9:00
// lasting 1.5 hours runs until 10:30 and collides.
it.each<[string, Partial<AppState>, boolean]>([
  ['a session that begins as it ends', { sessions: [aSession({ time: '11:00' })] }, false],
  ['a session that reaches into it', { sessions: [aSession({ time: '09:00', durationHours: 1.5 })] }, true],
  ['an accepted counter-offer', { bookingRequests: [offer('accepted')] }, true],
  ['one that is only offered', { bookingRequests: [offer('countered')] }, false],
  ['another own workout', { coachWorkouts: [aCoachWorkout({ id: 'other', time: '10:00' })] }, true],
  [
    'itself, and what it replaces',
    { coachWorkouts: ['cw1', 'old'].map((id) => aCoachWorkout({ id, time: '10:00' })) },
    false,
  ],
])('an own workout at ten beside %s', (_, state, taken) => {
  // The first workout of the series is a day earlier and free, so the message must name the
  // second.
  const series = [aCoachWorkout({ id: 'cw0', date: '2026-03-04', time: '10:00' }), aCoachWorkout({ time: '10:00' })];
  expect(coachWorkoutConflictText(series, ['old'], aState(state))).toBe(
    taken ? `${date}, 10:00: время уже занято. Выберите другое время.` : null,
  );
});

it('an edit keeps the sets, and one hour removes the length', () => {
  const edited = aCoachWorkout({ durationHours: 2, sets: [aSet()] });
  // The session has no length, which must override the edited two hours instead of letting them
  // through.
  expect(coachWorkoutFromSession(aSession({ contractId: null }), 'cw1', edited)).toStrictEqual(
    aCoachWorkout({ time: '10:00', sets: [aSet()] }),
  );
});
