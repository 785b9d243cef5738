/*
 * Draws the modal frame of the picker: a backdrop, and on it a dialog with a head and the given
 * content. It has no closed state, so the hooks for the dialog, the scroll lock and the keyboard
 * are switched on for as long as it is mounted. The visual viewport sets the place and height of
 * the backdrop, and the panel lies within it.
 */
import type { ReactNode } from 'react';
import { IconButton } from '@/ui/controls/IconButton';
import { Backdrop } from '@/ui/dialogs/Backdrop';
import { CloseButton } from '@/ui/dialogs/CloseButton';
import { useKeepInputInView, useVisualViewportHeight, useVisualViewportTop } from '@/ui/dialogs/onScreenKeyboard';
import { useBodyScrollLock } from '@/ui/dialogs/scrollLock';
import { useDialog } from '@/ui/dialogs/useDialog';
import { Icon } from '@/ui/icons/Icon';
import './PickerPanel.css';

interface PickerPanelProps {
  readonly title: string;
  /**
   * Undefined on the list screen, where a spacer takes the place of the button in the head.
   */
  readonly onBack: (() => void) | undefined;
  readonly onClose: () => void;
  readonly children: ReactNode;
}

/** A sheet that follows the keyboard and keeps its height, so that the search field stays put while the list shrinks. */
export function PickerPanel({ title, onBack, onClose, children }: PickerPanelProps) {
  // `takesTaps` is asked at the moment of a tap on the backdrop, not while drawing, and the tap
  // closes the panel only if it agrees.
  const { panelRef, level, takesTaps } = useDialog(true, onClose, undefined);
  // Where there is no measurement, the style is left undefined and the style sheet decides.
  const height = useVisualViewportHeight(true);
  const top = useVisualViewportTop(true);
  useBodyScrollLock(true);
  useKeepInputInView(panelRef, true, height);
  return (
    <Backdrop
      className="picker-backdrop"
      closing={false}
      style={{ zIndex: level, top: top ?? undefined, height: height ?? undefined }}
      onTap={() => takesTaps() && onClose()}
    >
      <div
        ref={panelRef}
        className="picker-panel"
        role="dialog"
        aria-modal="true"
        aria-label="Выбор упражнения"
        tabIndex={-1}
      >
        <div className="picker-panel__head">
          {onBack ? (
            <IconButton aria-label="К списку" data-testid="picker-create-back" onClick={onBack}>
              <Icon name="screenBack" size={20} />
            </IconButton>
          ) : (
            <span className="dialog-balance" />
          )}
          <h2 className="picker-panel__title">{title}</h2>
          <CloseButton className="picker-close" onClose={onClose} />
        </div>
        {children}
      </div>
    </Backdrop>
  );
}
