import { type RefObject, useEffect, useEffectEvent } from 'react';
import { addBackLayer } from './backHistory';
import { leaveAfterAsking } from './leaveGuard';
import { useOpeningOrder } from './openingOrder';

/**
 * While active, the system's back gesture calls `onBack` instead of leaving the page; of several, the one that
 * became active last. Dialogs and `BackButton` do this themselves. Gives the order that `isTopBackLayer` takes.
 */
export function useBackGesture(active: boolean, onBack: () => void, panelRef?: RefObject<Element | null>): number {
  return useBackLayer(active, () => leaveAfterAsking(onBack, panelRef?.current));
}

/** The same without asking about unsaved input. */
export function useBackLayer(active: boolean, onBack: () => void): number {
  const order = useOpeningOrder(active);
  const goBack = useEffectEvent(onBack);
  useEffect(() => (order > 0 ? addBackLayer(order, () => goBack()) : undefined), [order]);
  return order;
}
