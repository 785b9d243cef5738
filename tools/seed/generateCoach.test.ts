/*
 * Checks the generated document without a database: its size, its ids, that normalizing leaves it
 * alone, that the options alone decide it, and that bad sizes are refused. Each document is built
 * in the describe body, so an error there stops the file while its tests are being collected.
 */
import { describe, expect, test } from 'vitest';
import { isCloudId } from '@/core/ids/dbIds';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import { generateCoach } from './generateCoach';
import { SMALL_SIZE } from './sizes';

const today = '2026-03-29';

// Two rows sit at the edge of what is accepted: 60 clients pass here and 61 are refused below, and
// 600 sessions for 3 clients make 200 each, while 401 for 2 are refused.
describe.each([
  { today, ...SMALL_SIZE },
  { today: '2028-02-29', clients: 60, sessions: 3000, sets: 9001 },
  { today: '2026-10-24', clients: 3, sessions: 600, sets: 0 },
  { today, clients: 1, sessions: 0, sets: 0 },
])('$clients clients, $sessions sessions, $sets sets on $today', (options) => {
  const { state } = generateCoach(options);

  test('has the size asked for, and ids that the backend can store', () => {
    const { clients, sessions, workoutSets } = state;
    expect([clients.length, sessions.length, workoutSets.length]).toEqual([
      options.clients,
      options.sessions,
      options.sets,
    ]);
    // Slices that are no lists and records without an id are passed over. The ids of all lists go
    // into one array, so they must differ across slices too.
    const ids = Object.values(state).flatMap((slice) =>
      Array.isArray(slice) ? slice.flatMap(({ id }) => id ?? []) : [],
    );
    expect(ids.filter((id) => !isCloudId(id))).toEqual([]);
    expect(new Set(ids).size).toBe(ids.length);
  });

  test('needs no repair', () => {
    // Slices are compared by identity: an equal copy counts as a repair, so the normalizer must
    // hand back the very same object for whatever it leaves alone.
    const repaired = Object.entries(normalizeAppState(state)).filter(
      ([name, slice]) => slice !== Reflect.get(state, name),
    );
    expect(repaired.map(([name]) => name)).toEqual([]);
  });
});

test('the same options give the same document; other ids leave the story as it is', () => {
  const told = (idSeed: number) => JSON.stringify(generateCoach({ today, ...SMALL_SIZE, idSeed }));
  const withoutIds = (text: string) => text.replace(/[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}/g, '');
  // Three texts from id seeds 1, 1 and 2 make two different ones, and a single one once the ids
  // are cut out.
  const stories = [1, 1, 2].map(told);
  expect(new Set(stories).size).toBe(2);
  expect(new Set(stories.map(withoutIds)).size).toBe(1);
});

test.each([{ clients: 61 }, { clients: 2, sessions: 401 }, { sets: Number.NaN }])('refuses %o', (size) => {
  expect(() => generateCoach({ today, ...size })).toThrow('must be a whole number');
});
