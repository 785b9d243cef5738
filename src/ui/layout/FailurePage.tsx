import type { ReactNode } from 'react';
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import './FailurePage.css';

interface FailurePageProps {
  readonly title?: string | undefined;
  readonly onRetry: () => void;
  /** What to do when trying again doesn't help. */
  readonly wayOut?: { readonly label: string; readonly onClick: () => void } | undefined;
  readonly testId?: string | undefined;
  readonly children: ReactNode;
}

/** Stands in place of the whole application when it can't go on. */
export function FailurePage({ title, onRetry, wayOut, testId, children }: FailurePageProps) {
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
        {wayOut && (
          <Button variant="ghost" onClick={() => wayOut.onClick()}>
            {wayOut.label}
          </Button>
        )}
      </div>
    </main>
  );
}
