/*
 * Seeds a real backend in both ways and reads the result back through the logins, as the coach and
 * his clients would. One backend serves the whole file, so rows of the first test are still there
 * in the second, which therefore compares counts before and after instead of expecting fixed
 * totals.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { toDbId } from '@/core/ids/dbIds';
import { isProfileComplete } from '@/model/profile/profileFields';
import { asNumber, asText } from '@/persistence/rows/columns';
import { fromContractRow } from '@/persistence/rows/contractRows';
import type { Database } from '../../backend/local/database';
import { openDataFolder } from '../../backend/local/dataFolder';
import { startTestBackend, type TestBackend } from '../../backend/local/testBackend';
import { list, read } from '../../backend/tests/support/steps';
import { generateCoach } from './generateCoach';
import { seedDatabase } from './seedDatabase';
import { seedTestBackend } from './seedTestBackend';
import { SMALL_SIZE } from './sizes';

// In milliseconds: a minute for each test and each hook.
vi.setConfig({ testTimeout: 60_000, hookTimeout: 60_000 });

let backend: TestBackend;
let db: Database;

beforeAll(async () => {
  backend = await startTestBackend({
    async openData(folder) {
      const data = await openDataFolder(folder);
      // The backend opens its data through this function, which keeps the database handle on the
      // way, since seedDatabase is to run on the database itself. The handle is set only once
      // beforeAll has run.
      db = data.db;
      return data;
    },
  });
});
afterAll(() => backend.close());

test('the coach finds his profile and his document, and each client his own sessions', async () => {
  const { coach, clients, state } = await seedTestBackend(backend);
  const [row = {}] = await read(coach, 'coaches');
  const born = {
    birthYear: asNumber(row['birth_year']),
    birthMonth: asNumber(row['birth_month']),
    birthDay: asNumber(row['birth_day']),
  };
  const names = { firstName: asText(row['first_name']), lastName: asText(row['last_name']), displayName: null };
  expect(isProfileComplete({ ...born, ...names, gender: row['gender'] === 'male' ? 'male' : null }, 2026)).toBe(true);
  expect(row['migration_status']).not.toBe('pending');

  const stored = (await read(coach, 'active_contracts')).map(fromContractRow);
  // Maps from id to sessions left are compared regardless of order, so the order in which the rows
  // arrive does not matter.
  const left = (contracts: typeof state.activeContracts) => new Map(contracts.map((it) => [it.id, it.sessionsLeft]));
  expect(left(stored)).toEqual(left(state.activeContracts));
  expect(await read(coach, 'workout_sets?select=id')).toHaveLength(SMALL_SIZE.sets);
  expect(await read(coach, 'payment_claims?status=eq.pending')).toHaveLength(1);

  // Without this check the loop below would pass on an empty list.
  expect(clients).toHaveLength(6);
  for (const client of clients) {
    // The backend answers with database ids, so those of the document are converted first. Both
    // sides are sorted because only the set of sessions counts, not its order.
    const own = state.sessions.filter(({ clientId }) => clientId === client.card.id).map(({ id }) => toDbId(id));
    expect((await list(client, 'list_my_sessions')).map(({ id }) => id).sort()).toEqual(own.sort());
  }
});

test('seeding again replaces the seeded people and nobody else', async () => {
  // These users come from the backend's own sign-up and not from createLogin, so they lack the
  // mark and must outlive both seedings.
  const byHand = await seedTestBackend(backend, { clients: 2, sessions: 10 });
  // Only the id seed differs between the runs, so both store the same number of rows under
  // different ids.
  const seed = (idSeed: number) => seedDatabase(db, generateCoach({ today: '2026-03-05', ...SMALL_SIZE, idSeed }));
  const count = () =>
    backend.sql('select (select count(*) from auth.users) users, (select count(*) from sessions) sessions');
  const first = await seed(1);
  const before = await count();
  const second = await seed(2);

  expect([first.replacedEarlier, second.replacedEarlier]).toEqual([false, true]);
  // Equal totals show that the second run took the place of the first: had it only added, both
  // numbers would have grown.
  expect(await count()).toEqual(before);
  expect(await read(byHand.coach, 'sessions')).toHaveLength(10);
  // The coach is the first login in the list. His address is the same in both runs and only the
  // password is new, so the earlier password must be refused and the later one must work.
  const [earlier, later] = [first, second].map(({ logins }) => logins[0] ?? { email: '', password: '' });
  await expect(backend.signIn(earlier?.email ?? '', earlier?.password ?? '')).rejects.toThrow('400');
  expect(await read(await backend.signIn(later?.email ?? '', later?.password ?? ''), 'clients')).toHaveLength(12);
});
