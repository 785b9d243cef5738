import { type ReactNode, useEffect, useRef, useState } from 'react';

interface GrowingListProps<T> {
  readonly items: readonly T[];
  /** So many are drawn at first, and so many more each time the end comes into sight. More than fill a screen. */
  readonly step?: number | undefined;
  /** Must give each row a key. */
  readonly children: (item: T, index: number) => ReactNode;
}

/** The rows of a long list, drawn as far as they have been scrolled to. It adds no element around them. */
export function GrowingList<T>({ items, step = 24, children }: GrowingListProps<T>) {
  const [count, setCount] = useState(step);
  const marker = useRef<HTMLDivElement>(null);
  const hasMore = count < items.length;

  useEffect(() => {
    if (!hasMore || !marker.current) return;
    const observer = new IntersectionObserver((entries) => {
      if (entries.some(({ isIntersecting }) => isIntersecting)) setCount(count + step);
    });
    observer.observe(marker.current);
    return () => observer.disconnect();
  }, [hasMore, count, step]);

  return (
    <>
      {items.slice(0, count).map(children)}
      {/* It reaches a screen up from the list's end, so that the next rows are there before they are needed. */}
      {hasMore && <div ref={marker} style={{ height: '100vh', marginTop: '-100vh', pointerEvents: 'none' }} />}
    </>
  );
}
