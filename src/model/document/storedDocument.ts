import { patched } from '@/core/fields';
import { createId } from '@/core/ids/createId';
import { isRecord, isText } from '@/core/narrow';
import type { AppState } from '@/model/records/appState';
import { updateEach } from '@/model/slices/listEdits';

const REQUIRED_SLICES = ['clients', 'exercises', 'programs', 'notes', 'sessions'] as const;

/**
 * A document as an older or a newer version may have written it: any slice but the first five can be missing, and
 * any field can be missing or odd. Only `normalizeAppState` makes an `AppState` of it.
 */
export type StoredDocument = Partial<AppState> & Pick<AppState, (typeof REQUIRED_SLICES)[number]>;

export function isAppStateShape(value: unknown): value is StoredDocument {
  return isRecord(value) && REQUIRED_SLICES.every((slice) => Array.isArray(value[slice]));
}

export function asList<T>(value: readonly T[] | undefined): readonly T[] {
  return Array.isArray(value) ? value : [];
}

/** Early versions stored sessions without ids. The one repair that makes ids, so it stands apart from the others. */
export function ensureSessionIds(document: StoredDocument, newId = () => createId('se')): StoredDocument {
  const sessions = updateEach(asList(document.sessions), (session) =>
    isText(session.id) && session.id.trim() !== '' ? session : { ...session, id: newId() },
  );
  return patched(document, { sessions });
}
