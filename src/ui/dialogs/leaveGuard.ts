/** Lets a form with unsaved input ask before the dialog or the screen that holds it is closed. */
import { isTextEntryElement } from './onScreenKeyboard';

const DIALOG = '[role="dialog"]';

type Ask = (leave: () => void) => void;

export const LEAVE_QUESTION = {
  title: 'Закрыть без сохранения?',
  message: 'Всё, что вы ввели, пропадёт.',
  confirmLabel: 'Закрыть',
  cancelLabel: 'Остаться',
  variant: 'danger',
} as const;

const guards = new Map<Element, Ask>();

/** Gives the function that takes the guard away. */
export function addLeaveGuard(form: Element, ask: Ask): () => void {
  guards.set(form, ask);
  return () => void guards.delete(form);
}

/** An open form was filled from records, and would write them back as they were then. A workout has no time to spare. */
export function isAtWork(): boolean {
  return guards.size > 0 || document.querySelector(`${DIALOG} form, .full-dialog`) !== null;
}

/** Anything that he has opened over a tab, with a form in it or not. */
export function isAnythingOpen(): boolean {
  return guards.size > 0 || document.querySelector(`${DIALOG}, .back-btn`) !== null;
}

/** Without a dialog's panel, what is left is the page under all dialogs. */
export function leaveAfterAsking(leave: () => void, panel?: Element | null): void {
  const ask = guardIn(panel);
  if (ask) ask(leave);
  else {
    // A gesture takes the focus from no field, and some store what was typed only when they lose it.
    const { activeElement } = document;
    if (isTextEntryElement(activeElement)) activeElement.blur();
    leave();
  }
}

/** For a button that closes what it stands in. */
export function leaveByButton(leave: () => void, button: Element): void {
  leaveAfterAsking(leave, button.closest(DIALOG));
}

/** A tap beside such a dialog is a slip of the finger, and not worth a question: it does nothing. */
export function holdsUnsavedInput(panel: Element | null): boolean {
  return guardIn(panel) !== undefined;
}

function guardIn(panel: Element | null | undefined): Ask | undefined {
  return [...guards].find(([form]) => form.closest(DIALOG) === (panel ?? null))?.[1];
}
