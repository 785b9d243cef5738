import type { ReactNode } from 'react';
import { classNames } from '@/ui/classNames';
import { Backdrop } from './Backdrop';
import { useVisualViewportHeight, useVisualViewportTop } from './onScreenKeyboard';
import { useBodyScrollLock } from './scrollLock';
import { useDialog } from './useDialog';
import './FullScreenDialog.css';

interface FullScreenDialogProps {
  /** Its name for a screen reader; the content draws its own head. */
  readonly label: string;
  /** Escape and the back gesture. */
  readonly onClose: () => void;
  readonly className?: string | undefined;
  readonly testId?: string | undefined;
  readonly children: ReactNode;
}

/** A column that takes the whole of a phone above its keyboard, and a tall panel on a wide screen. Open while drawn. */
export function FullScreenDialog({ label, onClose, className, testId, children }: FullScreenDialogProps) {
  const { panelRef, level } = useDialog(true, onClose, undefined);
  useBodyScrollLock(true);
  const height = useVisualViewportHeight(true) ?? undefined;
  const top = useVisualViewportTop(true) ?? undefined;
  return (
    <Backdrop
      className="modal-overlay full-dialog"
      closing={false}
      style={{ zIndex: level, top, height }}
      onTap={() => {}}
    >
      <div
        ref={panelRef}
        className={classNames('full-dialog__panel', className)}
        role="dialog"
        aria-modal="true"
        aria-label={label}
        tabIndex={-1}
        data-testid={testId}
      >
        {children}
      </div>
    </Backdrop>
  );
}
