/*
 * Plays two tabs that hold the same unsaved edit of a new client. The first stores the card twice,
 * the second takes the edit over and saves it, and the first must then have nothing left to send.
 */
import { expect, test } from 'vitest';
import { createMemoryStorage } from '@/core/storage/keyValueStorage';
import { createMemoryDatabase } from '@/core/storage/textDatabase';
import { aClient, aState } from '@/model/testing/samples';
import { documentChanges } from '@/persistence/changes/documentEdits';
import { createDeviceMemory } from './deviceMemory';

test('a card that was added and then edited in one tab is done with when another tab has saved it', async () => {
  const storage = createMemoryStorage();
  // The tabs share the storage but no database, so word of the save can pass only through the
  // storage.
  const openTab = () =>
    createDeviceMemory({ storage, copyDatabase: createMemoryDatabase(), editsDatabase: createMemoryDatabase() });
  const [first, second] = [openTab(), openTab()];
  first.store(aState({ clients: [aClient()] }));
  const edited = aState({ clients: [aClient({ phone: '+7 222', sessionsLeft: 5 })] });
  first.store(edited);

  second.open(edited, second.keptWork([]), documentChanges(aState(), edited), []);
  await second.beginSave();
  await second.endSave(second.store(edited), new Set(), true);
  // Edits marked as saved may stay in the list.
  expect(first.keptWork([]).edits.filter(({ saved }) => !saved)).toEqual([]);
});
