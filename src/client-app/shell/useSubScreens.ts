import { createContext, useContext, useLayoutEffect, useState } from 'react';

/** Rises with every tap on the tab that is open. */
export const TabReturnsContext = createContext(0);

interface SubScreens<View> {
  /** Undefined while the screen itself is shown. */
  readonly view: View | undefined;
  open(view: View): void;
  back(): void;
  /** Closes all that are open. From `view`, the way back leads to the screen itself. */
  reset(view?: View): void;
}

/**
 * Pages that take a screen's place, one over another. A new one starts at its top; the way back ends where he was. A tap
 * on the open tab closes them all, unless the uppermost one is `kept`: work that a stray tap must not end.
 */
export function useSubScreens<View>(kept?: (view: View) => boolean): SubScreens<View> {
  const [{ stack, scrollTop }, setState] = useState<{
    readonly stack: readonly { readonly view: View; readonly openedAt: number }[];
    readonly scrollTop: number | null;
  }>({ stack: [], scrollTop: null });
  const top = stack.at(-1);

  const returns = useContext(TabReturnsContext);
  const [seenReturns, setSeenReturns] = useState(returns);
  if (returns !== seenReturns) {
    setSeenReturns(returns);
    if (top && !kept?.(top.view)) setState({ stack: [], scrollTop: 0 });
  }

  useLayoutEffect(() => {
    if (scrollTop !== null) window.scrollTo({ top: scrollTop, behavior: 'instant' });
  }, [top, scrollTop]);

  return {
    view: top?.view,
    open: (view) => setState({ stack: [...stack, { view, openedAt: window.scrollY }], scrollTop: 0 }),
    back: () => setState({ stack: stack.slice(0, -1), scrollTop: top?.openedAt ?? 0 }),
    reset(view) {
      const scrolled = window.scrollY;
      setState((now) => {
        const openedAt = now.stack[0]?.openedAt ?? scrolled;
        return view === undefined ? { stack: [], scrollTop: openedAt } : { stack: [{ view, openedAt }], scrollTop: 0 };
      });
    },
  };
}
