/*
 * Damages one sound document in different ways and checks what `withSoundRecords` reports. Records
 * that cannot be kept are counted as left out, odd fields as repaired. The sound document is both
 * the starting point and the result expected after a repair.
 */
import { expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import {
  aClient,
  aCoachWorkout,
  aContract,
  anEntry,
  anEvent,
  anExecution,
  aPayment,
  aProgram,
  aSession,
  aSet,
  aState,
} from '@/model/testing/samples';
import { withSoundRecords } from './soundRecords';

const AT = '2026-03-01T09:00:00.000Z';
/**
 * The reminder points at a session that is not there and still belongs to a sound document.
 * Numbers stand at several depths, down to drops and planned sets, for the test with quotes.
 */
const sound = aState({
  clients: [aClient()],
  sessions: [aSession()],
  workoutSets: [aSet()],
  activeContracts: [aContract()],
  contractEvents: [anEvent()],
  payments: [aPayment()],
  trainingReminders: [
    { id: 'tr1', sessionId: 'deleted', scope: 'session', type: 'once', text: 'Пульс', createdAt: AT },
  ],
  programs: [aProgram({ days: [{ id: 'd1', name: 'Ноги', exercises: [anEntry({ reps: '10' })] }] })],
  coachWorkouts: [
    aCoachWorkout({
      sets: [aSet({ weight: 62.5, drops: [{ reps: 6, weight: 40 }] })],
      executions: [anExecution({ plan: { sets: [{ reps: 8, weight: 60 }] } })],
    }),
  ],
});

/**
 * Matches a bare number that is the value of a field. Digits within dates and other texts are
 * skipped, because a quote follows the colon there.
 */
const NUMBERS = /(?<=":)-?\d+(?:\.\d+)?(?=[,}])/g;
const soundText = JSON.stringify(sound);

/** As it is read from storage: the fields are whatever the text says. */
function damaged(slices: object): AppState {
  // A given slice replaces the sound one as a whole; the others stay and may refer to records that
  // are now gone.
  return { ...sound, ...slices };
}

it('leaves a sound document alone', () => {
  const { document, leftOut, repaired } = withSoundRecords(sound);
  expect([leftOut, repaired]).toEqual([0, 0]);
  // Compares by identity, so even an equal copy of a slice would be listed.
  expect(Object.entries(document).filter(([slice, list]) => Reflect.get(sound, slice) !== list)).toEqual([]);
});

it.each<[string, object, number]>([
  ['a session without a date, with its sets', { sessions: [{ ...aSession(), date: undefined }] }, 2],
  ['a session on a day that does not exist', { sessions: [aSession({ date: '2026-02-30' })] }, 2],
  ['a session at no time of day', { sessions: [aSession({ time: '25:00' })] }, 2],
  ['a session of an unknown client', { sessions: [aSession({ clientId: 'stranger' })] }, 2],
  ['a client without an id, with all that is his', { clients: [{ ...aClient(), id: 7 }] }, 6],
  ['a payment without an amount', { payments: [{ ...aPayment(), amount: 'пятьсот' }] }, 1],
  ['a payment of an unclear amount', { payments: [{ ...aPayment(), amount: '25,000' }] }, 1],
  ['a charge of an unknown package', { contractEvents: [anEvent({ contractId: 'unknown' })] }, 1],
  ['what is no record', { payments: [null, 5, aPayment()] }, 2],
])('leaves out %s', (_, slices, leftOut) => {
  // The count includes records that fall with the one they belong to: a session takes its set
  // along, which makes 2.
  expect(withSoundRecords(damaged(slices)).leftOut).toBe(leftOut);
});

it.each<[string, object, number]>([
  ['a client', { clients: [{ ...aClient(), phone: null, tags: 'утро', status: 'x' }] }, 2],
  ['a session', { sessions: [{ ...aSession(), comment: [], planName: {}, completedExerciseIds: [1] }] }, 3],
  ['a set', { workoutSets: [{ ...aSet(), weight: 'сто', note: {} }] }, 2],
  [
    'each record: numbers in quotes',
    JSON.parse(soundText.replace(NUMBERS, '"$&"')),
    soundText.match(NUMBERS)?.length ?? 0,
  ],
  [
    'a program',
    {
      programs: [
        {
          ...sound.programs[0],
          days: [{ id: 'd1', name: 'Ноги', exercises: [null, { ...anEntry(), reps: 10, note: [] }] }],
        },
      ],
    },
    3,
  ],
])('repairs odd fields of %s', (_, slices, repaired) => {
  // The client counts 2 although three fields are odd: the null in `phone` is replaced without
  // being counted. In the program the null entry, the number 10 for `reps` and the list for `note`
  // make 3.
  expect(withSoundRecords(damaged(slices))).toEqual({ document: sound, leftOut: 0, repaired });
});
