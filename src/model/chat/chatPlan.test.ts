/*
 * Checks which numbers a coach's exercise card offers for a session: earlier results, the plan
 * made for the session itself, or the program's own sets. Each case builds the books from past
 * trainings plus a program with one day, then reads the rows for a session of that day. The last
 * cases cover cutting a description down to its first sentence.
 */
import { expect, it } from 'vitest';
import { anEntry, anExecution, anExercise, aProgram, aSession } from '@/model/testing/samples';
import { afterTrainings } from '@/model/testing/trainings';
import { chatPlanExercises, firstSentence } from './chatPlan';

it("a row has the last weight from before the session, not the session's own", () => {
  const books = {
    ...afterTrainings({ sets: [{ weight: 50 }] }, { sets: [{ weight: 55 }] }),
    exercises: [anExercise()],
    programs: [aProgram({ days: [{ id: 'd1', name: 'A', exercises: [anEntry({ weight: 40 })] }] })],
  };
  const weightsIn = (id: string, dayId = 'd1') =>
    chatPlanExercises(aSession({ id, programId: 'p1', dayId }), books).map(({ weight }) => weight);
  // The trainings were done with 50 and then 55. A new session gets 55, se2 must not see its own
  // 55 and gets 50, and the entry's 40 yields to both. A day that is not in the program gives no
  // rows.
  expect([weightsIn('today'), weightsIn('se2'), weightsIn('today', 'gone')]).toEqual([[55], [50], []]);
});

it("what the coach has planned for the session counts, else the program's own sets, in the rows of its day", () => {
  const sets = [
    { reps: 8, weight: 64 },
    { reps: 6, weight: 64 },
  ];
  const rising = [
    { reps: 12, weight: 20 },
    { reps: 10, weight: 25 },
  ];
  // Never done and not planned for the session, so its own sets are used. Their weights of 20 and
  // 25 differ, and the row therefore has no single weight.
  const unplanned = anEntry({ id: 'pe2', exerciseId: 'e2', plan: { sets: rising } });
  const books = {
    ...afterTrainings({ sets: [{ weight: 60 }] }),
    exercises: [anExercise()],
    programs: [aProgram({ days: [{ id: 'd1', name: 'A', exercises: [anEntry(), unplanned] }] })],
    exerciseExecutions: [
      anExecution({ sessionId: 'today', plan: { sets } }),
      anExecution({ id: 'ee9', sessionId: 'today', exerciseId: 'e3', plan: { sets } }),
    ],
  };
  // The planned 64 beats the 60 lifted last time. The plan for e3 adds no row, because the program
  // day decides which rows there are.
  expect(chatPlanExercises(aSession({ id: 'today', programId: 'p1', dayId: 'd1' }), books)).toMatchObject([
    { exerciseId: 'e1', sets: 2, reps: '8/6', weight: 64 },
    { exerciseId: 'e2', sets: 2, reps: '12/10', weight: null },
  ]);
});

it('a time that was held last time goes on, as in the plan that she quotes', () => {
  const books = {
    ...afterTrainings({ sets: [{ reps: 0, cardio: { durationSec: 45 } }] }),
    exercises: [anExercise()],
    programs: [aProgram({ days: [{ id: 'd1', name: 'A', exercises: [anEntry()] }] })],
  };
  // The one hold of 45 seconds is repeated for each of the entry's three sets.
  expect(chatPlanExercises(aSession({ id: 'today', programId: 'p1', dayId: 'd1' }), books)).toMatchObject([
    { reps: '45 с, 45 с, 45 с' },
  ]);
});

// The point in «2.5» ends nothing, as no space follows it, and a text without an end mark is
// returned whole.
it.each([
  [' Спина  прямая.\nКолени наружу.', 'Спина прямая.'],
  ['Вес 2.5 кг! Не больше', 'Вес 2.5 кг!'],
  ['без точки', 'без точки'],
])('the first sentence of %j', (text, sentence) => expect(firstSentence(text)).toBe(sentence));
