/** Lets a form with unsaved input ask before the back gesture closes the dialog or the screen that holds it. */

type Ask = (leave: () => void) => void;

const guards = new Map<Element, Ask>();

/** Gives the function that takes the guard away. */
export function addLeaveGuard(form: Element, ask: Ask): () => void {
  guards.set(form, ask);
  return () => void guards.delete(form);
}

/** Without a dialog's panel, what is left is the page under all dialogs. */
export function leaveAfterAsking(leave: () => void, panel?: Element | null): void {
  const [, ask] = [...guards].find(([form]) => form.closest('[role="dialog"]') === (panel ?? null)) ?? [];
  if (ask) ask(leave);
  else leave();
}
