/*
 * Lays out two icon buttons around caller-supplied content and reports a tap as a step of -1 or 1;
 * it keeps no state, so the caller moves the period and passes new children, which the polite live
 * region announces.
 */
import type { ReactNode } from 'react';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import './PeriodArrows.css';

interface Arrow {
  readonly label: string;
  readonly testId: string;
  readonly usage?: string;
  readonly disabled?: boolean;
}

interface PeriodArrowsProps {
  readonly back: Arrow;
  readonly forward: Arrow;
  readonly onStep: (step: -1 | 1) => void;
  readonly children: ReactNode;
}

/** The name of a period between two arrows. */
export function PeriodArrows({ back, forward, onStep, children }: PeriodArrowsProps) {
  // Both buttons share the chevron icon; only a negative step adds the class that sets the back
  // arrow apart.
  const arrow = ({ label, testId, usage, disabled }: Arrow, step: -1 | 1) => (
    <IconButton
      aria-label={label}
      disabled={disabled}
      data-testid={testId}
      data-usage={usage}
      onClick={() => onStep(step)}
    >
      <Icon name="chevron" size={20} className={step < 0 ? 'period-arrows__back' : undefined} />
    </IconButton>
  );
  return (
    <div className="period-arrows" data-quick-taps="">
      {arrow(back, -1)}
      <div className="grow" aria-live="polite">
        {children}
      </div>
      {arrow(forward, 1)}
    </div>
  );
}
