import { clamp } from '@/core/arithmetic';
import { withinTapSlop } from '@/workouts/marking/dropTarget';
import { HOLD_TO_DRAG_MS } from '@/workouts/marking/useDragReorder';

const EDGE_PX = 48;
const SCROLL_PX_PER_MS = (8 * 60) / 1000;
const LONGEST_FRAME_MS = 100;

export interface BlockDrag {
  /** Where the block would land among the others. */
  readonly index: number;
  readonly offset: number;
}

interface BlockPress {
  readonly handle: HTMLElement;
  readonly event: Pick<PointerEvent, 'pointerId' | 'clientX' | 'clientY'>;
  readonly startIndex: number;
  /** All blocks but the pressed one, in their order. */
  readonly others: readonly HTMLElement[];
  readonly onDrag: (drag: BlockDrag) => void;
  /** With the index at which the block was let go; null when the press was called off. */
  readonly onEnd: (index: number | null) => void;
}

/** Follows one press on a block's handle to its end, and scrolls the list near its edges. Gives what calls it off. */
export function followBlockPress({ handle, event, startIndex, others, onDrag, onEnd }: BlockPress): () => void {
  const { pointerId, clientX: startX, clientY: startY } = event;
  const scroller = handle.closest('.wt-scroll') ?? document.documentElement;
  const startScroll = scroller.scrollTop;
  // Measured now: the dragged block itself would stretch the list without end.
  const largestScroll = scroller.scrollHeight - scroller.clientHeight;
  const listening = new AbortController();
  let lastY = startY;
  let active = false;
  let frame = 0;

  const dropIndex = () => blockIndexAt(lastY, others);
  const show = () => onDrag({ index: dropIndex(), offset: lastY - startY + scroller.scrollTop - startScroll });

  const hold = setTimeout(() => {
    active = true;
    onDrag({ index: startIndex, offset: 0 });
    scrollFrom(performance.now());
  }, HOLD_TO_DRAG_MS);

  function scrollFrom(before: number) {
    frame = requestAnimationFrame((now) => {
      const { top, bottom } = scroller.getBoundingClientRect();
      const covered = Number.parseFloat(getComputedStyle(scroller).scrollPaddingBottom) || 0;
      const direction = lastY < top + EDGE_PX ? -1 : lastY > bottom - covered - EDGE_PX ? 1 : 0;
      const step = direction * SCROLL_PX_PER_MS * clamp(now - before, 0, LONGEST_FRAME_MS);
      const position = clamp(scroller.scrollTop + step, 0, largestScroll);
      if (position !== scroller.scrollTop) {
        scroller.scrollTop = position;
        show();
      }
      scrollFrom(now);
    });
  }

  function end(index: number | null) {
    clearTimeout(hold);
    cancelAnimationFrame(frame);
    listening.abort();
    onEnd(index);
  }
  const cancel = () => end(null);
  const release = () => end(active && lastY !== startY ? dropIndex() : null);

  function moveTo({ clientX, clientY }: { readonly clientX: number; readonly clientY: number }) {
    lastY = clientY;
    if (active) show();
    else if (!withinTapSlop(clientY - startY, clientX - startX)) cancel();
  }

  const options = { capture: true, passive: false, signal: listening.signal };
  const on = <Type extends keyof DocumentEventMap>(type: Type, listener: (event: DocumentEventMap[Type]) => void) =>
    document.addEventListener(type, listener, options);
  on('pointermove', (moved) => moved.pointerId === pointerId && moveTo(moved));
  on('pointerup', (lifted) => lifted.pointerId === pointerId && release());
  on('pointercancel', (lost) => lost.pointerId === pointerId && cancel());
  on('touchstart', ({ touches }) => touches.length > 1 && cancel());
  on('touchmove', (touch) => active && touch.cancelable && touch.preventDefault());
  on('touchcancel', cancel);
  on('keydown', (key) => {
    if (key.key !== 'Escape') return;
    // The screen stays open.
    key.preventDefault();
    cancel();
  });
  window.addEventListener('blur', cancel, { signal: listening.signal });
  return cancel;
}

/** The number of blocks whose middle is above this height. */
function blockIndexAt(y: number, blocks: readonly HTMLElement[]): number {
  return blocks.map((block) => block.getBoundingClientRect()).filter(({ top, height }) => top + height / 2 <= y).length;
}
