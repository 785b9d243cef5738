import { useCallback, useId, useState } from 'react';

export interface RecordSheet<T> {
  readonly open: boolean;
  /** Undefined until the first opening. It stays while the sheet slides away. */
  readonly record: T | undefined;
  /** Another one at each opening, and for each dialog: as the `key` of a form, it makes the form start anew. */
  readonly key: string;
  show(record: T): void;
  close(): void;
}

/** A dialog that is opened for something: a record, an id, a mode. `show` and `close` keep their identity. */
export function useRecordSheet<T>(initial?: T): RecordSheet<T> {
  const id = useId();
  const [{ openings, ...sheet }, setSheet] = useState({ open: initial !== undefined, record: initial, openings: 0 });
  const show = useCallback(
    (record: T) => setSheet((last) => ({ open: true, record, openings: last.openings + 1 })),
    [],
  );
  const close = useCallback(() => setSheet((now) => (now.open ? { ...now, open: false } : now)), []);
  return { ...sheet, key: id + openings, show, close };
}
