/** A client marks her sets on her own phone. The coach, whose polls have brought them, corrects them on his. */
import { describe, expect, test, vi } from 'vitest';
import { createId } from '@/core/ids/createId';
import { clientExecutionId, clientWorkoutSetId } from '@/core/ids/derivedIds';
import type { WorkoutSet } from '@/model/records/workout';
import { anExecution, aSession, aSet } from '@/model/testing/samples';
import { changedByCoach } from '@/model/workouts/console/coachExecutions';
import { editedSetPatch, loggedSetValues } from '@/model/workouts/console/consoleEdits';
import { setsOfSession } from '@/model/workouts/session/sessionSets';
import { loadSessionMarks, writeClientMarkChange } from '@/persistence/client/myMarks';
import { setUpApplication } from '../persistence/application';
import { newDevice } from './devices';
import { BUILTIN_EXERCISE } from './everySlice';
import { launch, type Running } from './launch';

const app = setUpApplication();

/** By so much his clock is fast. */
const AHEAD = 600_000;

/**
 * Gives two devices of one coach that both hold the same mark of the client, 60 kept as the
 * weight. The order matters: the session is saved before the tablet starts, so the tablet loads
 * it, and both refresh after the client has written her mark. The clock is shifted last, so the
 * requests awaited up to there carry the true time.
 */
async function marked() {
  const { coach, client, clientId } = await app.people();
  const phone = await launch(newDevice(coach));
  const { id: sessionId } = aSession({ id: createId('se') });
  phone.addSession(aSession({ id: sessionId, clientId }));
  await phone.saved();
  const tablet = await launch(newDevice(coach));
  const own = { sessionId, exerciseId: BUILTIN_EXERCISE, recordedBy: 'client' } as const;
  const completedAt = new Date(Date.now() - 60_000).toISOString();
  // The id is derived from session, exercise and position and not drawn at random, so the same set
  // of hers gets the same id wherever it is worked out.
  const set = aSet({ ...own, id: clientWorkoutSetId(sessionId, BUILTIN_EXERCISE, 0), weight: 60, completedAt });
  const execution = anExecution({ ...own, id: clientExecutionId(sessionId, BUILTIN_EXERCISE) });
  await writeClientMarkChange({ kind: 'mark', set, execution }, coach.id, client);
  for (const device of [phone, tablet]) await device.refreshClientFacts(sessionId);
  const send = fetch;
  // Moves the time that a request states as its own "now": "p_now":1000 goes out as
  // "p_now":601000. The rest of the text stays as it is, and a body that is not text is sent as
  // null.
  const byHisClock = (body: unknown) =>
    typeof body === 'string' ? body.replace(/(?<="p_now":)\d+/, (now) => `${Number(now) + AHEAD}`) : null;
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => send(url, { ...init, body: byHisClock(init.body) }));
  return { phone, tablet, sessionId, set, seenByClient: () => loadSessionMarks(sessionId, client) };
}

function corrects({ state, updateWorkoutSet }: Running, values: Partial<WorkoutSet> = { weight: 61 }): void {
  // The defaults here and below serve the types, for a list could be empty; after marked() there
  // is a set to take.
  const [set = aSet()] = state().workoutSets;
  // The given values are laid over those already logged, so the patch is worked out from a full
  // set of values. If there is no patch, the set itself is passed on.
  updateWorkoutSet(editedSetPatch(set, { ...loggedSetValues(set), ...values }) ?? set);
}

/**
 * Three changes in a row to one mark: 60 becomes 61, that set is deleted, and a copy with a new id
 * and 62 is added.
 */
async function marksAgain(phone: Running): Promise<void> {
  corrects(phone);
  const [{ id, ...set } = aSet()] = phone.state().workoutSets;
  await phone.deleteWorkoutSet(id);
  // The new set is stamped as by his fast clock, ten minutes later: a mark of 12:00 says 12:10.
  // The test below expects that shift to be gone again.
  const completedAt = new Date(Date.parse(set.completedAt) + AHEAD).toISOString();
  phone.addWorkoutSet({ ...set, id: createId('ws'), weight: 62, completedAt });
}

function comments({ state, updateExerciseExecution }: Running): void {
  const { exerciseExecutions } = state();
  const [execution = anExecution()] = exerciseExecutions;
  // One comment can change several executions or add one, so whatever comes back is passed on one
  // by one.
  changedByCoach(exerciseExecutions, execution, { note: 'Колено' }).forEach(updateExerciseExecution);
}

describe.each(['at once', 'after a time without a line'])('what the coach sends %s stays', (when) => {
  test.each([
    ['corrects her weight', corrects, 61, undefined],
    ['deletes her set and marks it again', marksAgain, 62, undefined],
    ['comments on her exercise', comments, 60, 'Колено'],
  ])('he %s', async (_, does, weight, note) => {
    const { phone, sessionId, set, seenByClient } = await marked();
    // The line goes before the edit, so the first save has to fail. That failure is awaited before
    // the wait for the save that succeeds; otherwise the case would not differ from the first.
    if (when !== 'at once') phone.loseLine();
    await does(phone);
    if (when === 'at once') phone.pushSessionFacts(sessionId);
    else await phone.failedSave();
    await phone.saved();
    // Both refreshes come after the save. They bring back what the server holds, which is where an
    // older mark of hers could replace his correction.
    await phone.refreshClientFacts(sessionId);
    await phone.refreshCoachRows(sessionId);
    for (const { workoutSets, exerciseExecutions } of [phone.state(), await seenByClient()]) {
      const sets = setsOfSession(workoutSets, sessionId);
      // The lists must match in length too, so a deleted set that came back beside the new one
      // would fail here.
      expect([sets, exerciseExecutions]).toMatchObject([[{ weight }], [{ exerciseId: BUILTIN_EXERCISE }]]);
      const [is = 0, was = 0] = [sets[0], set].map((it) => Date.parse(it?.completedAt ?? ''));
      // Counted in whole minutes: a shift left in the time would give 600,000 / 60,000 = 10
      // instead of 0.
      expect(Math.round((is - was) / 60_000)).toBe(0);
    }
    expect(phone.state().exerciseExecutions[0]?.note).toBe(note);
  });
});

test('what he corrects on two devices in one mark of hers stands together, and of the same value the last', async () => {
  const { phone, tablet, seenByClient } = await marked();
  corrects(phone, { weight: 61, reps: 8 });
  await phone.saved();
  // The tablet has not refreshed since the phone's save, so it still holds 60 and knows nothing of
  // the 8 reps. Its edit must replace the 61 and leave the reps alone.
  corrects(tablet, { weight: 62 });
  await tablet.saved();
  expect((await seenByClient()).workoutSets).toMatchObject([{ weight: 62, reps: 8 }]);
});
