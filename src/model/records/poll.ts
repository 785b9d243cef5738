import type { Instant } from './values';

/** One per client who got it. */
export interface Announcement {
  readonly id: string;
  readonly clientId: string;
  readonly body: string;
  readonly imagePath?: string;
  readonly createdAt: Instant;
}

export interface NewPoll {
  readonly question: string;
  readonly options: readonly string[];
  /** A client may write an answer of his own. */
  readonly allowOwn: boolean;
}

/** One client's copy of a poll, with his answer. */
export interface ClientPoll extends NewPoll {
  readonly id: string;
  /** The same in all copies of one poll. */
  readonly pollId: string;
  readonly clientId: string;
  readonly createdAt: Instant;
  /** An index into `options`. */
  readonly choice: number | null;
  readonly ownText: string | null;
  readonly answeredAt: Instant | null;
}
