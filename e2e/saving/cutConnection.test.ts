/** A save that needs every step, with the connection cut at each of its requests in turn. */
import { beforeEach, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import type { AppState } from '@/model/records/appState';
import { aClient, aSession, aState } from '@/model/testing/samples';
import type { CloudTable } from '@/persistence/save/cloudTable';
import { TABLES } from '@/persistence/save/cloudTables';
import { contentOf, everySlice, household, joined } from '../../backend/tests/sync/everySlice';
import { type Call, type Cut, LINE_IS_DOWN } from '../support/line';
import { documentOf, loadWorkbench } from '../support/workbench';
import { editInto, saveNow, setUpSaving, trySaving } from './coachAtWork';
import { type Form, keepsEdits } from './deviceStorage';

const { app, atWork, onServer } = setUpSaving();
beforeEach(() => app.expectErrors(LINE_IS_DOWN));

const CASES: [Cut, 'goes on' | 'is reopened' | 'takes the edit back', Form][] = [
  ['before the request', 'goes on', 'pieces'],
  ['before the answer', 'goes on', 'snapshot'],
  ['before the request', 'is reopened', 'snapshot'],
  ['before the answer', 'is reopened', 'pieces'],
  ['before the answer', 'takes the edit back', 'snapshot'],
];

const DELETED_BY_CALL = ['sessions', 'clients', 'programs', 'program_days', 'exercises'];
const EVERY_WRITE = [
  ...Object.values<CloudTable>(TABLES).flatMap(({ name, deletion, sharedKey, isMark }) =>
    deletion
      ? [
          `POST ${sharedKey || isMark ? 'rpc/make_rows' : name}`,
          `${DELETED_BY_CALL.includes(name) ? 'POST rpc/delete_' : 'DELETE '}${name}`,
        ]
      : [],
  ),
  'POST rpc/update_rows',
  'POST rpc/replace_working_hours',
];

/** Each try is cut at the first request that has not met a cut yet, until one try gets through. */
test.concurrent.for(CASES)(
  'cut %s, the page %s (%s): nothing is lost or doubled',
  { timeout: 1_800_000 },
  async ([how, then, form], { expect }) => {
    const { before, after } = withMoreToDelete(everySlice());
    const { coach, page, line, start } = await atWork(form, before);
    const bulk = start.workoutSets.filter(({ id }) => !before.workoutSets.some((set) => set.id === id));
    const whole = { ...after, workoutSets: [...after.workoutSets, ...bulk] };
    const edited = then === 'takes the edit back' ? revocable(start, whole) : whole;
    const cuts = new Map<string, string>();
    const cutAtTheNext = (call: Call) => {
      if (!isOfASave(call) || cuts.has(identityOf(call))) return undefined;
      cuts.set(identityOf(call), call.name);
      return how;
    };

    line.onCall = cutAtTheNext;
    await editInto(page, edited);
    while (!(await trySaving(page))) {
      const moment = `after the cut at ${[...cuts.values()].at(-1)}`;
      expect(await page.evaluate(() => workbench.store.saveError.get()?.httpStatus), moment).toBeUndefined();
      // A read that is still being repeated must not meet the cut that is meant for the next page.
      if (then === 'is reopened') await page.goto('about:blank');
      line.mend();
      if (then === 'is reopened') {
        expect(contentOf(await documentOf(await loadWorkbench(page))), moment).toEqual(contentOf(edited));
      } else if (then === 'takes the edit back') {
        line.onCall = null;
        await editInto(page, start);
        await saveNow(page);
        expect(contentOf(await onServer(coach)), moment).toEqual(contentOf(start));
        line.onCall = cutAtTheNext;
        await editInto(page, edited);
      }
    }

    expect(contentOf(await documentOf(page))).toEqual(contentOf(edited));
    expect(contentOf(await onServer(coach))).toEqual(contentOf(edited));
    await expect.poll(() => keepsEdits(page)).toBe(false);
    // A page that is opened again does not know what money a card had, and deletes it as one without a history.
    const replacement = then === 'is reopened' ? [] : ['DELETE clients'];
    expect([...cuts.values()]).toEqual(expect.arrayContaining([...EVERY_WRITE, ...replacement]));
  },
);

/** Every write of a table, and the two reads that only the history of the rules makes. */
function isOfASave({ name, url }: Call): boolean {
  if (name.startsWith('GET')) return /regulation_versions/.test(url);
  return /\/rest\/v1\/(?!rpc\/(?!delete_|update_rows|make_rows|replace_working_hours))/.test(url);
}

/** Without the versions of the rules and the times of typing and sending, which a change of mind or a new try makes anew. */
function identityOf({ name, url, body }: Call): string {
  return `${name} ${url} ${body.replace(/"version":\d+|\b\d{13}\b/g, '')}`;
}

/** What hangs on a deleted card or session goes with it. So one client stays, and loses his records one by one. */
function withMoreToDelete({ before, after }: ReturnType<typeof everySlice>) {
  const full = household('2026-04')(1);
  const bare: AppState = {
    ...full,
    clientPolicyOverrides: [],
    programAssignments: [],
    notes: [],
    exerciseExecutions: [],
    workoutSets: [],
    sessionExerciseOrders: {},
    sessionExerciseOverrides: [],
    trainingReminders: [],
    payments: [],
    rewardGrants: [],
    bodyCompositionAnalyses: [],
    bodyMeasurements: [],
  };
  const more = aState({
    clients: [aClient({ id: createId('c'), name: 'Без истории' })],
    sessions: [aSession({ ...full.sessions[0], id: createId('se'), time: '18:00', status: 'planned' })],
  });
  return { before: joined(before, more, full), after: joined(bare, after) };
}

/** Without the records that the server keeps for good, or keeps when they are newer. */
function revocable(before: AppState, after: AppState): AppState {
  const { contractEvents, attentionSnooze, exerciseSetups } = before;
  const cards = new Set(after.clients.map(({ id }) => id));
  return {
    ...after,
    contractEvents,
    attentionSnooze,
    exerciseSetups: exerciseSetups.filter(({ clientId }) => cards.has(clientId)),
  };
}
