/*
 * Checks which sessions the warning counts when program days are about to lose their exercises.
 */
import { expect, it } from 'vitest';
import { anEntry, anExecution, aSession } from '@/model/testing/samples';
import { lostSessionPlansText } from './lostSessionPlans';

it('counts the booked sessions that have their exercises from the day alone', () => {
  const day = { id: 'd1', name: 'День 1', exercises: [anEntry()] };
  const sessions = [
    aSession({ id: 'booked', dayId: 'd1' }),
    aSession({ id: 'held', dayId: 'd1', status: 'done' }),
    aSession({ id: 'other day', dayId: 'd2' }),
    aSession({ id: 'planned by hand', dayId: 'd1' }),
  ];
  // Sets planned for the session itself outlive the day, so this one isn't counted; with the held
  // one and the other day's out as well, one remains.
  const byHand = anExecution({ sessionId: 'planned by hand', plan: { sets: [{ reps: 8 }] } });
  const books = { sessions, exerciseExecutions: [byHand] };
  expect(lostSessionPlansText([day], books)).toContain(': 1.');
  // An empty day gave its sessions nothing, so nothing is lost.
  expect(lostSessionPlansText([{ ...day, exercises: [] }], books)).toBe('');
});
