import type { ReactNode } from 'react';
import { Icon } from '@/ui/icons/Icon';
import './ChartNote.css';

/** Stands where a chart has nothing to draw, and says why. */
export function ChartNote({
  testId,
  children,
}: {
  readonly testId?: string | undefined;
  readonly children: ReactNode;
}) {
  return (
    <p className="bc-chart-note" data-testid={testId}>
      <Icon name="trend" size={24} />
      {children}
    </p>
  );
}
