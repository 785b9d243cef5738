/** The cloud data store against the real backend: what a save sends, and what becomes of a save that fails. */
import { expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import type { AppState } from '@/model/records/appState';
import { replaceById } from '@/model/slices/listEdits';
import { aClient, aContract, aSession, aState } from '@/model/testing/samples';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import { loadClientRegulationStatus, recordClientConsent } from '@/persistence/regulation/clientConsent';
import { seedTestBackend } from '../../../tools/seed/seedTestBackend';
import { disturb, neverSent, setUpApplication } from '../persistence/application';
import { coachWith, newDevice, onServer, watchLine } from './devices';
import { AT, contentOf, everySlice, household, joined, withSets } from './everySlice';

const app = setUpApplication();

test('an older version of the document brings back what was deleted, and leaves what an event holds', async () => {
  const { before, after } = everySlice();
  const { coach, page } = await coachWith(app.backend(), before);
  await page.save(after);

  // Events are never deleted, so the contract of the third client and he himself stay on the server.
  await page.save(before);
  // The clients are checked by number alone, because the third one stays although before does not
  // call for him. The four lists above must match before exactly.
  expect(contentOf(await onServer(coach))).toMatchObject({
    sessions: contentOf(before)['sessions'],
    payments: contentOf(before)['payments'],
    workoutSets: contentOf(before)['workoutSets'],
    programs: contentOf(before)['programs'],
    clients: { length: 3 },
  });
});

test('after a load nothing is written, and a marked set is one request with one row', async () => {
  const { coach } = await seedTestBackend(app.backend());
  // The very first save of an account starts the history of its rules.
  const first = newDevice(coach).open();
  await first.save(await first.load());
  const page = newDevice(coach).open();
  // The state is normalised before it is saved, so the empty list of writes also shows that
  // normalising adds no difference that would be sent back to the server.
  const state = normalizeAppState(await page.load());
  const line = watchLine();
  await page.save(state);
  expect(line.writes()).toEqual([]);

  // Besides ending a cut, restore empties the list of requests, so each count below covers just
  // what follows it. Without this, the request for the marked set would show up again in the final
  // list.
  line.restore();
  const marked = withSets(state, 1);
  await page.save(marked);
  expect(line.requests).toEqual([{ call: 'POST make_rows', rows: 1 }]);

  // The console pushes all facts of its session; the save then has nothing left, and a set taken back is deleted.
  line.restore();
  // Has one set more than marked. The facts below hold the session's whole lists, yet pushing them
  // sends a single row, because the rest is already stored.
  const pushed = withSets(marked, 1);
  const sessionId = pushed.workoutSets[0]?.sessionId ?? '';
  const facts = {
    workoutSets: setRowsOfSession(pushed.workoutSets, sessionId),
    exerciseExecutions: executionsOfSession(pushed.exerciseExecutions, sessionId),
  };
  await page.workoutSets.pushCoachFacts(facts);
  // Saving marked, which lacks the pushed set, deletes that set. The second push therefore has to
  // send it again, and the save of pushed after it finds nothing to do. That makes three requests
  // from four calls; the deletion counts 0 rows.
  await page.save(marked);
  await page.workoutSets.pushCoachFacts(facts);
  await page.save(pushed);
  expect(line.requests.map(({ call, rows }) => `${call} ${rows}`)).toEqual([
    'POST make_rows 1',
    'DELETE workout_sets 0',
    'POST make_rows 1',
  ]);
});

test('a large write goes in batches and goes on where it broke off; a large deletion goes by the hundred', async () => {
  const state = joined(household()(1));
  // The household has one set of its own, so 2500 more make 2501 on the server, and going back to
  // state leaves 1.
  const { coach, page } = await coachWith(app.backend(), state);
  const large = withSets(state, 2500);
  const line = watchLine();
  // The cut counts from zero: requests 0 and 1 arrive and the third is stopped before it is sent.
  // No answer exists for it, which is why the error has no status.
  line.cut = { at: 2, how: 'before the request' };
  await expect(page.save(large)).rejects.toMatchObject({ step: 'upsertWorkoutSets', status: undefined });
  // Must be added up before restore empties the list. It is the starting value of the sum below,
  // so a total of exactly 2500 proves that the second save repeats none of the rows that had
  // arrived.
  const arrived = (line.requests[0]?.rows ?? 0) + (line.requests[1]?.rows ?? 0);
  line.restore();
  await page.save(large);
  expect(line.requests.reduce((sum, { rows }) => sum + rows, arrived)).toBe(2500);
  expect((await onServer(coach)).workoutSets).toHaveLength(2501);

  line.restore();
  await page.save(state);
  // 2500 deleted sets at a hundred a request make 25 requests.
  expect(line.requests).toHaveLength(25);
  expect((await onServer(coach)).workoutSets).toHaveLength(1);
});

test('a refused row is named and stays unsaved with what hangs on it, and the rest is saved', async () => {
  const { before, after } = everySlice();
  const { coach, device, page } = await coachWith(app.backend(), before);
  const [fresh, ...others] = after.sessions;
  if (!fresh) throw new Error('No session');
  // PostgreSQL has no year zero and answers such a date with 22008, a date out of range. The id is
  // well formed, so the row gets as far as the server and is refused there.
  const broken = { ...after, sessions: [{ ...fresh, date: '0000-02-28' }, ...others] };

  await expect(page.save(broken)).rejects.toMatchObject({
    step: 'upsertSessions',
    status: 400,
    pgCode: '22008',
    record: 'Анна Смирнова, 0000-02-28 10:00',
  });
  // Records that refer to the refused session cannot be stored without it, so they are expected to
  // stay behind too. Those without a sessionId do not match and remain.
  const isOfIt = (record: { readonly sessionId?: string }) => record.sessionId === fresh.id;
  // The exercise orders are keyed by session id and not held in a list, so the refused session's
  // entry is taken out by its key.
  const { [fresh.id]: _, ...sessionExerciseOrders } = after.sessionExerciseOrders;
  // Builds what the server should hold after the refusal. It always puts in the other sessions and
  // orders of after, so it makes sense for that document alone.
  const rest = (state: AppState) => ({
    ...state,
    sessions: others,
    sessionExerciseOrders,
    ...Object.fromEntries(
      (
        [
          'exerciseExecutions',
          'workoutSets',
          'sessionExerciseOverrides',
          'trainingReminders',
          'contractEvents',
        ] as const
      ).map((name) => [name, state[name].filter((record) => !isOfIt(record))]),
    ),
  });
  expect(contentOf(await onServer(coach))).toEqual(contentOf(rest(after)));

  // Opening the same device again must bring back the refused session and its dependants along
  // with the server's rows, so the load equals broken and not rest.
  const reopened = device.open();
  const state = await reopened.load();
  expect(contentOf(state)).toEqual(contentOf(broken));
  // Correcting the date is enough: the records that waited for the session go out in the same
  // save, and the server ends with all of after.
  await reopened.save({ ...state, sessions: replaceById(state.sessions, fresh) });
  expect(contentOf(await onServer(coach))).toEqual(contentOf(after));
});

test.each(['workoutSets', 'notes'] as const)(
  'of the %s, one whose id another account has is refused at every attempt, and the others are saved',
  async (slice) => {
    const others = joined(household()(1));
    await coachWith(app.backend(), others);
    const own = joined(household()(1));
    // The slice starts out empty, so the account's own record is new as well and has to get
    // through in the same save as the refused one.
    const { coach, page } = await coachWith(app.backend(), { ...own, [slice]: [] });
    const [record] = own[slice];
    const taken = { ...own, [slice]: [record, { ...record, id: others[slice][0]?.id }] };
    // Trying four times shows that a refused row is never counted as saved; if it were, a later
    // attempt would find nothing to send and succeed.
    for (let attempt = 0; attempt < 4; attempt++) await expect(page.save(taken)).rejects.toThrow();
    expect((await onServer(coach))[slice]).toMatchObject([{ id: record?.id }]);
  },
);

test('an archived card with goals stays archived when another device deletes it in the middle of its restoration', async () => {
  const { coach, device, page } = await coachWith(app.backend(), aState());
  const card = aClient({ id: createId('c'), status: 'archived' });
  const goal = { clientId: card.id, metric: 'weightKg', value: 60, updatedAt: AT } as const;
  // The first save breaks off at the goal, which leaves the restoration of the card unfinished on
  // this device.
  disturb(/POST .*body_composition_goals/, neverSent);
  await expect(page.save(aState({ clients: [card], bodyCompositionGoals: [goal] }))).rejects.toThrow();

  const reopened = device.open();
  const restored = await reopened.load();
  // The order matters: the page has loaded before the row disappears, so it still counts on the
  // card. The SQL removes it behind the page's back, as another device would.
  await app.backend().sql('delete from clients where coach_id = $1', [coach.id]);
  // The new phone number makes the card differ from what was loaded. The save has to create the
  // card again, still archived, together with the goal that never arrived.
  await reopened.save({ ...restored, clients: [{ ...card, phone: '+7 000' }] });
  expect(await onServer(coach)).toMatchObject({
    clients: [{ status: 'archived', phone: '+7 000' }],
    bodyCompositionGoals: [{ value: 60 }],
  });
});

test('an id that the server cannot store stops the save before any step', async () => {
  const state = joined(household()(1));
  const { page } = await coachWith(app.backend(), state);
  const line = watchLine();
  // The document also drops its notes, which would otherwise be a deletion. The empty list of
  // requests shows that the id check comes before any such step.
  await expect(page.save({ ...state, notes: [], sessions: [aSession({ id: 's1' })] })).rejects.toMatchObject({
    step: 'upsertSessions',
    kind: 'invalid-id',
    message: 'upsertSessions: неверный id для uuid-колонки — upsertSessions: 1 (например "s1")',
  });
  expect(line.requests).toEqual([]);
});

test('the rules get a version for each client whom a change concerns; the first is accepted for him', async () => {
  const { coach, client, clientId } = await app.people();
  const page = newDevice(coach).open();
  const loaded = await page.load();
  const status = () => loadClientRegulationStatus(coach.id, clientId, client);
  // The consent is the step that fails, and the client then sees no version at all, not a first
  // version that lacks its acceptance. Repeating the same save completes both.
  disturb(/POST .*client_regulation_consents/, neverSent);
  await expect(page.save(loaded)).rejects.toMatchObject({ step: 'syncClientRegulationVersions' });
  expect(await status()).toMatchObject({ version: null });
  await page.save(loaded);
  expect(await status()).toMatchObject({ version: 1, consentedVersions: [1] });

  const other = aClient({ id: createId('c') });
  const withClauses = (...enabledClauses: string[]) => ({
    ...loaded,
    clients: [...loaded.clients, other],
    clientPolicyOverrides: [{ clientId, overriddenAt: AT, enabledClauses }],
  });
  await page.save(withClauses('no_show', 'package_expiry_grace'));
  // The same two clauses in another order are no change of the rules, so the version stays at 2.
  // The client's consent still refers to the first version until he accepts the second.
  await page.save(withClauses('package_expiry_grace', 'no_show'));
  expect(await status()).toMatchObject({
    version: 2,
    snapshot: { enabledClauses: ['no_show', 'package_expiry_grace'] },
    consentedSnapshot: { enabledClauses: loaded.regulation.enabledClauses },
  });
  await recordClientConsent(coach.id, clientId, 2, client);
  // Sorted first, so that the order in which the versions are returned does not matter.
  expect((await status()).consentedVersions.toSorted()).toEqual([1, 2]);
  expect(await loadClientRegulationStatus(coach.id, toDbId(other.id), coach)).toMatchObject({
    version: 1,
    consentedVersions: [],
  });
});

test('a family member accepts his own rules and those of his payer once, however often his packages run out', async () => {
  const { coach, client, clientId } = await app.people();
  const page = newDevice(coach).open();
  const loaded = await page.load();
  const payer = aClient({ id: createId('c') });
  const own = aContract({ id: createId('ac'), clientId });
  // The client gets a payer and his own window of 6 hours. The payer has no override, so the
  // coach's general window applies to him.
  const family = {
    ...loaded,
    clients: [...loaded.clients.map((it) => ({ ...it, payerClientId: payer.id })), payer],
    clientPolicyOverrides: [{ clientId, overriddenAt: AT, cancellationWindowHours: 6 }],
  };
  const hours = [];
  // With 0 sessions left the payer's rules apply, with 1 the client's own. Each round notes the
  // accepted window and the current one: the second gives [payers, 6], then he accepts. The third
  // falls back to the payer's rules, accepted before, and the fourth gives [6, 6] without a new
  // consent.
  for (const sessionsLeft of [0, 1, 0, 1]) {
    await page.save({ ...family, activeContracts: [{ ...own, sessionsLeft }] });
    const { version, snapshot, consentedSnapshot } = await loadClientRegulationStatus(coach.id, clientId, client);
    hours.push([consentedSnapshot?.cancellationWindowHours, snapshot?.cancellationWindowHours]);
    if (hours.length === 2) await recordClientConsent(coach.id, clientId, version ?? 0, client);
  }
  const payers = loaded.regulation.cancellationWindowHours;
  expect(hours).toEqual([
    [payers, payers],
    [payers, 6],
    [payers, payers],
    [6, 6],
  ]);
});
