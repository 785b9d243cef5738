import { createCell, type Watched } from '@/core/cell';
import { mergeKeepingIdentity } from '@/core/polling/mergeKeepingIdentity';
import { type ClientBundle, isLinked, type LinkedBundle } from '@/model/client-app/clientBundle';

/** Shows a change at once. A refresh that is under way is dropped, because it may not know of the change. */
export type UpdateData = (change: (data: LinkedBundle) => LinkedBundle) => void;

interface BundleKeeper {
  /** Null until the first load has succeeded. */
  readonly bundle: Watched<ClientBundle | null>;
  /** Counts the finished refreshes, for screens that keep data of their own in step with the bundle. */
  readonly liveTick: Watched<number>;
  readonly updateData: UpdateData;
  load(): Promise<void>;
  /** A failure leaves the bundle as it was. */
  refresh(): Promise<'done' | 'card-gone'>;
}

/** Holds the client's data and keeps the server's older state from overwriting what he has just done. */
export function createBundleKeeper(
  read: (known: ClientBundle | null) => Promise<ClientBundle>,
  isWriting: () => boolean,
): BundleKeeper {
  const bundle = createCell<ClientBundle | null>(null);
  const liveTick = createCell(0);
  let localEditCount = 0;

  return {
    bundle,
    liveTick,
    updateData(change) {
      const current = bundle.get();
      if (!current || !isLinked(current)) return;
      localEditCount += 1;
      bundle.set(change(current));
    },
    load: async () => bundle.set(await read(bundle.get())),
    async refresh() {
      if (isWriting()) return 'done';
      const editsBefore = localEditCount;
      const fresh = await read(bundle.get());
      const current = bundle.get();
      if (current && !isWriting() && localEditCount === editsBefore) {
        if (isLinked(current) && !isLinked(fresh)) return 'card-gone';
        bundle.set(mergeKeepingIdentity(current, fresh));
      }
      liveTick.set(liveTick.get() + 1);
      return 'done';
    },
  };
}
