import { streetPlotEnd, streetPlotOfPiece, streetPlotStart } from '@/body/street/streetPlots';
import type { StreetState } from '@/model/street/streetState';
import type { StreetSeenState } from './seenStreet';

/** What has happened to the street since the client last saw it. */
export interface StreetChange {
  readonly repair: number | null;
  readonly crack: number | null;
  /** The pieces that are shown falling: from this one up to, but without, `to`. */
  readonly from: number;
  readonly to: number;
  /** Those of them that are a week's reward. */
  readonly bonus: readonly number[];
  /** The one of them that begins a house. */
  readonly start: number | null;
  /** The plot whose house they finish. */
  readonly houseDone: number | null;
  /** The longest streak reached that is worth a banner, and that no miss has ended since. */
  readonly streak: number | null;
  /** The building goes on after a frost. */
  readonly resumed: boolean;
}

const MOST_FALLING_PIECES = 3;

/** Null on a first visit and when there is nothing to show. */
export function streetBuildDiff(state: StreetState, seen: StreetSeenState | null): StreetChange | null {
  if (!seen) return null;
  const { placed: to, events } = state;
  const crackMoved = seen.cracked !== state.cracked;
  const from = Math.min(to, Math.max(seen.placed, to - MOST_FALLING_PIECES));
  if (from === to && !crackMoved) return null;

  const repair = crackMoved ? seen.cracked : null;
  const falling = Array.from({ length: to - from }, (_, offset) => from + offset);
  const isBonus = (index: number) =>
    events.some((event) => event.kind === 'bonus' && index >= event.piece && index < event.piece + event.count);
  const finishing = falling.findLast((index) => index + 1 === streetPlotEnd(streetPlotOfPiece(index)));
  const streaks = events.flatMap((event) => {
    if (event.kind === 'crack' || event.kind === 'bonus' || event.streak > state.streak) return [];
    const isNews = event.kind === 'repair' ? event.piece === repair : event.piece >= seen.placed;
    return isNews && isMilestoneCount(event.streak) ? event.streak : [];
  });
  return {
    repair,
    crack: crackMoved ? state.cracked : null,
    from,
    to,
    bonus: falling.filter(isBonus),
    start: falling.find((index) => index === streetPlotStart(streetPlotOfPiece(index))) ?? null,
    houseDone: finishing === undefined ? null : streetPlotOfPiece(finishing),
    streak: streaks.length > 0 ? Math.max(...streaks) : null,
    resumed: seen.frozen && !state.frozen && to > from,
  };
}

function isMilestoneCount(streak: number): boolean {
  return streak === 3 || streak === 5 || (streak >= 10 && streak % 10 === 0);
}
