/*
 * Runs add, update and remove against a store held in one variable, each call awaited because it
 * loads what the one before saved.
 */
import { expect, test } from 'vitest';
import { aSession, aState } from '@/model/testing/samples';
import { createDocumentRepositories } from './documentRepositories';

test('a repository edits its slice of the stored document, a new record first', async () => {
  let stored = aState({ sessions: [aSession({ id: 'a' }), aSession({ id: 'b' })] });
  const { sessions } = createDocumentRepositories({
    load: async () => stored,
    async save(state) {
      stored = state;
    },
  });
  await sessions.add(aSession({ id: 'c' }));
  await sessions.update(aSession({ id: 'a', time: '12:00' }));
  // An update of an id that isn't stored must leave the list as it was and not add the record.
  await sessions.update(aSession({ id: 'unknown' }));
  await sessions.remove('b');
  expect(stored).toEqual(aState({ sessions: [aSession({ id: 'c' }), aSession({ id: 'a', time: '12:00' })] }));
  // A removed record reads as null, not as an error.
  expect(await sessions.getById('b')).toBeNull();
});
