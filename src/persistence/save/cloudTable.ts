import type { Row } from '@/core/rest/selectAll';
import type { AppState } from '@/model/records/appState';
import type { CollectionName } from '@/persistence/changes/collections';
import type { CloudState } from './cloudState';

/** What is stored in one table, and by which key. */
export interface CloudTable<T extends object = object> {
  readonly name: string;
  /** The part of the document that the rows are made of. */
  readonly collection: CollectionName;
  /** The records that have a row. Nothing: the table takes only records that a backup brings back. */
  select?(cloud: CloudState): readonly T[];
  toRow(record: T, coachId: string, state: AppState): Row;
  /** Tells the rows apart, where the key of the collection does not. */
  keyOf?(record: T): string;
  /** The records of the document that are not saved while this row is not. By default the one that it is made of. */
  sourcesOf?(record: T): readonly string[];
  /** Whether a record that a backup brings back belongs here. */
  takesRestored?(record: T, state: AppState): boolean;
  /** The ids that go into uuid columns. */
  idsOf?(record: T): readonly unknown[];
  /** Columns that are written by calls of their own, and so by a save only when it creates the row. */
  firstColumns?(record: T): Row;
  /** All that the server keeps of it is a name: it comes back whole, as a new row. */
  isStub?(record: T): boolean;
  /** Columns that name a row which must exist first, beside those of the owners. */
  readonly parents?: readonly string[];
  /** The columns of the conflict, where they are not the primary key. */
  readonly conflict?: string;
  /** Its key is no id of its own, but a client or a month: two devices may make the same row. */
  readonly sharedKey?: true;
  /** It tells when it was made, by this device's clock. The server puts that right where it is fast. */
  readonly isMark?: true;
  /** An existing row is never changed. */
  readonly insertOnly?: true;
  /** How a row is found for deletion. Nothing: rows are never deleted. */
  readonly deletion?: { readonly column: string; readonly ofCoach: boolean; readonly filter?: string };
}
