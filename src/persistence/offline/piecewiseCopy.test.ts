/*
 * Puts one long list of sets through 65 edits, and after each writes the copy and checks it by two
 * routes. A second copy over the same map reads the list back, and the map's new keys show how
 * much the write has stored. Each edit works on the result of the one before, so their order
 * matters.
 */
import { expect, test } from 'vitest';
import { createMemoryDatabase } from '@/core/storage/textDatabase';
import type { WorkoutSet } from '@/model/records/workout';
import { appended, replaceRecord, withoutRecords } from '@/model/slices/listEdits';
import { aClient, aSession, aSet, aState } from '@/model/testing/samples';
import { createPiecewiseCopy } from './piecewiseCopy';

type Sets = readonly WorkoutSet[];

const savedAt = '2026-03-05T10:00:00.000Z';
/**
 * Ids are hexadecimal: numbered(5000, 60) gives ws-1388 to ws-13c3, clear of the ws-1 to ws-5dc of
 * the first 1500.
 */
const numbered = (from: number, count: number) =>
  Array.from({ length: count }, (_, at) => aSet({ id: `ws-${(from + at).toString(16)}` }));
const at = (sets: Sets, ...places: number[]) => places.flatMap((place) => sets[place] ?? []);
const setsIn = (text: string) => text.match(/"ws-/g) ?? [];

test('edit after edit reads back whole, writes little, and leaves no piece behind', async () => {
  const texts = new Map<string, string>();
  const copy = createPiecewiseCopy(createMemoryDatabase(texts));
  const edits: ((sets: Sets) => Sets)[] = [
    ...numbered(5000, 60).map((set) => (sets: Sets) => appended(sets, [set])),
    (sets) => replaceRecord(sets, sets[0], aSet({ id: 'ws-first' })),
    (sets) => replaceRecord(sets, sets.at(-30), aSet({ id: 'ws-recent' })),
    (sets) => withoutRecords(sets, at(sets, 255, 256)),
    (sets) => withoutRecords(sets, at(sets, 900, 20)),
    (sets) => sets.slice(0, -70),
  ];
  let state = aState({ clients: [aClient()], sessions: [aSession()], workoutSets: numbered(1, 1500) });
  await copy.write({ state, savedAt });

  for (const [step, edit] of edits.entries()) {
    const before = new Set(texts.keys());
    const { length } = state.workoutSets;
    state = { ...state, workoutSets: edit(state.workoutSets) };
    await copy.write({ state, savedAt });
    // A new copy has no version in memory, so what it returns must come from the stored texts.
    const read = await createPiecewiseCopy(createMemoryDatabase(texts)).read();
    expect(JSON.stringify(read?.state.workoutSets)).toBe(JSON.stringify(state.workoutSets));

    const written = [...texts].filter(([key]) => !before.has(key)).flatMap(([, text]) => setsIn(text));
    // The first 60 steps append one set each and may store 24 at most; a later edit may store half
    // the list.
    expect(written.length).toBeLessThanOrEqual(step < 60 ? 24 : length / 2);
  }
  // Replacements keep the number, so 1486 sets remain; a leftover piece would raise the count.
  expect([...texts.values()].flatMap(setsIn)).toHaveLength(1500 + 60 - 2 - 2 - 70);
});
