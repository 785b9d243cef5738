/** A device that has loaded before reads only what differs, and must end with the document of a full load. */
import { gzipSync } from 'node:zlib';
import { expect, test, vi } from 'vitest';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import type { AppState } from '@/model/records/appState';
import { aNote } from '@/model/testing/samples';
import { ROW_CACHE_DATABASE } from '@/persistence/cloudDataStore';
import { seedTestBackend } from '../../../tools/seed/seedTestBackend';
import { disturb, type Fault, neverSent, setUpApplication } from '../persistence/application';
import { newCoach } from '../support/people';
import { aMomentLater, type Device, newDevice } from './devices';

const app = setUpApplication();
/**
 * Kept from before any stubbing. The stub in counted has to call this one, since calling fetch
 * there would run the stub again without end.
 */
const send = fetch;

/** What the work gives, with the requests that it made and the compressed bytes of their answers. */
async function counted<T>(work: () => Promise<T>, { hasDigests = true } = {}) {
  const cost = { requests: 0, bytes: 0 };
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    // PGRST202 is PostgREST's answer for a function it cannot find. It makes the load do without
    // digests and read everything; the refused call itself is not counted.
    if (!hasDigests && url.endsWith('/read_digests')) return Response.json({ code: 'PGRST202' }, { status: 404 });
    const answer = await send(url, init);
    // A body can be read only once, so a clone is measured and the untouched answer goes to the
    // caller. It is compressed here because fetch hands over the body already unpacked.
    const bytes = gzipSync(await answer.clone().arrayBuffer()).length;
    cost.requests++;
    cost.bytes += bytes;
    return answer;
  });
  // Puts the real fetch back even when the work fails, so that a failure does not leave later
  // requests counted.
  const result = await work().finally(() => vi.stubGlobal('fetch', send));
  await aMomentLater();
  return { result, ...cost };
}

/**
 * Undefined as long as the device has no such database, which is why its callers use optional
 * access.
 */
const cacheOf = ({ databases }: Device) => [...databases].find(([name]) => name.startsWith(ROW_CACHE_DATABASE))?.[1];

test.each(['without', 'with'])(
  'after every kind of change elsewhere, %s unsaved edits here',
  { timeout: 240_000 },
  async (edits) => {
    const { coach } = await seedTestBackend(app.backend());
    // Binds the coach's id as $1, so every statement below has to use that parameter.
    const sql = (text: string) => app.backend().sql(text, [coach.id]);
    const someOf = (table: string) => `id in (select id from ${table} where coach_id = $1 order by id desc limit 3)`;
    const elsewhere = newDevice(coach).open();
    const backup = await elsewhere.load();
    const linked = await elsewhere.clientMerge.accountClientIds();
    const withoutAccount = backup.clients.filter(({ id, status }) => status !== 'deleted' && !linked.has(id));
    // Both devices go through the same rounds. The first loads by digests and its cache, the twin
    // always in full, and so the twin supplies the expected document.
    const [device, twin] = [newDevice(coach), newDevice(coach)];

    // The changes build on one another and run in this order. The restore has to follow the reset,
    // as it saves the backup into the emptied account.
    const changes: Record<string, () => Promise<unknown>> = {
      'the first load': async () => {},
      nothing: async () => {},
      edits: async () => {
        await sql(`update workout_sets set reps = reps + 1 where ${someOf('workout_sets')}`);
        await sql(`update sessions set date = date + 400 where ${someOf('sessions')}`);
        await sql(
          `update booking_requests set created_at = created_at - interval '70 days' where ${someOf('booking_requests')}`,
        );
      },
      'a deletion with its cascade': () => sql(`delete from sessions where ${someOf('sessions')}`),
      "a client's marks": () =>
        sql(`insert into workout_sets (id, coach_id, session_id, exercise_id, set_index, reps, recorded_by)
           select gen_random_uuid(), coach_id, session_id, exercise_id, 50, 7, 'client' from workout_sets where ${someOf('workout_sets')}`),
      'a merge': () => elsewhere.clientMerge.merge(withoutAccount[0]?.id ?? '', withoutAccount[1]?.id ?? ''),
      'a damaged cache': async () => {
        // Cuts nine characters off some of the cached texts while the server stays as it is. The
        // load has to notice the damage and still end with the full document.
        const cache = cacheOf(device);
        for (const [key, text] of cache ?? []) if (key.endsWith('1')) cache?.set(key, text.slice(0, -9));
      },
      'a reset': () => elsewhere.resetAll(),
      'a restore': () => elsewhere.save(backup),
    };

    for (const [name, change] of Object.entries(changes)) {
      await change();
      const [page, twinPage] = [device.open(), twin.open()];
      const { result: short } = await counted(() => page.load());
      const { result: full } = await counted(() => twinPage.load(), { hasDigests: false });
      expect(short, name).toEqual(full);
      if (edits === 'without') continue;
      // Both devices get the same note with the same id; separate ids would make the two documents
      // differ in the next round.
      const note = aNote({ id: createId('n'), clientId: null });
      const edited = (state: AppState): AppState => ({
        ...state,
        notes: [...state.notes, note],
        workoutSets: state.workoutSets.map((set, at) => (at === 0 ? { ...set, reps: set.reps + 1 } : set)),
      });
      // The edits are stashed and never saved, so the next load has to join them with whatever has
      // changed elsewhere by then.
      page.stashUnsaved(edited(short));
      twinPage.stashUnsaved(edited(full));
    }
    // The twin has never had digests, and its cache has stayed empty, so its loads cannot have
    // drawn on cached rows.
    expect(cacheOf(twin)?.size).toBe(0);
    expect(cacheOf(device)?.size).toBeGreaterThan(0);
    device.open().forgetLocal();
    await aMomentLater();
    expect(cacheOf(device)?.size).toBe(0);
  },
);

test('a list that does not arrive is not taken for an empty one', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const coach = await newCoach(app.backend());
  const loadWhere = (fault: Fault) => {
    // Without digests the load has to ask for the lists themselves, and so it reaches the
    // disturbed one.
    disturb(/read_digests/, async () => Response.json({ code: 'PGRST202' }, { status: 404 }));
    // The fault is given three times so that repeated attempts meet it too. A request that never
    // gets through fails the load, while a clear refusal with 403 counts as an empty list.
    disturb(/client_exercise_setups/, fault, fault, fault);
    return newDevice(coach).open().load();
  };
  await expect(loadWhere(neverSent)).rejects.toThrow();
  const refused = loadWhere(async () => Response.json({ code: '42501' }, { status: 403 }));
  expect(await refused).toMatchObject({ exerciseSetups: [] });
});

test('a second start and a poll cost what has changed', async () => {
  const { coach } = await seedTestBackend(app.backend());
  const device = newDevice(coach);
  const first = await counted(() => device.open().load());
  const page = device.open();
  const second = await counted(() => page.load());
  expect(second.bytes).toBeLessThan(first.bytes / 10);
  // The digests, and the mark of the document before and after.
  expect(second.requests).toBeLessThanOrEqual(3);

  const { bookings, paymentClaims, packagePurchases, programPurchases, friendRequests, workoutMessages } = page;
  // The messages must come first, because result[0] is compared with them below.
  const lists = [
    workoutMessages,
    bookings,
    paymentClaims,
    packagePurchases,
    programPurchases,
    friendRequests,
    page.bodyComposition,
    page.bodyMeasurements,
  ];
  const poll = () => counted(() => Promise.all(lists.map((list) => list.listAll())));
  const quiet = await poll();
  // Eight lists are asked for at the same moment, yet they share one request as long as nothing
  // has changed.
  expect(quiet.requests).toBe(1);
  expect(quiet.bytes).toBeLessThan(5000);
  expect(quiet.result[0]).toEqual(second.result.workoutMessages);

  const [message, ...others] = second.result.workoutMessages;
  await app.backend().sql('delete from workout_messages where id = $1', [toDbId(message?.id ?? '')]);
  const news = await poll();
  // One request more than a quiet poll, for the list that has changed. The poll after it is back
  // to one, so the deletion is not fetched twice.
  expect([news.requests, news.result[0]]).toEqual([2, others]);
  expect((await poll()).requests).toBe(1);
});
