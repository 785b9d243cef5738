/** What the period added to each exercise. A record is judged against the whole history, also that before the period. */
import { roundTo } from '@/core/arithmetic';
import { compareText } from '@/core/text/compareText';
import { bestSet, compareSets, estimateOneRepMax } from '@/model/progress/compactSets';
import { computeExerciseProgress, type ExerciseProgress } from '@/model/progress/exerciseProgress';
import { collectExercisePerformances, type ExercisePerformance } from '@/model/progress/performances';
import { computeProgressSummary } from '@/model/progress/progressSummary';
import type { LocalDate } from '@/model/records/values';
import { type ExportBundle, type ExportPeriod, inPeriod } from './exportSource';

/**
 * How many of the most frequent weight exercises are followed month by month.
 */
const KEY_LIFTS = 3;

export interface ExportExercise {
  readonly name: string;
  readonly first: LocalDate;
  readonly firstWeight: number | null;
  readonly best: number | null;
  readonly bestReps: number;
  readonly bestOn: LocalDate;
  readonly gainKg: number | null;
  /** A fraction. Less help on an assisted machine is a gain. */
  readonly gainPct: number | null;
  readonly e1rm: number | null;
  /**
   * Performances within the period, and below it the records within the period.
   */
  readonly times: number;
  readonly records: number;
  readonly assist: boolean;
}

export interface ExportRecord {
  readonly date: LocalDate;
  readonly name: string;
  readonly weight: number | null;
  readonly reps: number;
}

export interface ExportProgress {
  /** The most frequent first. */
  readonly exercises: readonly ExportExercise[];
  /** The newest first. */
  readonly records: readonly ExportRecord[];
  /**
   * The records are those of the period, but strength and the week streak are worked out from the
   * whole log up to the period's last day.
   */
  readonly summary: {
    readonly records: number;
    readonly strengthPercent: number | null;
    readonly strengthExercises: number;
    readonly weekStreak: number;
  };
  readonly keyLifts: {
    /**
     * A lift's place in this list is also its place in the arrays of byMonth.
     */
    readonly names: readonly string[];
    /** For a month key, the best weight of each of them. */
    readonly byMonth: ReadonlyMap<string, readonly (number | null)[]>;
  };
}

/**
 * Works in two passes: progress is computed over the history up to the period's end, and its
 * performances and records are cut down to the period afterwards. Cutting first would compare the
 * period's sets with one another alone, and earlier results would no longer count.
 */
export function exportProgress(bundle: ExportBundle, period: ExportPeriod): ExportProgress {
  // Later sessions are left out, so an export of a past period isn't changed by what was lifted
  // after it.
  const sessions = bundle.sessions.filter(({ date }) => date <= period.to);
  const log = collectExercisePerformances({ ...bundle, sessions, today: period.to });
  const whole = computeExerciseProgress(log);
  const { strength, weekStreak } = computeProgressSummary(log, whole, period.to);
  const ofPeriod = (list: readonly ExercisePerformance[]) => list.filter(({ date }) => inPeriod(date, period));
  // Exercises not performed in the period drop out here. The sort by frequency also decides which
  // lifts become the key ones, as they are sliced from the front.
  const entries = whole
    .map((entry) => ({ ...entry, performances: ofPeriod(entry.performances), records: ofPeriod(entry.records) }))
    .filter(({ performances }) => performances.length > 0)
    .sort((a, b) => b.performances.length - a.performances.length || byName(a, b));
  const records = entries.flatMap(recordRows).sort((a, b) => compareText(b.date, a.date) || byName(a, b));
  return {
    exercises: entries.flatMap(exerciseRow),
    records,
    summary: {
      records: records.length,
      strengthPercent: strength?.percent ?? null,
      strengthExercises: strength?.exercises ?? 0,
      weekStreak,
    },
    keyLifts: keyLiftsOf(entries.filter(({ kind }) => kind === 'weight').slice(0, KEY_LIFTS)),
  };
}

/**
 * Compares the first performance of the period with the best one in it, so the gain is that of the
 * period and not of the whole history. The performances have to run from the oldest to the newest.
 */
function exerciseRow({ name, kind, performances, records }: ExerciseProgress): ExportExercise | [] {
  const [first] = performances;
  if (!first) return [];
  const start = bestSet(first.sets, kind);
  let best = { set: start, date: first.date };
  for (const { sets, date } of performances) {
    const set = bestSet(sets, kind);
    // If the first performance gave no set to compare, the first one found takes its place.
    if (set && (!best.set || compareSets(set, best.set, kind))) best = { set, date };
  }
  const [firstWeight, bestWeight] = [start?.weight ?? null, best.set?.weight ?? null];
  // Needs a weight on both sides; an exercise done without weight has no gain in kilograms.
  const gainKg = firstWeight === null || bestWeight === null ? null : roundTo(bestWeight - firstWeight, 1);
  const assist = kind === 'assist';
  // On an assisted machine the sign of the fraction is turned: help going from 40 to 30 gives a
  // gainKg of -10 and a gainPct of 10 / 40 = 0.25. A first weight of 0 gives null, as nothing can
  // be divided by it.
  return {
    name,
    first: first.date,
    firstWeight,
    best: bestWeight,
    bestReps: best.set?.reps ?? 0,
    bestOn: best.date,
    gainKg,
    gainPct: gainKg === null || !firstWeight ? null : ((assist ? -1 : 1) * gainKg) / firstWeight,
    e1rm: kind === 'weight' ? estimateOneRepMax(performances.flatMap(({ sets }) => sets)) : null,
    times: performances.length,
    records: records.length,
    assist,
  };
}

/**
 * A performance with records yields at most one row, its best set, and the summary counts these
 * rows.
 */
function recordRows({ name, kind, records }: ExerciseProgress): ExportRecord[] {
  return records.flatMap(({ date, sets }) => {
    const set = bestSet(sets, kind);
    return set ? { date, name, weight: set.weight ?? null, reps: set.reps } : [];
  });
}

/**
 * Builds one row per month with a column for each lift.
 */
function keyLiftsOf(lifts: readonly ExerciseProgress[]): ExportProgress['keyLifts'] {
  const byMonth = new Map<string, (number | null)[]>();
  for (const [at, { performances }] of lifts.entries()) {
    for (const { date, sets } of performances) {
      // The month is the first seven characters of the date. A new month starts with a null for
      // each lift, so rows have equal length and a lift not done that month stays null.
      const weights = byMonth.get(date.slice(0, 7)) ?? lifts.map((): number | null => null);
      byMonth.set(date.slice(0, 7), weights);
      const weight = bestSet(sets, 'weight')?.weight;
      // The first weight is compared with itself, later ones with the highest so far: 80 and then
      // 75 leaves 80. A set without a weight changes nothing.
      if (weight !== undefined) weights[at] = Math.max(weight, weights[at] ?? weight);
    }
  }
  // Months stand in the order in which the lifts brought them in, which needn't be that of the
  // calendar, so look them up by key or sort them.
  return { names: lifts.map(({ name }) => name), byMonth };
}

/**
 * The fixed locale keeps the order the same whatever language the device is set to.
 */
const byName = (a: { readonly name: string }, b: { readonly name: string }) => a.name.localeCompare(b.name, 'ru');
