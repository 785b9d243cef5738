/*
 * Shows one exercise's progress and ties its parts together through three pieces of state: the
 * chosen metric, the period and the chosen workout. Metric and period go into performanceChart,
 * whose points then decide which workout is selected. That one selection feeds the date line, the
 * tiles, the badge, the chart and the history, so a tap on the chart or in the history moves them
 * all. The goal runs beside this: it has its own metric, which needn't be the one on the chart.
 */
import { useState } from 'react';
import { ChartNote } from '@/body/chart/ChartNote';
import { MetricChart } from '@/body/chart/MetricChart';
import { PeriodChips } from '@/body/chart/PeriodChips';
import { type GoalRole, useGoalDialogs } from '@/body/composition/useGoalDialogs';
import { formatDateRu } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { titleWithUnit } from '@/model/body/metric';
import { EXERCISE_GOAL_METRIC_TABLE, formatExerciseGoalValue } from '@/model/goals/exerciseGoals';
import type { ExerciseProgress } from '@/model/progress/exerciseProgress';
import type { ExercisePerformance } from '@/model/progress/performances';
import {
  isGoalMetricOf,
  metricSeries,
  metricsForProgress,
  primaryMetricKey,
  type RecordMetric,
  type RecordMetricKey,
  setOfMetric,
} from '@/model/progress/recordMetrics';
import { formatRecordSet, formatSignedMetricDelta } from '@/model/progress/recordTexts';
import type { Exercise } from '@/model/records/exercise';
import type { ExerciseGoal, ExerciseGoalMetric } from '@/model/records/goal';
import { Badge } from '@/ui/controls/Badge';
import { Card } from '@/ui/controls/Card';
import { BackButton } from '@/ui/dialogs/BackButton';
import { Page } from '@/ui/layout/Page';
import { ExerciseGoalPill } from './page/ExerciseGoalPill';
import { ExerciseHead } from './page/ExerciseHead';
import { ExerciseHistory } from './page/ExerciseHistory';
import { MetricExplanations } from './page/MetricExplanations';
import { PerformanceTiles } from './page/PerformanceTiles';
import { performanceChart } from './performanceChart';
import './ExerciseProgressPage.css';

export interface ExerciseProgressPageProps {
  readonly progress: ExerciseProgress;
  readonly backLabel?: string | undefined;
  readonly onBack?: (() => void) | undefined;
  readonly onOpenWorkout?: ((performance: ExercisePerformance) => void) | undefined;
  /**
   * Defaults to the client; for the coach the explanations are worded about the client.
   */
  readonly role?: GoalRole | undefined;
  /** For the exercise's photo and equipment. */
  readonly library?: readonly Exercise[] | undefined;
  readonly goal?: ExerciseGoal | null | undefined;
  /** Without it the goal can only be looked at. */
  readonly onSaveGoal?: ((metric: ExerciseGoalMetric, value: number) => unknown) | undefined;
  readonly onRemoveGoal?: (() => unknown) | undefined;
}

/** The history of one exercise: its metrics, their chart with the records and the goal, and every workout. */
export function ExerciseProgressPage(props: ExerciseProgressPageProps) {
  const today = useToday();
  const { progress, role = 'client', onBack, onSaveGoal } = props;
  const primary = primaryMetricKey(progress);
  // The primary metric is only the initial value here; later changes of progress don't reset the
  // choice, so key is checked again below.
  const [chosenKey, setChosenKey] = useState<RecordMetricKey>(primary);
  const [months, setMonths] = useState<number | null>(null);
  // Set from analysis.id by the chart and from performance.workoutId by the history, so both must
  // be the same id for a workout. Undefined until something is tapped.
  const [workoutId, setWorkoutId] = useState<string>();

  const metrics = metricsForProgress(progress);
  // A choice that the current progress doesn't offer gives way to the primary metric. The state
  // itself is kept, so the choice returns if the metric does.
  const key = metrics.some((metric) => metric.key === chosenKey) ? chosenKey : primary;
  const chart = performanceChart(progress, key, today, months);
  const { points, metric } = chart;
  // Shortening the period can drop the chosen workout from the points; the last point then takes
  // over. With no points nothing is selected, and the date line and the badge disappear.
  const selected = points.find(({ analysis }) => analysis.id === workoutId) ?? points.at(-1);
  // Taken from the whole history, not from the period. The badge compares the selected workout
  // with the very first one, and second tells a short period from a short history: with five
  // workouts and one of them in the period, the note blames the period.
  const [first, second] = metricSeries(progress, key);

  // A goal on a metric that doesn't suit this exercise is treated as no goal at all.
  const goal = props.goal && isGoalMetricOf(progress, props.goal.metric) ? props.goal : null;
  // The dialog edits the goal's own metric, even while another one is charted. For example, a goal
  // on e1rm stays the one being edited when the user switches the chart to weight.
  const goalMetric = goal?.metric ?? primary;
  const sets = progress.performances.flatMap((performance) => performance.sets);
  // All sets are pooled as if they came from one workout, so the best is sought across the whole
  // history and not just in the selected period.
  const best = setOfMetric({ sets }, goalMetric, goalMetric);
  // Wrapping onSaveGoal only when it is given keeps onSave undefined for a reader who may not
  // change the goal.
  const { dialogs, openGoal } = useGoalDialogs({
    role,
    name: progress.name,
    metric: EXERCISE_GOAL_METRIC_TABLE[goalMetric],
    helperText: best ? `Рекорд — ${formatRecordSet(best, progress.kind)}` : '',
    goal: goal && { value: goal.value, text: formatExerciseGoalValue(goal.metric, goal.value) },
    onSave: onSaveGoal && ((value) => onSaveGoal(goalMetric, value)),
    onRemove: props.onRemoveGoal,
  });

  // The chart gets the goal only while it shows the goal's metric, since the value would mean
  // nothing on another metric's scale. The direction is down for assist and up otherwise. Fewer
  // than two points give a note in place of the chart, but the period chips stay, so the user can
  // widen the period again.
  return (
    <Page narrow data-testid="exercise-progress">
      {onBack && <BackButton to={props.backLabel} data-testid="exercise-progress-back" onClick={() => onBack()} />}
      <ExerciseHead progress={progress} exercise={props.library?.find(({ id }) => id === progress.exerciseId)} />
      {selected && (
        <p className="small muted" data-testid="exercise-progress-date">
          Тренировка {formatDateRu(selected.performance.date)}
        </p>
      )}
      <PerformanceTiles progress={progress} performance={selected?.performance} chosen={key} onChoose={setChosenKey} />
      <Card variant="section" className="xp-chart-card" data-testid="exercise-progress-hero">
        <div className="xp-chart-head">
          <h2 className="xp-chart-title" data-testid="exercise-progress-chart-title">
            {titleWithUnit(metric.title, chartUnit(progress, metric))}
          </h2>
          {selected && first && selected.performance !== first.performance && (
            <Badge testId="exercise-progress-first">
              {formatSignedMetricDelta(metric, selected.value - first.value)} с первой
            </Badge>
          )}
        </div>
        <ExerciseGoalPill progress={progress} goal={goal} onClick={openGoal} />
        {points.length >= 2 ? (
          <MetricChart
            {...chart}
            goal={
              goal?.metric === key
                ? { value: goal.value, direction: key === 'assist' ? 'down' : 'up', zone: false }
                : null
            }
            selectedIndex={selected && points.indexOf(selected)}
            testId="exercise-progress-chart"
            onSelect={(index) => setWorkoutId(points[index]?.analysis.id)}
            onGoalClick={openGoal}
          />
        ) : (
          <ChartNote testId="exercise-progress-chart-empty">
            {second
              ? 'За этот период одна тренировка — графику нужны две'
              : 'Одна тренировка — график появится после второй'}
          </ChartNote>
        )}
        <PeriodChips months={months} testId="exercise-progress-period" onChange={setMonths} />
      </Card>
      <MetricExplanations progress={progress} chosen={key} aboutClient={role === 'coach'} />
      <ExerciseHistory
        progress={progress}
        selected={selected?.performance}
        onSelect={(performance) => {
          // The row is selected on this page even if the caller has given no onOpenWorkout.
          setWorkoutId(performance.workoutId);
          props.onOpenWorkout?.(performance);
        }}
      />
      {dialogs}
    </Page>
  );
}

/** With two dumbbells the weights are those of one. */
function chartUnit({ performances }: ExerciseProgress, { key, unit }: RecordMetric): string {
  // One paired performance anywhere in the history is enough, and only these two metrics are
  // marked: weight in «кг» becomes «кг × 2», while other metrics keep their unit.
  const isPerHand = (key === 'weight' || key === 'e1rm') && performances.some(({ paired }) => paired);
  return isPerHand ? `${unit} × 2` : unit;
}
