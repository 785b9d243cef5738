/*
 * Draws a failure message with a retry button and up to two quieter buttons after it. It holds no
 * state: each press goes to the caller's handler, and the caller decides when the page goes away.
 * Only the title and the text sit in the alert region, so the buttons are not part of what is
 * announced.
 */
import type { ReactNode } from 'react';
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import './FailurePage.css';

export interface WayOut {
  /**
   * Also the React key of its button, so `wayOut` and `lastResort` need different labels when both
   * are given.
   */
  readonly label: string;
  readonly onClick: () => void;
}

interface FailurePageProps {
  /**
   * Without it the message stands alone and is not muted.
   */
  readonly title?: string | undefined;
  readonly onRetry: () => void;
  /** What to do when trying again doesn't help. */
  readonly wayOut?: WayOut | undefined;
  /** When that doesn't help either. */
  readonly lastResort?: WayOut | undefined;
  readonly testId?: string | undefined;
  readonly children: ReactNode;
}

/** Stands in place of the whole application when it can't go on. */
export function FailurePage({ title, onRetry, wayOut, lastResort, testId, children }: FailurePageProps) {
  return (
    <main className="failure-page" data-testid={testId}>
      <span className="failure-page__icon">
        <Icon name="warning" size={32} />
      </span>
      <div className="stack stack--tight" role="alert">
        {title && <h1>{title}</h1>}
        <p className={title && 'muted'}>{children}</p>
      </div>
      <div className="stack stack--tight">
        <Button size="lg" onClick={() => onRetry()}>
          Повторить
        </Button>
        {[wayOut, lastResort].map(
          (way) =>
            way && (
              <Button key={way.label} variant="ghost" onClick={() => way.onClick()}>
                {way.label}
              </Button>
            ),
        )}
      </div>
    </main>
  );
}
