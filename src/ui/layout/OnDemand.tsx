import type { ReactNode } from 'react';
import { type LazyPart, useLazyPart } from '@/core/loading/lazyPart';
import { FailurePage, type WayOut } from './FailurePage';
import { LoadingPage } from './LoadingPage';

interface OnDemandProps<Part> {
  readonly part: LazyPart<Part>;
  /** For whoever can go on without it. */
  readonly wayOut?: WayOut | undefined;
  readonly children: (code: Part) => ReactNode;
}

/** Waits for the code of a branch. Not `Suspense`, which holds its fallback for 300 ms however fast the code comes. */
export function OnDemand<Part>({ part, wayOut, children }: OnDemandProps<Part>) {
  const { value, failed } = useLazyPart(part);
  if (value !== undefined) return children(value);
  if (!failed) return <LoadingPage />;
  // A browser never asks again for a module that it failed to get, until the page is loaded anew.
  return (
    <FailurePage title="Не удалось загрузить" onRetry={() => location.reload()} wayOut={wayOut}>
      Проверьте связь и попробуйте ещё раз.
    </FailurePage>
  );
}
