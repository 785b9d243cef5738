import type { AppState } from '@/model/records/appState';
import { withFieldsOf } from './changedFields';
import type { DocumentChange } from './documentEdits';

/** A client's own conditions begin as a copy of the general ones: the coach has chosen only what differs from those. */
export function sinceCopied(change: DocumentChange, { regulation }: AppState): DocumentChange {
  const { collection, before, record } = change;
  return collection === 'clientPolicyOverrides' && record && !before
    ? { ...change, before: withFieldsOf({}, regulation, Object.keys(record)) }
    : change;
}
