import type { AppState } from '@/model/records/appState';

/** The slices that an action makes anew. One that comes back as it was is no change. */
export type Changes = Partial<AppState>;

export const UNCHANGED: Changes = {};

/**
 * What each action type does. An effect's second parameter is the action's payload and its third the fields beside the
 * payload: `AppAction` is read off these tables, so an action is declared in one place.
 */
export type Effects = Readonly<Record<string, (state: AppState, payload: never, extras: never) => Changes>>;
