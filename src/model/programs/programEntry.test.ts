/*
 * Checks the line that describes an exercise in a program, and what editing does to an entry with
 * and without a plan.
 */
import { expect, it } from 'vitest';
import { anEntry } from '@/model/testing/samples';
import { editedProgramEntry, programEntryLine } from './programEntry';

const LIGHT = { reps: 10, weight: 62.5 };
const HEAVY = { reps: 8, weight: 70 };

// Equal sets are shortened to «3 × 10», different ones are written out one by one. A rest of 0 is
// still shown.
it.each([
  [{ weight: 62.5, plan: { sets: [LIGHT, LIGHT, LIGHT] } }, '3 × 10 · 62,5 кг · отдых\u00a090с'],
  [{ plan: { sets: [LIGHT, HEAVY] }, note: 'Медленно' }, '62,5 × 10 · 70 × 8 · отдых\u00a090с · Медленно'],
  [{ plan: { sets: [{ reps: 0, cardio: {} }] }, restSec: 0 }, 'кардио · отдых\u00a00с'],
])('%j reads "%s"', (fields, line) => {
  expect(programEntryLine(anEntry(fields))).toBe(line);
});

it('an entry without a plan keeps its range until a set is changed', () => {
  const old = anEntry({ reps: '8-12', weight: 40 });
  const edit = { restSec: 60, note: ' Пауза ' };
  expect(editedProgramEntry(old, { ...edit, changedPlan: null })).toStrictEqual({ ...old, restSec: 60, note: 'Пауза' });

  const changed = editedProgramEntry(old, { ...edit, changedPlan: { sets: [{ reps: 6 }, HEAVY] } });
  expect(changed).toMatchObject({ sets: 2, reps: '6-8', plan: { sets: [{ reps: 6 }, HEAVY] } });
  // The old 40 kg mustn't stay beside the new sets, of which one has no weight and the other has
  // 70.
  expect(changed).not.toHaveProperty('weight');
});
