import { type CSSProperties, type ReactNode, type SyntheticEvent, useRef } from 'react';
import { createPortal } from 'react-dom';
import './dialog.css';

interface BackdropProps {
  readonly className: string;
  readonly testId?: string;
  readonly closing: boolean;
  readonly style: CSSProperties;
  readonly onTap: () => void;
  readonly children: ReactNode;
}

/** The dimmed page around a dialog's panel. */
export function Backdrop({ className, testId, closing, style, onTap, children }: BackdropProps) {
  // A text selection that is dragged out of the panel ends in a click on the backdrop too.
  const pressedInPanel = useRef(false);
  const isOwn = (event: SyntheticEvent) => event.target === event.currentTarget;
  return createPortal(
    <div
      role="none"
      className={closing ? `${className} ${className}--out` : className}
      data-testid={testId}
      inert={closing}
      style={style}
      onMouseDown={(event) => {
        pressedInPanel.current = !isOwn(event);
        // The focus stays where it is, so that the tap can tell whether the keyboard was up.
        if (isOwn(event)) event.preventDefault();
      }}
      // Events of a dialog would travel on to the card or the form whose code drew it.
      onClick={(event) => {
        event.stopPropagation();
        if (isOwn(event) && !pressedInPanel.current) onTap();
        pressedInPanel.current = false;
      }}
      onSubmit={(event) => event.stopPropagation()}
    >
      {children}
    </div>,
    dialogHost(),
  );
}

let host: HTMLElement | undefined;

/** One layer at the end of the body, out of reach of any card's blur or clipping; in it dialogs stack by their level. */
function dialogHost(): HTMLElement {
  if (!host) {
    host = document.body.appendChild(document.createElement('div'));
    host.className = 'dialog-host';
  }
  return host;
}
