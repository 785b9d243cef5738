/*
 * Shows the goal of an exercise as a small chip. With a goal, the chip tells how far it is and
 * turns to the success colour once reached; without one, it offers to add a goal, or nothing is
 * drawn if there is no onClick.
 */
import { exerciseGoalProgress } from '@/model/goals/exerciseGoals';
import type { ExerciseProgress } from '@/model/progress/exerciseProgress';
import { exerciseGoalPillText } from '@/model/progress/performanceLines';
import { metricSeries } from '@/model/progress/recordMetrics';
import type { ExerciseGoal } from '@/model/records/goal';
import { Chip } from '@/ui/controls/Chip';

interface ExerciseGoalPillProps {
  readonly progress: ExerciseProgress;
  readonly goal: ExerciseGoal | null;
  /** Absent when the goal can't be changed. */
  readonly onClick: (() => void) | undefined;
}

/** How far the goal is, or the offer to set one. */
export function ExerciseGoalPill({ progress, goal, onClick }: ExerciseGoalPillProps) {
  if (!goal) {
    return (
      onClick && (
        <Chip size="sm" data-testid="exercise-progress-goal-add" onClick={onClick}>
          + Цель
        </Chip>
      )
    );
  }
  // Progress is measured on the goal's own metric, which may differ from the one that the page
  // charts. Only the numbers are passed on, in the order of the series.
  const way = exerciseGoalProgress(
    goal,
    metricSeries(progress, goal.metric, goal.metric).map(({ value }) => value),
  );
  // A goal that can't be changed is still shown, but its chip gets no click handler.
  return (
    <Chip
      size="sm"
      active
      variant={way?.reached ? 'success' : 'default'}
      data-testid="exercise-progress-goal"
      onClick={onClick}
    >
      {exerciseGoalPillText(goal, way)}
    </Chip>
  );
}
