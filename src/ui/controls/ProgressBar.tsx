import { clamp } from '@/core/arithmetic';
import './ProgressBar.css';

interface ProgressBarProps {
  readonly percent: number;
  readonly tone?: 'accent' | 'success' | 'warning' | 'danger' | 'muted' | undefined;
  readonly testId?: string | undefined;
}

/** Only a picture: the figure that it shows must stand in words beside it. */
export function ProgressBar({ percent, tone = 'accent', testId }: ProgressBarProps) {
  return (
    <span className={`progress-bar progress-bar--${tone}`} aria-hidden="true" data-testid={testId}>
      <span className="progress-bar__fill" style={{ width: `${clamp(percent, 0, 100)}%` }} />
    </span>
  );
}
