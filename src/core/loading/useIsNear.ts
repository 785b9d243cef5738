import { type RefObject, useEffect, useState } from 'react';

/** True from the moment that the element first comes near the screen: for what is costly to draw or to fetch. */
export function useIsNear(element: RefObject<Element | null>): boolean {
  const [near, setNear] = useState(false);
  useEffect(
    () => (element.current && !near ? whenNear(element.current, () => setNear(true)) : undefined),
    [element, near],
  );
  return near;
}

// `scrollMargin` reaches into a list that scrolls by itself, where the browser knows it.
const MARGINS = { rootMargin: '300px', scrollMargin: '300px' };

const waiting = new WeakMap<Element, () => void>();
let observer: IntersectionObserver | undefined;

function whenNear(element: Element, show: () => void): () => void {
  observer ??= new IntersectionObserver((entries) => {
    for (const { target, isIntersecting } of entries) if (isIntersecting) waiting.get(target)?.();
  }, MARGINS);
  waiting.set(element, show);
  observer.observe(element);
  return () => observer?.unobserve(element);
}
