/*
 * Picks the release notes for a role out of a table keyed by version. The history and the notes to
 * show at start both read the table through `notesOf`, which turns a missing version or role into
 * an empty list. Entries left without notes are dropped, so a caller never gets an empty one.
 */
import type { NewsRole, TargetOf, WhatsNewEntry, WhatsNewItem, WhatsNewTable } from './whatsNewItem';

/** Every version that has notes for the role, newest first. */
export function whatsNewHistory<Role extends NewsRole>(
  role: Role,
  table: WhatsNewTable,
): WhatsNewEntry<TargetOf[Role]>[] {
  return Object.keys(table)
    .sort(newestFirst)
    .map((version) => ({ version, items: notesOf(version, role, table) }))
    .filter(hasNotes);
}

export function filterReachableNotes<Target extends string>(
  entries: readonly WhatsNewEntry<Target>[],
  canGo: (target: Target) => boolean,
): WhatsNewEntry<Target>[] {
  return entries
    .map(({ version, items }) => ({ version, items: items.filter(({ go }) => go === undefined || canGo(go)) }))
    .filter(hasNotes);
}

/** Only the running version's notes: those of versions that he has skipped are in the history. */
export function whatsNewToShow<Role extends NewsRole>(
  seenVersion: string | null,
  appVersion: string,
  role: Role,
  table: WhatsNewTable,
): readonly WhatsNewItem<TargetOf[Role]>[] | null {
  const items = notesOf(appVersion, role, table);
  // Compares for equality, not for order: any other seen version, even a newer one, brings the
  // notes up.
  return seenVersion !== appVersion && items.length > 0 ? items : null;
}

function notesOf<Role extends NewsRole>(
  version: string,
  role: Role,
  table: WhatsNewTable,
): readonly WhatsNewItem<TargetOf[Role]>[] {
  const byRole: WhatsNewTable[string] = table[version] ?? {};
  return byRole[role] ?? [];
}

function hasNotes({ items }: WhatsNewEntry): boolean {
  return items.length > 0;
}

function newestFirst(a: string, b: string): number {
  const [majorA = 0, minorA = 0] = a.split('.').map(Number);
  const [majorB = 0, minorB = 0] = b.split('.').map(Number);
  // For 11.10 and 11.9 the majors cancel to 0 and the minors decide, 10 before 9. '15' has no
  // minor part and counts as 15.0.
  return majorB - majorA || minorB - minorA;
}
