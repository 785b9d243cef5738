import type { ReactNode } from 'react';
import './DayDots.css';

type DotTone = 'ahead' | 'past' | 'unclosed' | 'client';

/** The line of marks under a day's number. It keeps its height while it is empty. */
export function DayDots({ children }: { readonly children?: ReactNode }) {
  return <span className="day-dots">{children}</span>;
}

export function DayDot({ tone, testId }: { readonly tone: DotTone; readonly testId?: string }) {
  const className = `day-dot day-dot--${tone}`;
  if (tone === 'client') return <span className={className} role="img" aria-label="Самостоятельная тренировка" />;
  return <span className={className} data-testid={testId} />;
}
