export interface CoachSize {
  readonly clients: number;
  /** Past and planned together. */
  readonly sessions: number;
  /** Met exactly, unless the held sessions are too few to carry them. */
  readonly sets: number;
}

/** The largest document that the application is built for. */
export const FULL_SIZE: CoachSize = { clients: 60, sessions: 12_000, sets: 250_000 };

/** Two years of an ordinary practice. */
export const USUAL_SIZE: CoachSize = { clients: 24, sessions: 3000, sets: 45_000 };

/** A few months, with one client of every kind. */
export const SMALL_SIZE: CoachSize = { clients: 12, sessions: 240, sets: 2000 };

/** A size that is not given follows from the one before it, in the proportions of the full size. */
export function completeSize(given: Partial<CoachSize>): CoachSize {
  const clients = checked('clients', given.clients ?? FULL_SIZE.clients, 1, FULL_SIZE.clients);
  const mostSessions = (clients * FULL_SIZE.sessions) / FULL_SIZE.clients;
  const sessions = checked(`sessions of ${clients} clients`, given.sessions ?? mostSessions, 0, mostSessions);
  const usualSets = Math.round((sessions * FULL_SIZE.sets) / FULL_SIZE.sessions);
  return { clients, sessions, sets: checked('sets', given.sets ?? usualSets, 0, FULL_SIZE.sets) };
}

function checked(what: string, count: number, least: number, most: number): number {
  if (Number.isInteger(count) && count >= least && count <= most) return count;
  throw new Error(`The number of ${what} must be a whole number from ${least} to ${most}.`);
}
