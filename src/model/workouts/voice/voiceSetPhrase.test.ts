/*
 * Checks the reading of spoken sets from phrase to label, with null for a refused phrase, and then
 * the plan that results from applying one.
 */
import { expect, it } from 'vitest';
import { applyVoicePhraseToPlan, parseVoiceSetPhrase, voicePhraseLabel } from './voiceSetPhrase';

it.each([
  ['Восемьдесят два с половиной на восемь', '82,5 кг × 8'],
  ['сто двадцать пять килограммов на двенадцать повторений', '125 кг × 12'],
  ['сто десять на 5', '110 кг × 5'],
  ['двадцать двенадцать на пять', '12 кг × 5'],
  ['82,5 кг на 8 раз.', '82,5 кг × 8'],
  ['Ещё 4 подхода по 10', '4 подхода по 10 повт.'],
  ['поставь три подхода с весом 40', '3 подхода по 40 кг'],
  ['Ещё три подхода по сорок килограммов.', '3 подхода по 40 кг'],
  ['3 подхода на 80 кг на 10', '3 подхода по 80 кг × 10'],
  ['добавь 5 кг', null],
  ['1000 на 5', null],
  ['80 на 0', null],
  ['80 на 8,5', null],
  ['21 подход', null],
])('«%s» is %s', (spoken, label) => {
  const phrase = parseVoiceSetPhrase(spoken);
  expect(phrase && voicePhraseLabel(phrase)).toBe(label);
});

// In the last row the plan has three sets and the phrase goes to index 4. The gap at index 3
// repeats the last planned set, 3, and the phrase names only a weight, so its repetitions come
// from the current set, 9.
it.each([
  [1, { reps: 5 }, [1, 5, 3]],
  [1, { reps: 5, sets: 3 }, [1, 5, 5, 5]],
  [4, { weight: 20 }, [1, 2, 3, 3, 9]],
])('at set %i the phrase %o leaves the repetitions %o', (index, phrase, reps) => {
  const plan = { sets: [{ reps: 1 }, { reps: 2 }, { reps: 3 }] };
  expect(applyVoicePhraseToPlan(plan, index, phrase, { reps: 9 }).sets.map((set) => set.reps)).toEqual(reps);
});
