import { expect, it } from 'vitest';
import { anEntry, anExercise, aProgram, aSession } from '@/model/testing/samples';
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
  expect([weightsIn('today'), weightsIn('se2'), weightsIn('today', 'gone')]).toEqual([[55], [50], []]);
});

it.each([
  [' Спина  прямая.\nКолени наружу.', 'Спина прямая.'],
  ['Вес 2.5 кг! Не больше', 'Вес 2.5 кг!'],
  ['без точки', 'без точки'],
])('the first sentence of %j', (text, sentence) => expect(firstSentence(text)).toBe(sentence));
