import { nowInstant } from '@/core/dates/instant';
import { createId } from '@/core/ids/createId';
import type { Stamp } from '@/model/money/stamp';
import type { AppState } from '@/model/records/appState';
import type { BookingRequest } from '@/model/records/schedule';
import type { Instant } from '@/model/records/values';
import type { AppAction } from '@/state/appReducer';
import type { ConfirmedBooking, DataStore, ServerGroups } from '@/state/dataStore';

/**
 * What the actions need of the store. A member that changes what other people see asks the server first and
 * dispatches only what the server has accepted; without that group of the data store it only dispatches.
 */
export interface ActionContext {
  /** Always the newest: read it again after waiting for the server. */
  readonly getState: () => AppState;
  /** Several actions build on each other and make one change. */
  readonly dispatch: (...actions: readonly AppAction[]) => void;
  /** Not its repositories nor its save: what an action writes past the document, the next save would undo. */
  readonly dataStore: Partial<ServerGroups> & Pick<DataStore, 'canStore'>;
  /** The accepted booking requests that are being decided, or have been. */
  readonly confirmationsInFlight: Set<string>;
  /** By request. The server may have confirmed them, and only a refresh will tell. */
  readonly unansweredBookings: Map<string, Booking>;
  /** Runs `run` once a saved state passes `isFree`. */
  readonly removeFilesWhenSaved: (isFree: (state: AppState) => boolean, run: () => unknown) => void;
  /** Whether the server holds every edit. */
  readonly isSettled: () => boolean;
  /** Completes once the server holds every edit. */
  readonly whenSettled: () => Promise<void>;
  /** Reads the document anew while the coach works on. For what no poll brings. */
  readonly reload: () => void;
  /** The same for a document that is good enough as it is: gives false when the server does not answer. */
  readonly refresh: () => Promise<boolean>;
  /** Edits are on their way to the server. */
  readonly isSaving: () => boolean;
  /** The device forgets its copy, unless that holds unsaved edits. */
  readonly signOut: () => void;
  /** From now on nothing is saved, on the server or on the device. */
  readonly closeDeletedAccount: () => void;
}

/** What the coach has said yes to. */
export interface Booking extends ConfirmedBooking {
  readonly kind: BookingRequest['kind'];
  readonly resolvedAt: Instant;
}

/** A record as a form gives it: one that is new has no id and no time of creation yet. */
export type Draft<T> = Omit<T, 'id' | 'createdAt'> & {
  readonly id?: string | undefined;
  readonly createdAt?: string | undefined;
};

export function stampNow(): Stamp {
  return { now: nowInstant(), newId: createId };
}

/** Takes over what the server lists; a data store without that list brings nothing. */
export function refreshWith<T>(
  { dispatch }: ActionContext,
  group: { listAll(): Promise<T> } | undefined,
  merge: (list: T) => AppAction,
): () => Promise<void> {
  return async () => {
    if (group) dispatch(merge(await group.listAll()));
  };
}
