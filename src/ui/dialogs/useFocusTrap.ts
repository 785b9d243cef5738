import { type RefObject, useEffect, useEffectEvent, useMemo } from 'react';
import { leaveAfterAsking } from './leaveGuard';
import { useOpeningOrder } from './openingOrder';

const FOCUSABLE_SELECTOR =
  'a[href], :is(button, input, select, textarea):not(:disabled), [tabindex]:not([tabindex="-1"])';

interface Trap {
  readonly panel: HTMLElement;
  /** Where the focus returns to, best first. */
  readonly openers: readonly Element[];
}

const traps = new Map<number, Trap>();
const topOrder = () => Math.max(...traps.keys());

/** Keeps the keyboard inside an open panel and gives the focus back afterwards. Only the topmost panel hears keys. */
export function useFocusTrap(
  panelRef: RefObject<HTMLElement | null>,
  open: boolean,
  mounted: boolean,
  onEscape: () => void,
): void {
  const order = useOpeningOrder(open);
  // Noted while drawing: by the time of an effect, a field with `autoFocus` has already taken the focus.
  const openers = useMemo(() => (open ? currentOpeners() : []), [open]);
  const handleEscape = useEffectEvent(() => leaveAfterAsking(onEscape, panelRef.current));

  useEffect(() => {
    const panel = panelRef.current;
    if (order === 0 || !mounted || !panel) return;
    traps.set(order, { panel, openers });
    if (order === topOrder() && !panel.contains(document.activeElement)) panel.focus({ preventScroll: true });

    const onKeyDown = (event: KeyboardEvent) => {
      if (order !== topOrder() || event.defaultPrevented || event.isComposing) return;
      if (event.key === 'Tab') wrapTab(event, panel);
      if (event.key !== 'Escape') return;
      event.preventDefault();
      handleEscape();
    };
    window.addEventListener('keydown', onKeyDown);
    return () => {
      window.removeEventListener('keydown', onKeyDown);
      traps.delete(order);
      // After the other effects of this drawing: one of them may open the next panel, or this one again.
      queueMicrotask(() => returnFocus(order, openers));
    };
  }, [panelRef, order, mounted, openers]);
}

/** The focused control and, in case it goes away with its own dialog, whatever opened that one. */
function currentOpeners(): readonly Element[] {
  const earlier = traps.get(topOrder())?.openers ?? [];
  return document.activeElement ? [document.activeElement, ...earlier] : earlier;
}

function returnFocus(order: number, openers: readonly Element[]): void {
  if (topOrder() >= order) return;
  const below = traps.get(topOrder())?.panel;
  const usable = (opener: Element) =>
    opener.isConnected && !opener.closest('[inert]') && (below?.contains(opener) ?? true);
  const target = openers.find(usable) ?? below;
  if (target instanceof HTMLElement) target.focus({ preventScroll: true });
}

function wrapTab(event: KeyboardEvent, panel: HTMLElement): void {
  const stops = [...panel.querySelectorAll<HTMLElement>(FOCUSABLE_SELECTOR)].filter(
    (stop) => stop.tabIndex >= 0 && stop.getClientRects().length > 0,
  );
  const [edge, wrapped] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]];
  const focused = document.activeElement;
  if (!wrapped || (focused !== edge && focused !== panel && panel.contains(focused))) return;
  event.preventDefault();
  wrapped.focus();
}
