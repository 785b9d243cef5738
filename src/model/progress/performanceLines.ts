/*
 * Writes the short Russian lines that sum up an exercise: the work done, its sets, the change in
 * tonnage since the performance before, and the distance to a goal. It works only on what it is
 * given and keeps nothing between calls. The two functions that compare tonnage answer null for
 * any kind but weight, and they rely on the list of performances being oldest first.
 */
import { formatNumberRu } from '@/core/text/numbers';
import { countWithPlural } from '@/core/text/plural';
import { type exerciseGoalProgress, formatExerciseGoalValue } from '@/model/goals/exerciseGoals';
import type { ExerciseGoal } from '@/model/records/goal';
import type { CompactSet, ProgressKind } from './compactSets';
import type { ExerciseProgress } from './exerciseProgress';
import type { ExercisePerformance } from './performances';
import { RECORD_METRICS, totalRepsOf } from './recordMetrics';
import { performanceTonnage } from './recordState';
import { type TrendText, trendText, volumeText } from './recordTexts';

/** «3 подхода · 24 повтора · 1 920 кг», which breaks only between its parts. */
export function workLine(performance: ExercisePerformance, kind: ProgressKind): string {
  return [
    countWithPlural(performance.sets.length, 'подход', 'подхода', 'подходов'),
    countWithPlural(totalRepsOf(performance), 'повтор', 'повтора', 'повторов'),
    ...(kind === 'weight' && performanceTonnage(performance) > 0 ? [volumeText(performance, kind)] : []),
  ]
    .map((part) => part.replaceAll(' ', '\u00a0'))
    .join(' · ');
}

/** «80×8 · 80×6↘60×6 · 12»: an arrow leads to a drop. */
export function formatSetsLine(sets: readonly CompactSet[]): string {
  // A weight of zero is still written; only a missing one leaves the repetitions alone.
  const write = ({ reps, weight }: Pick<CompactSet, 'reps' | 'weight'>) =>
    weight === undefined ? String(reps) : `${formatNumberRu(weight, 3)}×${reps}`;
  return sets.map((set) => [set, ...(set.drops ?? [])].map(write).join('↘')).join(' · ');
}

/** Against the time before. */
export function tonnageDelta(
  { kind, performances }: ExerciseProgress,
  performance: ExercisePerformance,
): TrendText | null {
  // Found by identity, so the performance has to come from this same progress. For the first one
  // the index becomes -1, which reads undefined and ends in null.
  const before = performances[performances.indexOf(performance) - 1];
  if (kind !== 'weight' || !before) return null;
  const was = performanceTonnage(before);
  const now = performanceTonnage(performance);
  // A side without tonnage gives no trend, since the difference would then be the whole tonnage of
  // the other.
  return was > 0 && now > 0 ? trendText(RECORD_METRICS.tonnage, now - was) : null;
}

/** The first of those with the largest tonnage, once there are two to compare. */
export function volumeLeader({ kind, performances }: ExerciseProgress): ExercisePerformance | null {
  if (kind !== 'weight' || performances.length < 2) return null;
  const tonnages = performances.map(performanceTonnage);
  // Of 800, 960 and 960 this takes the second performance.
  return performances[tonnages.indexOf(Math.max(...tonnages))] ?? null;
}

export function exerciseGoalPillText(
  { metric, value }: Pick<ExerciseGoal, 'metric' | 'value'>,
  progress: ReturnType<typeof exerciseGoalProgress>,
): string {
  const goal = `Цель ${formatExerciseGoalValue(metric, value)}`;
  if (!progress) return goal;
  return progress.reached
    ? `🏆 ${goal} достигнута`
    : `${goal} · осталось ${formatExerciseGoalValue(metric, progress.remaining)}`;
}
