import type { Instant, LocalDate, TimeOfDay } from './values';

export const CLIENT_STATUSES = ['active', 'paused', 'finished', 'archived', 'deleted'] as const;
export type ClientStatus = (typeof CLIENT_STATUSES)[number];

export const GENDERS = ['male', 'female'] as const;
export type Gender = (typeof GENDERS)[number];

/** What the coach allows a client, and what he has sent to him. One that is off is absent. */
export interface ClientSwitches {
  readonly selfWorkouts?: true;
  readonly clientEditSets?: true;
  readonly clientEditExercises?: true;
  readonly telegramReminder?: true;
  readonly telegramReminderTime?: TimeOfDay;
  /** No Telegram notices about the end of a package and about debt. */
  readonly telegramBlockNoticeOff?: true;
  readonly shopEnabled?: true;
  readonly shopHiddenVariantIds?: readonly string[];
}

/** A client's card. One with the status `deleted` is a tombstone that keeps his money history readable. */
export interface Client extends ClientSwitches {
  readonly id: string;
  readonly name: string;
  readonly initials: string;
  readonly color: string;
  readonly goal: string;
  readonly status: ClientStatus;
  readonly gender?: Gender;
  readonly phone: string;
  readonly birthDate?: LocalDate;
  /** The balance from before packages existed; a package keeps its own. */
  readonly sessionsLeft: number;
  readonly programId: string | null;
  /** The family member who pays for this client. */
  readonly payerClientId?: string;
  /** The payer may see this client's data; stands only beside `payerClientId`. */
  readonly guardianView?: true;
  readonly joinedAt: LocalDate;
  readonly tags: readonly string[];
  readonly healthNotes?: string;
  /** The client changed his health notes himself, and the coach has not acknowledged it yet. */
  readonly healthNotesClientChangedAt?: Instant;
  /** The client linked his account, and the coach has not acknowledged it yet. */
  readonly clientJoinedAt?: Instant;
  /** The client moved to another coach, and this one has not acknowledged it yet. */
  readonly clientLeftAt?: Instant;
  /** The client has moved to another coach and has not come back. */
  readonly hasLeft?: true;
  /** What the card shows only because the client has entered it himself. */
  readonly ownEntries?: { readonly phone?: string; readonly gender?: Gender; readonly birthDate?: LocalDate };
  /** The cards that have been merged into this one. */
  readonly mergedIds?: readonly string[];
}

export const FRIEND_REQUEST_STATUSES = ['pending', 'accepted', 'declined', 'withdrawn'] as const;
type FriendRequestStatus = (typeof FRIEND_REQUEST_STATUSES)[number];

export interface FriendRequest {
  readonly id: string;
  readonly referrerClientId: string | null;
  readonly name: string;
  readonly initials: string;
  readonly color: string;
  readonly status: FriendRequestStatus;
  readonly wasClient: boolean;
  /** The card made for the friend. */
  readonly clientId: string | null;
  readonly createdAt: Instant;
  readonly resolvedAt: Instant | null;
}
