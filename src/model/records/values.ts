/** A local calendar date, YYYY-MM-DD. */
export type LocalDate = string;

/** A time of day, HH:MM; the end of a day may be "24:00". */
export type TimeOfDay = string;

/** A month, YYYY-MM. */
export type Month = string;

/**
 * An ISO 8601 text in UTC. The application writes "Z", the server "+00:00" with microseconds:
 * instants are compared as text, and a stored one is never rewritten.
 */
export type Instant = string;

/** Roubles; every sum is rounded to 0.01. */
export type Money = number;
