import { RestRequestError } from '@/core/rest/restErrors';
import type { RestSession } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import type { AppState } from '@/model/records/appState';
import type { ChangeTimes } from '@/persistence/changes/documentEdits';
import type { OvertakenEdit } from '@/state/dataStore';
import type { CloudTable } from './cloudTable';
import type { PendingRow, PendingRows } from './pendingRows';

/** One pass over the steps. */
export interface SaveRun {
  readonly coachId: string;
  readonly auth: { readonly current: RestSession };
  readonly pending: PendingRows;
  readonly state: AppState;
  /** The size of a request, halved after a time-out. It is kept from one save to the next. */
  readonly line: { batchLength: number };
  /** Rows that an earlier step of this run could not write. */
  readonly skipped: Set<PendingRow>;
  /** The ids of those of them that the server doesn't have at all. */
  readonly missingIds: Set<unknown>;
  readonly refusals: Refusal[];
  readonly overtaken: OvertakenEdit[];
  /** When the coach has changed the fields of this record. */
  readonly timesOf: (address: string) => ChangeTimes;
  /** Comes before a row is brought back that another device has deleted: a reset is final. */
  readonly ensureNotErased: () => Promise<void>;
}

interface Refusal {
  readonly table: CloudTable;
  readonly record: object;
  readonly error: RestRequestError;
}

/** A pending row on its way, in the columns that the step writes. */
export interface OutgoingRow {
  readonly pending: PendingRow;
  readonly row: Row;
  readonly text: string;
}

/** The database has looked at the values and said no. Any other failure would meet every row alike. */
export function isRowRefusal(error: unknown): error is RestRequestError {
  const isAboutValues = (code = '') => /^(22...|23...|42501|P0001)$/.test(code);
  return error instanceof RestRequestError && error.status !== 401 && isAboutValues(error.pgCode);
}
