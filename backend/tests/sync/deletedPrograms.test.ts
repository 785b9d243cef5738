/** One device deletes a program while somebody else, unseen by it, comes to need what goes with it. */
import { describe, expect, test } from 'vitest';
import { createId, randomUuid } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { aClient, anEntry, aProgram, aSession, aState } from '@/model/testing/samples';
import { setUpApplication } from '../persistence/application';
import { storeRow } from '../support/everyTable';
import { coachWith, newDevice, onServer } from './devices';
import { BUILTIN_EXERCISE } from './everySlice';
import { launch } from './launch';

/**
 * Taken as a function result: the tests ask for `app.backend()` inside their bodies, not while the
 * suites are being described.
 */
const app = setUpApplication();

// The flag goes straight to `launch`. A stale laptop has loaded the document and misses only what
// happens afterwards; an offline one starts from its own copy and reaches the server first in
// `saved`. Both must end in the same result.
describe.each([
  ['is stale', false],
  ['is offline', true],
])('while a laptop %s', (_, offline) => {
  // The laptop runs on the device that saved the document, so it has a copy to start from without
  // a line. The phone is a new device and has to load from the server. `buy` writes its row
  // straight into the database, past both pages, so neither has it in its state.
  async function twoDevices() {
    const [clientId, programId, dayId] = [createId('c'), createId('p'), createId('d')];
    const entry = anEntry({ id: createId('pe'), exerciseId: BUILTIN_EXERCISE });
    const program = aProgram({
      id: programId,
      days: [{ id: dayId, name: 'Ноги', exercises: [entry] }],
      sale: { onSale: true, price: 900, text: '' },
    });
    const state = aState({ clients: [aClient({ id: clientId })], programs: [program] });
    const { coach, device } = await coachWith(app.backend(), state);
    const laptop = await launch(device, { offline });
    const phone = await launch(newDevice(coach));
    const buy = () =>
      storeRow(app.backend(), 'program_purchases', {
        id: randomUuid(),
        coach_id: coach.id,
        client_id: toDbId(clientId),
        program_id: toDbId(programId),
        price: 900,
      });
    return { coach, laptop, phone, buy, program, clientId, programId, dayId };
  }

  test.each(['bought', 'given to a client', 'planned for a session'])(
    'a program that it deletes stays whole when it has been %s, and is no longer on sale',
    async (how) => {
      const { coach, laptop, phone, buy, program, clientId, programId, dayId } = await twoDevices();
      if (how === 'bought') await buy();
      else if (how === 'given to a client') phone.assignClientProgram(clientId, programId);
      else phone.addSession(aSession({ id: createId('se'), clientId, programId, dayId }));
      // The other side's need must be on the server before the laptop deletes; otherwise the
      // deletion would meet a program that nobody needs, as in the last test.
      await phone.saved();
      laptop.deleteProgram(programId);
      await laptop.saved();
      // `toMatchObject` compares only the fields given here, so the days and the exercises must be
      // as they were, while price and text beside `onSale` are left open.
      const expected = { programs: [{ ...program, sale: { onSale: false } }] };
      expect(await onServer(coach)).toMatchObject(expected);
      expect(laptop.state()).toMatchObject(expected);
      // The laptop must also learn that its deletion did not stand: the program is back in its
      // state, and the record is listed as overtaken.
      expect(laptop.overtaken()).toMatchObject([{ deleted: true, record: { id: programId } }]);
    },
  );

  test('the last day of a program that was bought stays, with its exercises', async () => {
    const { coach, laptop, buy, program, programId, dayId } = await twoDevices();
    await buy();
    laptop.deleteDay(programId, dayId);
    await laptop.saved();
    // An array in `toMatchObject` must have the same length, so this also rules out a second
    // program or a lost day.
    for (const state of [await onServer(coach), laptop.state()]) expect(state.programs).toMatchObject([program]);
  });

  test('a program that nobody needs is deleted', async () => {
    const { coach, laptop, clientId, programId } = await twoDevices();
    // Here the laptop itself made the assignment, so the deletion takes it along instead of being
    // held back by it.
    laptop.assignClientProgram(clientId, programId);
    laptop.deleteProgram(programId);
    await laptop.saved();
    expect(await onServer(coach)).toMatchObject({ programs: [], programAssignments: [] });
  });
});
