/*
 * Proves that no field of the application's state is lost on its way through saving. Two sample
 * states, one after the other, are edited into a page and saved, and the resulting document then
 * has to come back equal in three ways: by reloading, on another device, and with that device
 * started offline from its copy. The whole run is repeated for each form that the offline copy can
 * take. Slices that do not travel with the ordinary save are written through their own actions in
 * between.
 */
import type { Page } from 'playwright-core';
import { describe, expect, test } from 'vitest';
import type { AppState } from '@/model/records/appState';
import { COLLECTION_NAMES, COLLECTIONS } from '@/persistence/changes/collections';
import { AT, BUILTIN_EXERCISE, contentOf, everySlice } from '../../backend/tests/sync/everySlice';
import { settledCoach } from '../support/coach';
import { LINE_IS_DOWN } from '../support/line';
import { allSaved, documentOf, loadWorkbench } from '../support/workbench';
import { comparable, editInto, setUpSaving, sizedFor, startOffline } from './coachAtWork';
import { copyForm, FORMS } from './deviceStorage';

const { app, deviceOf } = setUpSaving();

/**
 * The coach's page cannot fill these, so they are the collections expected to be empty. The
 * comparison is exact and in the order of COLLECTION_NAMES, so a new collection that the samples
 * leave empty fails the test until it is filled or listed here.
 */
const SENT_BY_CLIENTS = [
  'bookingRequests',
  'paymentClaims',
  'packagePurchases',
  'programPurchases',
  'friendRequests',
  'clientOwnWorkouts',
];

describe.each(FORMS)('with the copy as %s', (form) => {
  test('every slice comes back field by field: after a reload, on another device and without the server', async () => {
    app.expectErrors(LINE_IS_DOWN);
    const coach = await settledCoach(app.backend);
    const device = await deviceOf(coach);
    const { page } = device;
    const { before, after } = everySlice();

    for (const [index, version] of [before, after].entries()) {
      // Taken from the page because the second round starts with the goals and the message that
      // the first one wrote. Typing the sample's own values would make the comparison below
      // differ.
      const { bodyCompositionGoals, exerciseGoals, workoutMessages } = await documentOf(page);
      const typed = withOwnMemory(sizedFor(form, { ...version, bodyCompositionGoals, exerciseGoals, workoutMessages }));
      await editInto(page, typed);
      expect(contentOf(await documentOf(page))).toEqual(contentOf(typed));
      await allSaved(page);
      // The value is 50 in the first round and 51 in the second, so a goal left over from the
      // first round cannot pass for the new one.
      await setGoalsAndWrite(page, before, 50 + index);
      const edited = await documentOf(page);
      const empty = COLLECTION_NAMES.filter((name) => COLLECTIONS[name].read(edited).length === 0);
      expect(empty).toEqual(SENT_BY_CLIENTS);
      await allSaved(page);

      expect(comparable(await documentOf(await loadWorkbench(page))), 'reloaded').toEqual(comparable(edited));
      const other = await deviceOf(coach);
      expect(comparable(await documentOf(other.page)), 'on another device').toEqual(comparable(edited));
      // The copy has to exist, and in the wanted form, before the device is started offline;
      // otherwise the last comparison would not test it.
      await expect.poll(() => copyForm(other.page)).toBe(form);
      expect(comparable(await startOffline(other)), 'from the copy').toEqual(comparable(edited));
    }
  });
});

function withOwnMemory(state: AppState): AppState {
  const [reminder, workout] = [state.trainingReminders[0], state.coachWorkouts[0]];
  if (!reminder || !workout) throw new Error('The document has no reminder or no own workout');
  // The memory refers to a reminder, a workout and an exercise by value or id, so it is built from
  // records that this state really holds.
  const coachWorkoutMemory = {
    ...state.coachWorkoutMemory,
    reminders: [{ ...reminder, sessionId: workout.id }],
    goals: [{ exerciseId: BUILTIN_EXERCISE, metric: 'reps', value: state.clients.length + 5, updatedAt: AT } as const],
  };
  return { ...state, coachWorkoutMemory };
}

/** These have calls of their own, past the save. */
function setGoalsAndWrite(page: Page, { sessions: [session] }: AppState, value: number): Promise<void> {
  if (!session) throw new Error('The document has no session');
  return page.evaluate(
    async ({ session: { id, clientId }, exerciseId, value }) => {
      await workbench.actions.setBodyCompositionGoal(clientId, 'weightKg', value);
      await workbench.actions.setExerciseGoal(clientId, exerciseId, 'weight', value);
      await workbench.actions.sendWorkoutMessage({ sessionId: id, kind: 'text', body: `Цель — ${value} кг` });
    },
    { session, exerciseId: BUILTIN_EXERCISE, value },
  );
}
