import type { AppState } from '@/model/records/appState';
import type { Edit, OutsideWrite } from '@/persistence/changes/documentEdits';
import type { CloudTable } from './cloudTable';

/** A row on which the server and the document differ. */
export interface PendingRow {
  readonly key: string;
  /** For a deletion: the record as it was last seen. */
  readonly record: object;
  readonly deleted: boolean;
  /** The versions that the server may hold. Null: it may have no such row. */
  readonly versions: Set<object | null>;
  /** The columns that the coach has changed, with those that travel with them. The others a load has put right. */
  readonly decided: ReadonlySet<string>;
  /** The server refused this very version in an earlier save. */
  refused: boolean;
}

export type RowsByKey = Map<string, PendingRow>;

/**
 * The difference between the server and the document, kept up from one version of the document to the next. Only
 * rows that this device has changed are ever in it, so a save leaves alone what others wrote, and deletes only
 * what it has seen.
 */
export interface PendingRows {
  /** The version that the pending rows lead to. */
  state(): AppState;
  /**
   * With `restoring`, all that is new in the document is to be written, whoever recorded it. With `correcting`, nobody
   * has decided what has changed.
   */
  advance(state: AppState, options?: { readonly restoring?: boolean; readonly correcting?: boolean }): void;
  /** Notes versions that another tab or a direct call has sent, so that only later changes of them are sent. */
  learn(writes: readonly OutsideWrite[]): void;
  /** In the order in which they changed. A step takes out what it has written. */
  ofTable(table: CloudTable): RowsByKey;
  /** The records of this session or card that the document has held and dropped, whether a save deletes their rows or not. */
  droppedFrom(ownerId: string): readonly Edit[];
  /** The addresses of the records that are not saved yet, and the names of collections that are not as a whole. */
  unsaved(): ReadonlySet<string>;
}
