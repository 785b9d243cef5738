import { useCallback, useState } from 'react';

export interface RecordSheet<T> {
  readonly open: boolean;
  /** Undefined until the first opening. It stays while the sheet slides away. */
  readonly record: T | undefined;
  /** Another one at each opening: as the `key` of a form, it makes the form start anew. */
  readonly key: number;
  show(record: T): void;
  close(): void;
}

/** A dialog that is opened for something: a record, an id, a mode. `show` and `close` keep their identity. */
export function useRecordSheet<T>(initial?: T): RecordSheet<T> {
  const [sheet, setSheet] = useState({ open: initial !== undefined, record: initial, key: 0 });
  const show = useCallback((record: T) => setSheet(({ key }) => ({ open: true, record, key: key + 1 })), []);
  const close = useCallback(() => setSheet((now) => (now.open ? { ...now, open: false } : now)), []);
  return { ...sheet, show, close };
}
