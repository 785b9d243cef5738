import { useLayoutEffect } from 'react';

let locks = 0;
let saved = { offset: 0, style: '' };

export function useBodyScrollLock(locked: boolean): void {
  useLayoutEffect(() => {
    if (!locked) return;
    lockBodyScroll();
    return unlockBodyScroll;
  }, [locked]);
}

/** Pins the body, because an iPhone scrolls a page that merely hides its overflow. Locks nest. */
function lockBodyScroll(): void {
  if (++locks > 1) return;
  const { style } = document.body;
  saved = { offset: window.scrollY, style: style.cssText };
  // A scroll bar that went away would widen the page behind the dialog.
  if (window.innerWidth > document.documentElement.clientWidth) style.overflowY = 'scroll';
  Object.assign(style, { position: 'fixed', top: `${-saved.offset}px`, left: '0', right: '0', width: '100%' });
}

function unlockBodyScroll(): void {
  if (locks === 0 || --locks > 0) return;
  document.body.style.cssText = saved.style;
  window.scrollTo({ top: saved.offset, behavior: 'instant' });
}
