/*
 * Turns load streaks into a list with an icon, a label and a detail line per exercise; the
 * streak's direction picks the icon, the label, the CSS class and the ending of the row's test id.
 */
import { type LoadStreak, loadStreakDetail, progressionSignalLabel } from '@/model/workouts/advice/loadStreak';
import { Icon } from '@/ui/icons/Icon';
import './LoadStreakList.css';

/**
 * Indexed by direction without a fallback, so a new direction needs its icon here.
 */
const ICONS = { progressionReady: 'flame', persistentDifficulty: 'warning', stablePerformance: 'check' } as const;

interface LoadStreakListProps {
  /**
   * Rows are keyed by exerciseId, so an exercise may stand here once at most.
   */
  readonly streaks: readonly LoadStreak[];
  readonly testId: string;
  /** Followed by the direction. */
  readonly itemTestId?: string;
  /** Also says when a difficulty comes with faults of technique. */
  readonly withTechnique?: boolean;
}

/** Exercises whose load has gone one way for several workouts. */
export function LoadStreakList({ streaks, testId, itemTestId, withTechnique }: LoadStreakListProps) {
  // Without streaks no empty list is left in the page, so a caller such as PostWorkoutSummary can
  // render this without a check.
  if (streaks.length === 0) return null;
  return (
    <ul className="stack stack--tight" data-testid={testId}>
      {streaks.map(({ exerciseId, exerciseName, direction, length, evidence }) => (
        <li
          key={exerciseId}
          className={`load-streak load-streak--${direction}`}
          data-testid={itemTestId && `${itemTestId}-${direction}`}
        >
          <Icon name={ICONS[direction]} size={20} />
          <div className="grow">
            <span className="load-streak__label">{progressionSignalLabel(direction)}</span>
            <b>{exerciseName}</b>
            <p className="small muted">{loadStreakDetail(direction, length)}</p>
            {withTechnique && direction === 'persistentDifficulty' && evidence.some((one) => one.hasTechniqueIssue) && (
              <p className="load-streak__technique">Также повторяется замечание по технике</p>
            )}
          </div>
        </li>
      ))}
    </ul>
  );
}
