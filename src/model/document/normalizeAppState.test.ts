/*
 * Runs stored documents through the same path as a load: JSON text, the shape check, the filling
 * in of session ids, then `normalizeAppState`. The table pairs odd slices with the slices expected
 * after repair, and everything else must equal the sample state. Two further tests cover a second
 * run and the one kind of damage that is refused.
 */
import { expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { aClient, anEntry, anExercise, aProgram, aSession, aSet, aState } from '@/model/testing/samples';
import { createDemoAppState } from './demoState';
import { normalizeAppState } from './normalizeAppState';
import { ensureSessionIds, isAppStateShape } from './storedDocument';

/** A document as it is read from storage: the fields are whatever the text says. */
function read(slices: object) {
  // The trip through JSON drops fields that are undefined, so `equipment: undefined` in the odd
  // exercise arrives as a missing field. The given slices replace the empty lists before them.
  const stored: unknown = JSON.parse(
    JSON.stringify({ clients: [], exercises: [], programs: [], notes: [], sessions: [], ...slices }),
  );
  if (!isAppStateShape(stored)) throw new Error('not a document');
  // The fixed id makes the result predictable: the session whose id is a blank comes out as
  // `se-new`.
  return normalizeAppState(ensureSessionIds(stored, () => 'se-new'));
}

/**
 * Seven drops with 1 to 7 repetitions; the repair is expected to keep the first five, in order.
 */
const drops = Array.from({ length: 7 }, (_, n) => ({ reps: n + 1 }));

it.each<[string, object, Partial<AppState>]>([
  ['missing slices', {}, {}],
  [
    'a partial regulation',
    { regulation: { cancellationWindowHours: 12 } },
    { regulation: { ...defaultRegulation(), cancellationWindowHours: 12 } },
  ],
  [
    'an odd client',
    {
      clients: [
        {
          ...aClient(),
          status: 'x',
          gender: 'x',
          birthDate: '1990-3-01',
          selfWorkouts: false,
          healthNotes: ' ',
          payerClientId: 'c1',
          guardianView: true,
        },
      ],
    },
    { clients: [aClient()] },
  ],
  [
    'an odd exercise',
    { exercises: [{ ...anExercise(), equipment: undefined, source: 'x', videoUrl: '', rating: 5 }] },
    { exercises: [anExercise({ equipment: 'Без оборудования' })] },
  ],
  [
    'an odd program',
    {
      programs: [
        {
          ...aProgram(),
          sale: { onSale: true, price: 9.5 },
          days: [{ id: 'd', name: '', exercises: [anEntry({ plan: { sets: [{ reps: 0 }] } })] }],
        },
      ],
    },
    { programs: [aProgram({ days: [{ id: 'd', name: '', exercises: [anEntry()] }] })] },
  ],
  [
    'odd sessions, keeping null apart from absent',
    {
      sessions: [{ ...aSession({ status: 'done', contractId: null }), durationHours: 3 }, aSession({ id: ' ' })],
      activeWorkoutSessionId: 'se1',
    },
    { sessions: [aSession({ status: 'done', contractId: null }), aSession({ id: 'se-new' })] },
  ],
  [
    'too many drops and none',
    { workoutSets: [aSet({ drops }), aSet({ drops: [] })] },
    { workoutSets: [aSet({ drops: drops.slice(0, 5) }), aSet()] },
  ],
])('repairs %s', (_, stored, repairedSlices) => {
  // The strict comparison tells an absent field from one that is undefined, so a repair has to
  // remove an odd optional field and not merely blank it.
  expect(read(stored)).toStrictEqual(aState(repairedSlices));
});

it('turns old balances into packages once, and then finds nothing to repair', () => {
  const first = normalizeAppState(createDemoAppState());
  expect(first.activeContracts.map(({ id, sessionsLeft, createdAt }) => [id, sessionsLeft, createdAt])).toEqual([
    ['legacy-c1', 8, '2026-02-10T00:00:00.000Z'],
    ['legacy-c2', 2, '2026-03-02T00:00:00.000Z'],
    ['legacy-c3', 12, '2026-01-18T00:00:00.000Z'],
  ]);
  // The second run gets the packages that the first one made. Slices are compared by identity, and
  // the names of those that differ are listed, so a failure shows which slice was rebuilt.
  const second = normalizeAppState(first);
  expect(Object.keys(first).filter((slice) => Reflect.get(first, slice) !== Reflect.get(second, slice))).toEqual([]);
});

it("refuses damaged workouts of the coach's own", () => {
  expect(() => read({ coachWorkouts: {} })).toThrow('Повреждены данные личных тренировок.');
});
