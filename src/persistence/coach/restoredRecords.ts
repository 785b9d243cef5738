/** A poll replaces a list with the server's. What a backup has brought and no save has delivered yet must outlast it. */
import type { ListSlice, RecordOf } from '@/model/records/appState';
import { COLLECTIONS, type CollectionName } from '@/persistence/changes/collections';
import type { DeviceMemory } from '@/persistence/offline/deviceMemory';

export type PolledSlice = ListSlice & CollectionName;
export type MissingFrom<Slice extends PolledSlice> = (answer: readonly RecordOf<Slice>[]) => RecordOf<Slice>[];

export function watchRestored<Slice extends PolledSlice>(
  device: Pick<DeviceMemory, 'unsavedKeys' | 'currentState'>,
  slice: Slice,
): MissingFrom<Slice> {
  const { keyOf, isWrittenDirectly } = COLLECTIONS[slice];
  // The save may deliver them while the answer is on its way.
  const unsavedAtStart = device.unsavedKeys(slice);
  return (answer) => {
    const missing = new Set([...unsavedAtStart, ...device.unsavedKeys(slice)]);
    if (missing.size === 0) return [];
    for (const record of answer) missing.delete(keyOf(record));
    const own: readonly RecordOf<Slice>[] = device.currentState()?.[slice] ?? [];
    return own.filter((record) => isWrittenDirectly?.(record) && missing.has(keyOf(record)));
  };
}
