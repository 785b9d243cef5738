import { type ReactNode, useMemo } from 'react';
import { createCell } from '@/core/cell';
import { PausedDocumentContext, useGetAppState } from './storeHooks';

/** While a workout covers a screen, that screen keeps the document as it was: a marked set costs it nothing. */
export function PausedScreen({ paused, children }: { readonly paused: boolean; readonly children: ReactNode }) {
  const getState = useGetAppState();
  const document = useMemo(() => (paused ? createCell(getState()) : null), [paused, getState]);
  return <PausedDocumentContext value={document}>{children}</PausedDocumentContext>;
}
