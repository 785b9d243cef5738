import type { MouseEventHandler, ReactNode } from 'react';

/** What every block that may be tapped takes and passes on. */
export interface BlockProps {
  readonly children?: ReactNode;
  readonly className?: string | undefined;
  readonly onClick?: MouseEventHandler<HTMLButtonElement> | undefined;
  readonly 'data-testid'?: string | undefined;
  readonly 'data-usage'?: string | undefined;
}
