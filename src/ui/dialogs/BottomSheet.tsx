/*
 * Draws a dialog panel that closes by a tap beside it, by its button or by pulling its head down.
 * While the finger moves, the pull is written straight into the panel's style, so following it
 * redraws nothing. Pull and button go through the leave guard, which may ask first; a tap beside
 * unsaved input does nothing.
 */
import { type PointerEvent, type ReactNode, type RefObject, useRef } from 'react';
import { classNames } from '@/ui/classNames';
import { Backdrop } from './Backdrop';
import { CloseButton } from './CloseButton';
import { holdsUnsavedInput, leaveAfterAsking } from './leaveGuard';
import { useDialog, useKeptWhileClosing } from './useDialog';
import './BottomSheet.css';

const PULL_TO_CLOSE_PX = 80;

interface BottomSheetProps {
  readonly open: boolean;
  readonly onClose: () => void;
  readonly title: string;
  readonly children?: ReactNode;
  readonly headerStart?: ReactNode;
  readonly usage?: string | undefined;
}

/** For choices and short lists. It doesn't follow the keyboard: a form belongs in a `Modal`. */
export function BottomSheet({ open, onClose, title, children, headerStart, usage }: BottomSheetProps) {
  const { panelRef, mounted, level, takesTaps } = useDialog(open, onClose, usage);
  const shownTitle = useKeptWhileClosing(open, title);
  // The panel is looked up at release, because the ref is still empty on the first draw.
  const pull = usePullDown(panelRef, () => leaveAfterAsking(onClose, panelRef.current));
  const onBackdropTap = () => takesTaps() && !holdsUnsavedInput(panelRef.current) && onClose();
  // Stands below the hooks, which React needs in the same order at each draw.
  if (!mounted) return null;
  return (
    <Backdrop className="bs-overlay" closing={!open} style={{ zIndex: level }} onTap={onBackdropTap}>
      <div
        ref={panelRef}
        className={classNames('bs-panel', !open && 'bs-panel--out')}
        role="dialog"
        aria-modal="true"
        aria-label={shownTitle}
        tabIndex={-1}
      >
        <div className="bs-grip" {...pull}>
          <div className="bs-handle" />
          <div className="bs-head">
            {headerStart || <span className="dialog-balance" />}
            <h2 className="bs-head__title">{shownTitle}</h2>
            <CloseButton className="bs-close" onClose={onClose} />
          </div>
        </div>
        <div className="bs-body">{children}</div>
      </div>
    </Backdrop>
  );
}

/** The sheet follows a finger on its head, and closes when it is let go far enough down. */
function usePullDown(panelRef: RefObject<HTMLElement | null>, onClose: () => void) {
  const startY = useRef<number | null>(null);
  // An upward move counts as 0, and so does a pointer without a start. Pressed at 300, let go at
  // 390: 90, which closes; at 370: 70, which doesn't.
  const pulled = (event: PointerEvent) => Math.max(0, event.clientY - (startY.current ?? event.clientY));
  function release() {
    startY.current = null;
    panelRef.current?.style.removeProperty('transition');
    panelRef.current?.style.removeProperty('transform');
  }
  return {
    onPointerDown(event: PointerEvent) {
      // A mouse or pen leaves the start null and so pulls nothing.
      if (event.pointerType === 'touch') startY.current = event.clientY;
    },
    onPointerMove(event: PointerEvent) {
      if (startY.current === null || !panelRef.current) return;
      Object.assign(panelRef.current.style, { transition: 'none', transform: `translateY(${pulled(event)}px)` });
    },
    onPointerUp(event: PointerEvent) {
      // Measured before `release`, which forgets the start and would make the distance 0.
      if (pulled(event) >= PULL_TO_CLOSE_PX) onClose();
      release();
    },
    onPointerCancel: release,
  };
}
