import type { ReactNode } from 'react';
import { Button } from '@/ui/controls/Button';
import { Callout } from './Callout';

interface LoadFailureProps {
  readonly onRetry: () => void;
  readonly testId?: string | undefined;
  readonly children: ReactNode;
}

/** Stands where something could not be loaded, with the way to ask again. */
export function LoadFailure({ onRetry, testId, children }: LoadFailureProps) {
  return (
    <Callout
      tone="danger"
      testId={testId}
      action={
        <Button variant="link" onClick={() => onRetry()}>
          Повторить
        </Button>
      }
    >
      {children}
    </Callout>
  );
}
