import { type KeyboardEvent, type PointerEvent, useEffect, useRef, useState } from 'react';
import { sameValue } from '@/core/fields';
import { useStableCallback } from '@/core/useStableCallback';
import { type BlockDrag, followBlockPress } from './blockDrag';

const KEY_STEPS: Readonly<Record<string, number>> = { ArrowUp: -1, ArrowDown: 1 };

/** Moves a whole block by its handle: held and dragged, or with the arrow keys. The blocks are the list's children. */
export function useBlockReorder(order: readonly string[], onMove: (key: string, index: number) => void) {
  const list = useRef<HTMLDivElement>(null);
  const [drag, setDrag] = useState<(BlockDrag & { readonly key: string }) | null>(null);
  const cancelPress = useRef<(() => void) | null>(null);
  useEffect(() => () => cancelPress.current?.(), []);

  // An order that has changed under the finger is no longer the one that the drop was aimed at.
  const drop = useStableCallback((key: string, index: number, orderAtStart: readonly string[]) => {
    if (index !== order.indexOf(key) && sameValue(order, orderAtStart)) onMove(key, index);
  });

  const getHandleProps = (key: string) => ({
    onPointerDown(event: PointerEvent<HTMLElement>) {
      if (!event.isPrimary || event.button !== 0 || cancelPress.current) return;
      const handle = event.currentTarget;
      const blocks = [...(list.current?.querySelectorAll<HTMLElement>(':scope > *') ?? [])];
      cancelPress.current = followBlockPress({
        handle,
        event,
        startIndex: order.indexOf(key),
        others: blocks.filter((block) => !block.contains(handle)),
        onDrag: (shown) => setDrag({ ...shown, key }),
        onEnd(index) {
          cancelPress.current = null;
          setDrag(null);
          if (index !== null) drop(key, index, order);
        },
      });
    },
    onKeyDown(event: KeyboardEvent) {
      const step = KEY_STEPS[event.key];
      if (step === undefined) return;
      event.preventDefault();
      const index = order.indexOf(key) + step;
      if (!cancelPress.current && order[index] !== undefined) onMove(key, index);
    },
  });

  return { list, drag, getHandleProps };
}
