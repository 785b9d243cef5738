/*
 * Loads the bundle that the client's app starts from, and writes his marks in a workout, each time
 * with his own sign-in against a real test backend. The coach's rows are put in place first, so
 * the tests can show what reaches the client and what does not. clientInSession() gives a client
 * with one session and a load() that can be handed an earlier bundle; marking() adds an exercise
 * and the functions for writing and reading marks. Failing requests show which gaps a load puts up
 * with and that a failed edit loses nothing.
 */
import { describe, expect, test, vi } from 'vitest';
import { fromDbId } from '@/core/ids/dbIds';
import { clientExecutionId, clientWorkoutSetId } from '@/core/ids/derivedIds';
import type { ClientBundle } from '@/model/client-app/clientBundle';
import type { ExerciseExecution } from '@/model/records/workout';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { anExecution, aSet } from '@/model/testing/samples';
import { loadClientBundle } from '@/persistence/client/loadClientBundle';
import { loadSessionMarks, saveMyExerciseOrder, writeClientMarkChange } from '@/persistence/client/myMarks';
import { loadWardHistory } from '@/persistence/client/myWards';
import { newCard, newPayment, newProgramOnSale, newSession } from '../support/people';
import { add, insert, must } from '../support/steps';
import { authOf, disturb, neverSent, setUpApplication } from './application';

const application = setUpApplication();

async function clientInSession() {
  // The first test reads client_edit_exercises back as clientEditExercisesEnabled. The switch for
  // sets is not given here and has to come out as false.
  const { coach, client, clientId } = await application.people({ client_edit_exercises: true, shop_enabled: true });
  const account = { id: client.id, coachId: coach.id, clientId, status: 'active', selfName: 'Анна' };
  const sessionRowId = await newSession(coach, client.card);
  // The argument is the bundle that the app already has; null stands for a first load.
  const load = (known: ClientBundle | null = null) =>
    loadClientBundle(authOf(client).current, account, client.email, known);
  return { coach, client, sessionRowId, sessionId: fromDbId('se', sessionRowId), load };
}

describe('the bundle', () => {
  test("holds his own rows and nobody else's, and his order of exercises before the coach's", async () => {
    const { coach, client, sessionRowId, sessionId, load } = await clientInSession();
    const other = await newCard(coach);
    // The amounts tell the payments apart: 1 belongs to the other client and must not appear, 2 is
    // his own.
    await Promise.all([newSession(coach, other), newPayment(coach, other, 1), newPayment(coach, client.card, 2)]);
    const order = { id: sessionRowId, session_id: sessionRowId, coach_id: coach.id, ordered_keys: ['entry:coach'] };
    await must(insert(coach, 'session_exercise_orders', order));
    await saveMyExerciseOrder(sessionId, ['entry:own'], client);

    // toMatchObject ignores extra keys but not extra array elements, so one session and one
    // payment also mean that nothing of the other client came along.
    expect(await load()).toMatchObject({
      sessions: [{ id: sessionId }],
      payments: [{ amount: 2 }],
      regulation: defaultRegulation(),
      sessionExerciseOrders: { [sessionId]: ['entry:own'] },
      clientEditExercisesEnabled: true,
      clientEditSetsEnabled: false,
    });
  });

  test('does without what he has bought, but not without his announcements', async () => {
    const { coach, client, load } = await clientInSession();
    await newPayment(coach, client.card, 500);
    const program_id = await newProgramOnSale(coach, 500);
    await add(client, 'program_purchases', { ...client.card, program_id });
    // Loaded before any fault is set, this complete bundle is the one that fills the gap further
    // down.
    const known = await load();
    expect(known).toMatchObject({ missing: [], programPurchases: [{ price: 500 }] });

    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    // Five faults, so that a load which asks again after a failure fails again; a single fault
    // would let its second attempt through.
    const failPurchases = () => disturb(/program_purchases/, ...Array(5).fill(neverSent));
    failPurchases();
    const first = await load();
    expect(first).toMatchObject({ missing: ['programPurchases'], programPurchases: [] });
    expect(warn).toHaveBeenCalledWith('program purchases:', expect.any(Error));
    failPurchases();
    // The bundle handed in lacks the purchases itself, so it cannot fill the gap, and they must
    // still be named as missing rather than pass for an empty list.
    expect((await load(first)).missing).toEqual(['programPurchases']);
    failPurchases();
    // Here the earlier purchases step in, and nothing counts as missing.
    expect(await load(known)).toMatchObject({ missing: [], programPurchases: [{ price: 500 }] });

    // Announcements have no such fallback: without them the whole load fails.
    disturb(/client_announcements/, ...Array(5).fill(neverSent));
    await expect(load()).rejects.toThrow();
    // The cleanup after each test takes back stubbed globals but not spies, so the console has to
    // be restored here.
    warn.mockRestore();
  });

  test("a ward's history is that of this ward alone", async () => {
    const { coach, client, load } = await clientInSession();
    const link = { payer_client_id: client.card.client_id, guardian_view: true };
    const [son, daughter] = [
      await newCard(coach, { ...link, name: 'Артём' }),
      await newCard(coach, { ...link, name: 'Вера' }),
    ];
    // Only the son's session id is kept. The daughter's session is there to be left out of his
    // history.
    const [his] = [await newSession(coach, son), await newSession(coach, daughter)];
    const { wards, wardSessions } = await load();
    expect(wards.map(({ name }) => name)).toEqual(['Артём', 'Вера']);
    expect(wardSessions).toHaveLength(2);
    // The first ward is the son, as the order of names checked above shows. The single element
    // proves that his sister's session is absent.
    expect((await loadWardHistory(client, wards[0]?.id ?? '')).sessions).toMatchObject([{ id: fromDbId('se', his) }]);
  });
});

describe('his marks', () => {
  async function marking() {
    const { coach, client, sessionId } = await clientInSession();
    const exerciseId = fromDbId('e', await add(coach, 'exercises', { coach_id: coach.id, name: 'Присед' }));
    const own = { sessionId, exerciseId, recordedBy: 'client' } as const;
    // The ids are derived from the session, the exercise and, for a set, its position, so the same
    // mark has the same id wherever it is made.
    return {
      execution: anExecution({ ...own, id: clientExecutionId(sessionId, exerciseId) }),
      set: aSet({ ...own, id: clientWorkoutSetId(sessionId, exerciseId, 0) }),
      write: (change: Parameters<typeof writeClientMarkChange>[0]) => writeClientMarkChange(change, coach.id, client),
      stored: () => loadSessionMarks(sessionId, client),
    };
  }

  test('are written, edited and taken back; a row of the coach is refused before anything is sent', async () => {
    const { execution, set, write, stored } = await marking();
    // The set without its recordedBy, which is how a row of the coach looks.
    const { recordedBy: _, ...coachSet } = set;
    await expect(write({ kind: 'mark', set: coachSet, execution })).rejects.toThrow('подход без recordedBy = "client"');
    // The execution in the refused change was a proper row of the client, and it must not have
    // been stored on its own.
    expect((await stored()).exerciseExecutions).toEqual([]);

    await write({ kind: 'mark', set, execution });
    await write({ kind: 'edit', set: { ...set, reps: 3 }, previous: set });
    expect(await stored()).toMatchObject({ workoutSets: [{ reps: 3 }], exerciseExecutions: [{ id: execution.id }] });
    await write({ kind: 'unmark', set, execution });
    expect(await stored()).toEqual({ workoutSets: [], exerciseExecutions: [] });
  });

  test('a failed edit of the plan leaves his earlier edit in place', async () => {
    const { execution, write, stored } = await marking();
    // The versions share one id and differ only in the number of planned sets, so an edit removes
    // and adds the same row.
    const withSets = (count: number): ExerciseExecution => ({
      ...execution,
      plan: { sets: Array(count).fill({ reps: 10 }) },
    });
    const plannedSets = async () => (await stored()).exerciseExecutions.map(({ plan }) => plan?.sets.length);
    await write({ kind: 'exercises', remove: [], add: [withSets(3)] });

    const oneMore = { kind: 'exercises', remove: [withSets(3)], add: [withSets(4)] } as const;
    // Only the adding request fails. If the removal took effect before it, the plan of 3 sets
    // would be lost, and the list below would be empty.
    disturb(/POST \S+\/exercise_executions/, ...Array(5).fill(neverSent));
    await expect(write(oneMore)).rejects.toThrow();
    // Drops the faults that have not been used up; otherwise the repeated write could run into
    // them.
    vi.unstubAllGlobals();
    expect(await plannedSets()).toEqual([3]);
    await write(oneMore);
    expect(await plannedSets()).toEqual([4]);
  });
});
