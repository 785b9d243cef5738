/** A save that needs every step, with the connection cut at each of its requests in turn. */
import { beforeEach, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import type { AppState } from '@/model/records/appState';
import { aClient, aSession } from '@/model/testing/samples';
import { ownerFields } from '@/persistence/changes/owners';
import type { CloudTable } from '@/persistence/save/cloudTable';
import { TABLES } from '@/persistence/save/cloudTables';
import { contentOf, everySlice } from '../../backend/tests/sync/everySlice';
import { type Call, type Cut, LINE_IS_DOWN } from '../support/line';
import { documentOf, loadWorkbench } from '../support/workbench';
import { aNote, editInto, saveNow, setUpSaving, trySaving } from './coachAtWork';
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

/** What hangs on a session or a card may also go with it, in one call. */
const goesWithItsOwner = ({ collection }: CloudTable) =>
  collection === 'clients' || ownerFields(collection).some(([, owner]) => owner === 'sessions' || owner === 'clients');

const EVERY_WRITE = [
  ...Object.values<CloudTable>(TABLES).flatMap((table) =>
    table.deletion ? [`POST ${table.name}`, ...(goesWithItsOwner(table) ? [] : [`DELETE ${table.name}`])] : [],
  ),
  'POST rpc/delete_sessions',
  'POST rpc/delete_clients',
  'POST rpc/update_rows',
];

/** Each try is cut at the first request that has not met a cut yet, until one try gets through. */
test.concurrent.for(CASES)(
  'cut %s, the page %s (%s): nothing is lost or doubled',
  { timeout: 1_800_000 },
  async ([how, then, form], { expect }) => {
    const { before, after } = everySlice();
    const { coach, page, line, start } = await atWork(form, withMoreToDelete(before));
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
      if (then === 'is reopened') await page.goto('/privacy.html');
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
    expect([...cuts.values()]).toEqual(expect.arrayContaining(EVERY_WRITE));
  },
);

/** Every write of a table, and the two reads that only the history of the rules makes. */
function isOfASave({ name, url }: Call): boolean {
  if (name.startsWith('GET')) return /regulation_versions/.test(url);
  return /\/rest\/v1\/(?!rpc\/(?!delete_|update_rows))/.test(url);
}

/** The history of the rules gets new versions with every change of mind, so the numbers are left out. */
function identityOf({ name, url, body }: Call): string {
  return `${name} ${url} ${body.replace(/"version":\d+/g, '')}`;
}

/** The server deletes the sessions and notes of a deleted card by itself: these are left for their own steps. */
function withMoreToDelete(state: AppState): AppState {
  const session = aSession({ ...state.sessions[0], id: createId('se'), time: '18:00', status: 'planned' });
  const clients = [...state.clients, aClient({ id: createId('c'), name: 'Без истории' })];
  return { ...state, clients, sessions: [...state.sessions, session], notes: [...state.notes, aNote('лишняя')] };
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
