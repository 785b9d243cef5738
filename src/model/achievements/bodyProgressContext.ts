/*
 * Condenses a client's body records and goals into the weight, day and text that the achievements
 * use. Analyses and measurements are merged into one sorted list, and every goal is searched in it
 * for the first day that met it. The goals with such a day then decide both the date and which
 * goals the text names.
 */
import { compareText } from '@/core/text/compareText';
import { formatNumberRu } from '@/core/text/numbers';
import { latestWeight, sortBodyRecords } from '@/model/body/bodyRecords';
import { BODY_COMPOSITION_METRICS, bodyMetricPoints } from '@/model/body/compositionMetrics';
import { bodyGoalDirection, bodyGoalProgress, valueBeforeBodyGoal } from '@/model/goals/bodyGoalProgress';
import type { BodyCompositionAnalysis, BodyMeasurement } from '@/model/records/body';
import type { BodyCompositionGoal } from '@/model/records/goal';
import type { LocalDate } from '@/model/records/values';

/** What achievements need to know of a client's body. */
export interface BodyProgressContext {
  readonly bodyWeightKg: number | null;
  readonly goalReachedOn: LocalDate | null;
  /** The goals that were reached; until then, all. */
  readonly goalText: string | null;
}

export function bodyProgressContext(
  analyses: readonly BodyCompositionAnalysis[],
  measurements: readonly BodyMeasurement[],
  goals: readonly BodyCompositionGoal[],
): BodyProgressContext {
  const sorted = sortBodyRecords([...analyses, ...measurements]);
  // Goals without a day drop out here, and each remaining goal stays paired with its day for the
  // two uses below.
  const reached = goals.flatMap((goal) => {
    const day = dayGoalWasReached(goal, sorted);
    return day ? [{ goal, day }] : [];
  });
  // The earliest day among the reached goals wins; the days are ISO text, so a plain sort puts
  // them in time order. With no goal reached, the day is null and the text names all goals.
  return {
    bodyWeightKg: latestWeight(analyses, measurements),
    goalReachedOn: reached.map(({ day }) => day).sort()[0] ?? null,
    goalText: bodyGoalsText(reached.length > 0 ? reached.map(({ goal }) => goal) : goals),
  };
}

/** What was measured before the goal was set does not reach it. */
function dayGoalWasReached(
  goal: BodyCompositionGoal,
  sorted: readonly (BodyCompositionAnalysis | BodyMeasurement)[],
): LocalDate | undefined {
  const { metric, value: target, updatedAt } = goal;
  const points = bodyMetricPoints(sorted, metric);
  // The direction is fixed once from the value before the goal and then applied to each point.
  // From 80 kg a goal of 75 is met by going down, from 70 kg by going up.
  const direction = bodyGoalDirection(metric, target, valueBeforeBodyGoal(goal, points));
  // Keeps only the date of the timestamp, so a measurement on the day the goal was set still
  // counts.
  const setOn = updatedAt.slice(0, 10);
  return points.find(
    ({ analysis, value }) => analysis.measuredOn >= setOn && bodyGoalProgress(metric, target, value, direction).reached,
  )?.analysis.measuredOn;
}

/** «жир 18 %, ИМТ 23,5», the newest goal first. */
function bodyGoalsText(goals: readonly BodyCompositionGoal[]): string | null {
  const pieces = goals
    .toSorted((a, b) => compareText(b.updatedAt, a.updatedAt))
    .flatMap((goal) => {
      const metric = BODY_COMPOSITION_METRICS.find(({ key }) => key === goal.metric);
      // A goal whose metric is not in the list is left out of the text instead of breaking it.
      if (!metric) return [];
      const { label, digits, unit } = metric;
      // Abbreviations such as «ИМТ» keep their capitals; other labels are lowered to stand inside
      // a sentence.
      const name = label === label.toUpperCase() ? label : label.toLowerCase();
      return `${name} ${formatNumberRu(goal.value, digits)}${unit && `\u00a0${unit}`}`;
    });
  // Without any piece the result is null, and the goal achievement then carries no note.
  return pieces.join(', ') || null;
}
