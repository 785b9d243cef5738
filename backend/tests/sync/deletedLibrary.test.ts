/** One device deletes a program or an exercise that somebody else, unseen by it, comes to need. */
import { describe, expect, test, vi } from 'vitest';
import { createId, randomUuid } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { noRecordReferences } from '@/model/document/fileReferences';
import {
  aClient,
  aCoachWorkout,
  anEntry,
  anExecution,
  anExercise,
  aProgram,
  aSession,
  aState,
} from '@/model/testing/samples';
import { setUpApplication } from '../persistence/application';
import { storeRow } from '../support/everyTable';
import { coachWith, newDevice, onServer } from './devices';
import { BUILTIN_EXERCISE } from './everySlice';
import { launch, type Running } from './launch';

const app = setUpApplication();
const PHOTO = 'photo.jpg';

/** As the library does it: gives what removes the photo. */
function removeExercise({ removeExercise: remove, removeFilesWhenSaved }: Running, id: string) {
  const removePhoto = vi.fn();
  remove(id);
  // Called after the removal, so the photo's fate is decided on a state without the exercise. The
  // returned mock tells whether the photo would have been removed.
  removeFilesWhenSaved(noRecordReferences([PHOTO]), removePhoto);
  return removePhoto;
}

describe.each([
  ['is stale', false],
  ['is offline', true],
])('while a laptop %s', (_, offline) => {
  // Both devices start from the same account, and the laptop does not see what the phone or a
  // client does later. The program uses a built-in exercise; the coach's own one, with the photo,
  // is in nothing yet, so each test decides who comes to need it.
  async function twoDevices() {
    const [clientId, programId, dayId] = [createId('c'), createId('p'), createId('d')];
    const exercise = anExercise({ id: createId('e'), name: 'Тяга', photoPath: PHOTO });
    const entry = anEntry({ id: createId('pe'), exerciseId: BUILTIN_EXERCISE });
    const program = aProgram({
      id: programId,
      days: [{ id: dayId, name: 'Ноги', exercises: [entry] }],
      sale: { onSale: true, price: 900, text: '' },
    });
    const state = aState({ clients: [aClient({ id: clientId })], programs: [program], exercises: [exercise] });
    const { coach, device } = await coachWith(app.backend(), state);
    const laptop = await launch(device, { offline });
    const phone = await launch(newDevice(coach));
    // The row goes straight into the database, so neither device has heard of the purchase.
    const buy = () =>
      storeRow(app.backend(), 'program_purchases', {
        id: randomUuid(),
        coach_id: coach.id,
        client_id: toDbId(clientId),
        program_id: toDbId(programId),
        price: 900,
      });
    return { coach, laptop, phone, buy, program, clientId, programId, dayId, exerciseId: exercise.id };
  }

  test.each(['bought', 'given to a client', 'planned for a session'])(
    'a program that it deletes stays whole when it has been %s, and is no longer on sale',
    async (how) => {
      const { coach, laptop, phone, buy, program, clientId, programId, dayId } = await twoDevices();
      if (how === 'bought') await buy();
      else if (how === 'given to a client') phone.assignClientProgram(clientId, programId);
      else phone.addSession(aSession({ id: createId('se'), clientId, programId, dayId }));
      // The use is on the server before the laptop deletes, and the laptop's copy still shows a
      // program that nobody needs.
      await phone.saved();
      laptop.deleteProgram(programId);
      await laptop.saved();
      // The days and exercises must be as they were; of the sale, just the end of it is compared.
      const expected = { programs: [{ ...program, sale: { onSale: false } }] };
      expect(await onServer(coach)).toMatchObject(expected);
      expect(laptop.state()).toMatchObject(expected);
      // The laptop has to be told that its deletion did not hold, besides getting the program
      // back.
      expect(laptop.overtaken()).toMatchObject([{ deleted: true, record: { id: programId } }]);
    },
  );

  test('a program that the phone has deleted comes back whole when it adds an exercise', async () => {
    const { coach, laptop, phone, program, programId, dayId } = await twoDevices();
    phone.deleteProgram(programId);
    await phone.saved();
    const added = anEntry({ id: createId('pe'), exerciseId: BUILTIN_EXERCISE });
    // The edit names one day, but the phone's deletion has taken the whole program away. The
    // expected result therefore has the old exercises with the new one behind them, and the sale
    // as it was.
    laptop.addDayExercise(programId, dayId, added);
    await laptop.saved();
    const days = program.days.map((day) => ({ ...day, exercises: [...day.exercises, added] }));
    expect((await onServer(coach)).programs).toMatchObject([{ ...program, days }]);
  });

  test('a program that the phone has deleted comes back whole when it plans a session with it', async () => {
    const { coach, laptop, phone, program, programId, dayId, clientId } = await twoDevices();
    phone.deleteProgram(programId);
    await phone.saved();
    // Here the program itself is not edited, only used by a session. It comes back for that
    // session's sake and, unlike after an edit, is no longer on sale.
    laptop.addSession(aSession({ id: createId('se'), clientId, programId, dayId }));
    await laptop.saved();
    const sessions = [{ programId, dayId }];
    expect(await onServer(coach)).toMatchObject({ programs: [{ ...program, sale: { onSale: false } }], sessions });
  });

  test('the last day of a program that was bought stays, with its exercises', async () => {
    const { coach, laptop, buy, program, programId, dayId } = await twoDevices();
    await buy();
    // The day is the program's only one, so without it the buyer would have nothing left. The
    // refusal has to show on the server and on the laptop that deleted it.
    laptop.deleteDay(programId, dayId);
    await laptop.saved();
    for (const state of [await onServer(coach), laptop.state()]) expect(state.programs).toMatchObject([program]);
  });

  test.each<[string, (device: Running, made: Awaited<ReturnType<typeof twoDevices>>) => void]>([
    [
      'a program',
      ({ addDayExercise }, { programId, dayId, exerciseId }) =>
        addDayExercise(programId, dayId, anEntry({ id: createId('pe'), exerciseId })),
    ],
    [
      'a workout',
      ({ addSession, addExerciseExecution }, { clientId, exerciseId }) => {
        // The execution points to the session by its id, so the session is added first.
        const session = aSession({ id: createId('se'), clientId });
        addSession(session);
        addExerciseExecution(anExecution({ id: createId('ee'), sessionId: session.id, exerciseId }));
      },
    ],
    [
      'his own workout',
      ({ saveCoachWorkout }, { exerciseId }) => {
        // The workout's own id stands as the session id of its executions, which ties the two
        // together.
        const id = createId('cw');
        const executions = [anExecution({ id: createId('ee'), sessionId: id, exerciseId })];
        saveCoachWorkout(aCoachWorkout({ id, executions }));
      },
    ],
  ])(
    'an exercise that it deletes is only hidden, when the coach has put it into %s, before or after',
    async (_, uses) => {
      // Both orders count. With the phone first, the laptop deletes something already in use; with
      // the laptop first, the deletion is there before the use arrives and has to be turned into
      // hiding.
      for (const first of ['phone', 'laptop'] as const) {
        const made = await twoDevices();
        const { coach, laptop, phone, exerciseId } = made;
        // Both changes are made before either save is awaited, so neither device acts on the
        // other's news. A fresh account for each round keeps the first from helping the second.
        uses(phone, made);
        const removePhoto = removeExercise(laptop, exerciseId);
        const devices = { phone, laptop };
        await devices[first].saved();
        await laptop.saved();
        await phone.saved();
        const expected = expect.objectContaining({ id: exerciseId, name: 'Тяга', hidden: true });
        expect((await onServer(coach)).exercises).toContainEqual(expected);
        // When the laptop saves first, it cannot yet know of the phone's use. So its own list and
        // the photo are checked in the other order alone, and here the server's record is enough.
        if (first === 'laptop') continue;
        expect(laptop.state().exercises).toContainEqual(expected);
        // The hidden exercise still refers to its photo, so the file has to stay.
        expect(removePhoto).not.toHaveBeenCalled();
      }
    },
  );

  test('what nobody needs is deleted', async () => {
    const { coach, laptop, clientId, programId, dayId, exerciseId } = await twoDevices();
    // The exercise and the assignment hang on the program, and deleting that takes both uses away.
    // The order matters: removed before the program, the exercise would still be in use.
    laptop.addDayExercise(programId, dayId, anEntry({ id: createId('pe'), exerciseId }));
    laptop.assignClientProgram(clientId, programId);
    laptop.deleteProgram(programId);
    const removePhoto = removeExercise(laptop, exerciseId);
    await laptop.saved();
    const { programs, programAssignments, exercises } = await onServer(coach);
    expect([programs, programAssignments]).toEqual([[], []]);
    expect(exercises.map(({ id }) => id)).not.toContain(exerciseId);
    // The counterpart to the hidden exercise above: once the deletion is saved and nothing refers
    // to the photo, it is removed, and just once.
    expect(removePhoto).toHaveBeenCalledOnce();
  });
});
