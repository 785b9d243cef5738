import { formatRubles } from '@/model/money/amounts';
import type { Money } from '@/model/records/values';
import { Amount } from '@/money/figures/Figures';
import { ProgressBar } from '@/ui/controls/ProgressBar';

interface GoalProgressProps {
  readonly received: Money;
  readonly goal: Money;
  /** What is said while the goal is not reached. */
  readonly shortText: string;
  /** Begins the test ids of its three figures. */
  readonly name?: string | undefined;
}

/** The money of one month against its goal. */
export function GoalProgress({ received, goal, shortText, name }: GoalProgressProps) {
  const percent = Math.round((received / goal) * 100);
  const reached = received >= goal;
  return (
    <div className="stack stack--tight">
      <p className="row">
        <span className="grow" data-testid={name && `${name}-received`}>
          Получено <b>{formatRubles(received)}</b> из {formatRubles(goal)}
        </span>
        <Amount tone={reached ? 'good' : 'neutral'} testId={name && `${name}-pct`}>{`${percent} %`}</Amount>
      </p>
      <ProgressBar percent={percent} tone={reached ? 'success' : 'accent'} />
      <p className="small muted" data-testid={name && `${name}-left`}>
        {reached ? 'Цель выполнена' : shortText}
      </p>
    </div>
  );
}
