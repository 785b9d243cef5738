/*
 * Looks for signs of tiredness within one exercise of one workout. The current set is compared
 * with the first one performed, its rest with the planned rest, and the pace of the last timed set
 * with that of the first. The three answers are independent, and missing data gives `unknown` or
 * no signal rather than an error.
 */
import { roundTo } from '@/core/arithmetic';
import { isFiniteNumber } from '@/core/narrow';
import type { WorkoutSet } from '@/model/records/workout';
import { isSetNotSkipped } from '@/model/workouts/session/sessionSets';

/**
 * The larger allowance applies. A planned 90 seconds allows 30 more, up to 120; a planned 240
 * allows a quarter, 60 more, up to 300.
 */
const REST_ALLOWANCE_SEC = 30;
const REST_ALLOWANCE_SHARE = 0.25;
const TEMPO_BAND = 0.2;

/** What the advice reads of a set. */
export type JudgedSet = Pick<
  WorkoutSet,
  'reps' | 'weight' | 'effort' | 'techniqueStatus' | 'restActual' | 'durationActual' | 'completionStatus'
>;

type FatigueSignal = 'repsTrend' | 'effortTrend' | 'techniqueTrend';
type RestStatus = 'unknown' | 'ok' | 'elevated' | 'exceeded';
type TempoStatus = 'unknown' | 'slowing' | 'faster' | 'stable';

export interface Fatigue {
  /**
   * The number of signals, from 0 to 3. Rest and tempo don't add to it.
   */
  readonly fatigueScore: number;
  readonly fatigueSignals: readonly FatigueSignal[];
  readonly restStatus: RestStatus;
  readonly tempoStatus: TempoStatus;
}

/** How the exercise has gone so far in this workout. */
export function assessFatigue(earlierSets: readonly JudgedSet[], current: JudgedSet, restPlannedSec?: number): Fatigue {
  // Only the earlier sets are filtered; the current one is taken as performed.
  const earlier = earlierSets.filter(isSetNotSkipped);
  const fatigueSignals = signalsOf(earlier, current);
  return {
    fatigueScore: fatigueSignals.length,
    fatigueSignals,
    restStatus: restStatusOf(current.restActual, restPlannedSec),
    tempoStatus: tempoStatusOf([...earlier, current]),
  };
}

function signalsOf(earlier: readonly JudgedSet[], current: JudgedSet): FatigueSignal[] {
  const [first] = earlier;
  // The first set has nothing to be compared with, so it gives no signals.
  if (!first) return [];
  const signals: FatigueSignal[] = [];
  // Fewer reps or more effort say something only at an equal weight. Two sets without a weight
  // count as equal.
  if (current.weight === first.weight) {
    if (current.reps < first.reps) signals.push('repsTrend');
    if (current.effort > first.effort) signals.push('effortTrend');
  }
  // Looks at earlier sets only; an issue in the current set isn't a trend yet.
  if (earlier.some((set) => set.techniqueStatus === 'issue')) signals.push('techniqueTrend');
  return signals;
}

function restStatusOf(actual: number | undefined, planned: number | undefined): RestStatus {
  if (!isFiniteNumber(actual) || !isFiniteNumber(planned) || actual <= 0 || planned <= 0) return 'unknown';
  if (actual <= planned + Math.max(REST_ALLOWANCE_SEC, planned * REST_ALLOWANCE_SHARE)) return 'ok';
  // With 90 planned, 121 to 180 seconds is elevated and more is exceeded. For plans of 30 seconds
  // or less, the allowance already covers double the rest, so `elevated` can't occur.
  return actual <= planned * 2 ? 'elevated' : 'exceeded';
}

function tempoStatusOf(sets: readonly JudgedSet[]): TempoStatus {
  // Seconds per repetition. Sets without a duration drop out, so the last pace may belong to a set
  // before the current one.
  const [first, ...later] = sets.flatMap(({ reps, durationActual = 0 }) =>
    reps > 0 && durationActual > 0 ? durationActual / reps : [],
  );
  const last = later.at(-1);
  if (first === undefined || last === undefined) return 'unknown';
  // Rounding keeps floating-point noise from pushing a change of exactly 0.2 out of the band. From
  // 3 to 3.6 seconds is stable, from 3 to 3.9 is slowing.
  const change = roundTo(last / first - 1, 9);
  if (Math.abs(change) <= TEMPO_BAND) return 'stable';
  return change > 0 ? 'slowing' : 'faster';
}
