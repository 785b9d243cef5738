/** A poll replaces a list with the server's. What a backup has brought and no save has delivered yet must outlast it. */
import type { ListSlice, RecordOf } from '@/model/records/appState';
import { COLLECTIONS, type CollectionName } from '@/persistence/changes/collections';
import type { DeviceMemory } from '@/persistence/offline/deviceMemory';

export type PolledSlice = ListSlice & CollectionName;
export type WithRestored<Slice extends PolledSlice> = (
  answer: readonly RecordOf<Slice>[],
) => readonly RecordOf<Slice>[];

/** Of the document's records those that are asked for: a workout asks every few seconds, and not for the sets of years. */
export type Part<Slice extends PolledSlice> = (all: readonly RecordOf<Slice>[]) => readonly RecordOf<Slice>[];

export function watchRestored<Slice extends PolledSlice>(
  device: Pick<DeviceMemory, 'unsavedKeys' | 'currentState'>,
  slice: Slice,
  asked: Part<Slice> = (all) => all,
): WithRestored<Slice> {
  const { keyOf, isWrittenDirectly } = COLLECTIONS[slice];
  // The save may deliver them while the answer is on its way.
  const unsavedAtStart = device.unsavedKeys(slice);
  return (answer) => {
    const unsaved = new Set([...unsavedAtStart, ...device.unsavedKeys(slice)]);
    if (unsaved.size === 0) return answer;
    const own: readonly RecordOf<Slice>[] = device.currentState()?.[slice] ?? [];
    const restored = asked(own).filter((record) => isWrittenDirectly?.(record) && unsaved.has(keyOf(record)));
    const keys = new Set(restored.map(keyOf));
    return [...answer.filter((record) => !keys.has(keyOf(record))), ...restored];
  };
}
