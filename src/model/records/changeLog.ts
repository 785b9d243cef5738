import type { Instant } from './values';

export const CHANGE_OPS = ['insert', 'update', 'delete'] as const;
export const CHANGE_ACTORS = ['coach', 'client', 'system', 'other'] as const;

/** One change of one row, from the journal that the backend keeps. */
export interface ChangeLogEntry {
  /** The journal's row number as text; the next page is asked for before it. */
  readonly id: string;
  readonly changedAt: Instant;
  readonly table: string;
  readonly op: (typeof CHANGE_OPS)[number];
  readonly actor: (typeof CHANGE_ACTORS)[number];
  /** The row's columns under the backend's names; null before an insert and after a delete. */
  readonly before: Readonly<Record<string, unknown>> | null;
  readonly after: Readonly<Record<string, unknown>> | null;
  /** Null when either device is unknown. */
  readonly thisDevice: boolean | null;
  readonly userAgent: string | null;
}
