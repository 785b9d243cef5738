import { useEffect, useEffectEvent } from 'react';
import { watchPage } from './pageEvents';

/**
 * For a field whose text is stored as it loses the focus: a page that is put aside takes the focus from nothing, and may
 * never come back.
 */
export function usePageLeave(store: () => void): void {
  const onLeave = useEffectEvent(store);
  useEffect(() => watchPage((event) => (event === 'hidden' || event === 'closing') && onLeave()), []);
}
