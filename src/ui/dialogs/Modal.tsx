/*
 * Draws a dialog in the part of the screen that the keyboard leaves free, with a sticky-state head
 * above a scrolling body. The measured viewport places the overlay and limits the panel's height.
 * Scrolling marks the head through refs and attributes instead of state, so it redraws nothing.
 * Closing by the button may raise a question about unsaved input, while a tap beside such input is
 * ignored.
 */
import { type ReactNode, useRef } from 'react';
import { classNames } from '@/ui/classNames';
import { Backdrop } from './Backdrop';
import { CloseButton } from './CloseButton';
import { holdsUnsavedInput } from './leaveGuard';
import {
  isTextEntryElement,
  useKeepInputInView,
  useVisualViewportHeight,
  useVisualViewportTop,
} from './onScreenKeyboard';
import { showPassedHeading } from './passedHeading';
import { useBodyScrollLock } from './scrollLock';
import { useDialog, useKeptWhileClosing } from './useDialog';
import './Modal.css';

/**
 * The head counts as scrolled from beyond this: at 4 not yet, at 5 it does.
 */
const SCROLLED_PX = 4;

interface ModalProps {
  readonly open: boolean;
  readonly title: string;
  readonly onClose: () => void;
  readonly children?: ReactNode;
  readonly size?: 'default' | 'wide' | undefined;
  /** Also decides whether the back gesture closes the dialog. */
  readonly closeOnEsc?: boolean | undefined;
  readonly closeOnBackdrop?: boolean | undefined;
  readonly headerAction?: ReactNode;
  readonly headerStartAction?: ReactNode;
  readonly flush?: boolean | undefined;
  /**
   * When false, the title still names the dialog for screen readers, and the head shows the
   * heading that has scrolled under it.
   */
  readonly showTitle?: boolean | undefined;
  readonly usage?: string | undefined;
}

export function Modal(props: ModalProps) {
  const { open, onClose, closeOnEsc = true, closeOnBackdrop = true, showTitle = true } = props;
  const { headerAction, headerStartAction } = props;
  // `closeOnEsc` stops only this callback; the close button and the backdrop call `onClose`
  // themselves.
  const { panelRef, mounted, level, takesTaps } = useDialog(open, () => closeOnEsc && onClose(), props.usage);
  const title = useKeptWhileClosing(open, props.title);
  const headRef = useRef<HTMLDivElement>(null);
  const passedRef = useRef<HTMLSpanElement>(null);

  // Follows `mounted` and not `open`, because the panel is still drawn while it closes and the
  // page must stay pinned behind it.
  useBodyScrollLock(mounted);
  // Null leaves the height to the stylesheet. Otherwise the panel gets nine tenths, rounded down:
  // 601 gives 540.
  const viewportHeight = useVisualViewportHeight(mounted);
  const viewportTop = useVisualViewportTop(mounted);
  useKeepInputInView(panelRef, mounted, viewportHeight);

  // While a field has the focus, a tap only moves it to the panel, even where `closeOnBackdrop` is
  // false; closing takes another tap.
  function onBackdropTap() {
    if (!takesTaps()) return;
    if (isTextEntryElement(document.activeElement)) panelRef.current?.focus({ preventScroll: true });
    else if (closeOnBackdrop && !holdsUnsavedInput(panelRef.current)) onClose();
  }

  if (!mounted) return null;
  const hasActions = Boolean(headerAction || headerStartAction);
  return (
    <Backdrop
      className="modal-overlay"
      testId="modal-overlay"
      closing={!open}
      style={{ zIndex: level, top: viewportTop ?? undefined, height: viewportHeight ?? undefined }}
      onTap={onBackdropTap}
    >
      <div
        ref={panelRef}
        className={classNames(
          'modal-panel',
          props.size === 'wide' && 'modal-panel-wide',
          props.flush && 'modal-panel--flush',
          !open && 'modal-panel--out',
        )}
        role="dialog"
        aria-modal="true"
        aria-label={title}
        tabIndex={-1}
        style={{ maxHeight: viewportHeight === null ? undefined : Math.floor(viewportHeight * 0.9) }}
        onScroll={({ currentTarget }) => {
          const head = headRef.current;
          if (!head) return;
          head.toggleAttribute('data-scrolled', currentTarget.scrollTop > SCROLLED_PX);
          const subject = currentTarget.querySelector('.modal-body :is(h1, h2)');
          // The ref is empty while the title is shown, so only a head without one takes over the
          // body's first heading.
          if (!passedRef.current || !subject) return;
          showPassedHeading(passedRef.current, [subject], head.getBoundingClientRect().bottom);
        }}
      >
        <div
          ref={headRef}
          className={classNames(
            'modal-head',
            !headerAction && 'modal-head--centered',
            !showTitle && !hasActions && 'modal-head--bare',
          )}
        >
          {headerStartAction}
          {showTitle && !hasActions && <span className="dialog-balance" />}
          {showTitle ? (
            <h2 className="modal-head__title">{title}</h2>
          ) : (
            <span ref={passedRef} className="modal-head__passed" />
          )}
          {headerAction}
          <CloseButton className="modal-close" onClose={onClose} />
        </div>
        <div className="modal-body">{props.children}</div>
      </div>
    </Backdrop>
  );
}
