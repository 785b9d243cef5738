import { daysBetween } from '@/core/dates/localDate';
import { weekStart } from '@/core/dates/weeksAndMonths';
import { chargeSign } from '@/model/money/contracts/chargeSign';
import type { ContractEvent } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { withoutCopiedHours } from '@/model/sessions/heldSessions';
import { sessionOrder } from '@/model/sessions/sessionOrder';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { groupBy } from '@/model/slices/sliceIndex';

/** The pieces of all five houses. */
export const STREET_PIECE_COUNT = 298;

const WEEKLY_EXTRA_PIECES = 2;
const FREEZE_DAYS = 7;

type StreetSession = Pick<Session, 'id' | 'clientId' | 'date' | 'time' | 'status' | 'fromPastCoach' | 'fromNotebook'>;

export interface StreetInput {
  readonly sessions: readonly StreetSession[];
  readonly contractEvents: readonly Pick<ContractEvent, 'type' | 'sessionId'>[];
  readonly clientStatus: string;
  readonly today: LocalDate;
}

type StreetBuildEvent = { readonly sessionId: string; readonly date: LocalDate; readonly piece: number } & (
  | { readonly kind: 'piece' | 'bonus'; readonly count: number; readonly streak: number }
  | { readonly kind: 'repair'; readonly streak: number }
  | { readonly kind: 'crack' }
);

export interface StreetState {
  /** The first so many pieces of the street stand. */
  readonly placed: number;
  readonly cracked: number | null;
  readonly frozen: boolean;
  /** Held sessions since the last miss. Those with a former coach don't count: their misses were not copied. */
  readonly streak: number;
  readonly week: { readonly held: number; readonly missed: boolean };
  readonly events: readonly StreetBuildEvent[];
}

/**
 * The client's building game. A held session places a piece; a miss cracks the last one, and the next held session
 * goes into its repair; a week that has ended without a miss brings extra pieces.
 */
export function buildStreetState(input: StreetInput): StreetState {
  const thisMonday = weekStart(input.today);
  const sessions = sessionsThatCount(input);
  const counted = new Set(withoutCopiedHours(sessions));
  const weeks = groupBy(sessions, ({ date }) => weekStart(date));
  const events: StreetBuildEvent[] = [];
  let placed = 0;
  let cracked: number | null = null;
  let streak = 0;

  function place(kind: 'piece' | 'bonus', wanted: number, { id: sessionId, date }: StreetSession) {
    const count = Math.min(wanted, STREET_PIECE_COUNT - placed);
    if (count > 0) events.push({ kind, sessionId, date, piece: placed, count, streak });
    placed += count;
  }

  for (const [monday, week] of weeks) {
    for (const session of week) {
      const cause = { sessionId: session.id, date: session.date };
      if (!session.fromPastCoach && counted.has(session)) streak = isHeld(session) ? streak + 1 : 0;
      if (!isHeld(session)) {
        if (placed === 0 || cracked !== null) continue;
        cracked = placed - 1;
        events.push({ kind: 'crack', ...cause, piece: cracked });
      } else if (cracked === null) {
        place('piece', 1, session);
      } else {
        events.push({ kind: 'repair', ...cause, piece: cracked, streak });
        cracked = null;
      }
    }
    const last = week.at(-1);
    if (last && monday < thisMonday && week.every(isHeld)) place('bonus', WEEKLY_EXTRA_PIECES, last);
  }

  const lastHeld = sessions.findLast(isHeld);
  const isIdle = lastHeld !== undefined && daysBetween(lastHeld.date, input.today) >= FREEZE_DAYS;
  const thisWeek = weeks.get(thisMonday) ?? [];
  return {
    placed,
    cracked,
    frozen: isIdle && input.clientStatus !== 'paused',
    streak,
    week: { held: withoutCopiedHours(thisWeek.filter(isHeld)).length, missed: !thisWeek.every(isHeld) },
    events,
  };
}

/** Held sessions and misses, in order. A cancellation is a miss only while it is charged. */
function sessionsThatCount({ sessions, contractEvents, today }: StreetInput): StreetSession[] {
  const charges = new Map<string, number>();
  for (const event of contractEvents) {
    const { sessionId } = event;
    if (sessionId) charges.set(sessionId, (charges.get(sessionId) ?? 0) + chargeSign(event));
  }
  const isMiss = ({ id, status }: StreetSession) =>
    status === 'no_show' || (status === 'cancelled' && (charges.get(id) ?? 0) > 0);
  return sessions.filter((session) => session.date <= today && (isHeld(session) || isMiss(session))).sort(sessionOrder);
}

function isHeld({ status }: StreetSession): boolean {
  return isHeldStatus(status);
}
