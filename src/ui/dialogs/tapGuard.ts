/** The second tap of a double tap must not press what has come under the finger since the first. */

export const TAP_GUARD_MS = 400;

/** So long after a tap, an answer of the server may still put something else in its place. */
const WATCH_MS = 10_000;
/** So far apart may the two taps of a double tap land. */
const SLIP_PX = 24;

/** The hours of the coach's week, which are painted at the press. */
const HOURS = '[data-hour]';
/** A note is the text of an «i», which a tap puts away. */
const CONTROLS = `button, a, input, select, textarea, label, summary, [role="button"], [role="note"], ${HOURS}`;

/** Of the last tap. */
let place = { x: 0, y: 0 };
let lying: ReturnType<typeof controlAtPlace> = {};
let guardedUntil = 0;
let guard: Animation | undefined;

/**
 * Taps pass through the element for a moment. The keyboard is not held up, nor is a control made for quick repeated
 * taps, which says so with `data-quick-taps`.
 */
export function ignoreTaps(element: Element, duration = TAP_GUARD_MS): Animation {
  const ignoring = element.animate({ pointerEvents: ['none', 'none'] }, duration);
  ignoring.onfinish = acceptWhatLies;
  return ignoring;
}

/**
 * Called at start-up. When something else comes to lie under the last tap, however late, that place takes no tap for
 * a moment. Controls with `data-quick-taps` do, and so do the keyboard and screen readers.
 */
export function guardTappedPlace(): void {
  const observer = new MutationObserver(lookSoon);
  let frame = 0;
  let settling: ReturnType<typeof setTimeout> | undefined;
  let ending: ReturnType<typeof setTimeout> | undefined;

  /** Just before the change is painted, when the page is laid out anyway. */
  function lookSoon() {
    frame ||= requestAnimationFrame(look);
  }

  function look() {
    cancelAnimationFrame(frame);
    frame = 0;
    // A control that ignores taps would not be found.
    guard?.cancel();
    const { control, name } = controlAtPlace();
    const now = performance.now();
    if (control !== lying.control || name !== lying.name) guardedUntil = now + TAP_GUARD_MS;
    lying = { control, name };
    if (control && now < guardedUntil && !isQuick(control)) guard = ignoreTaps(control, guardedUntil - now);
    // What slides into place changes nothing on the page that would be noticed.
    clearTimeout(settling);
    settling = setTimeout(acceptWhatLies, TAP_GUARD_MS);
  }

  function startWatching() {
    observer.observe(document.body, { subtree: true, childList: true, attributes: true, characterData: true });
    // Where a list has become shorter, the page may move a frame later.
    window.addEventListener('scroll', lookSoon, true);
    ending = setTimeout(stopWatching, WATCH_MS);
  }

  function stopLooking() {
    observer.disconnect();
    window.removeEventListener('scroll', lookSoon, true);
    cancelAnimationFrame(frame);
    frame = 0;
  }

  function stopWatching() {
    stopLooking();
    clearTimeout(settling);
    clearTimeout(ending);
    // Otherwise a tap elsewhere would be lost: on a label, whose field is clicked right after it, or on the same wide row.
    acceptWhatLies();
  }

  /** A list or a field opens at the press, before there is a click to hold back. */
  function onPress(event: PointerEvent) {
    // A page that moves under this finger must not cost it its click.
    if (!isNear(event)) stopLooking();
    // The finger may be quicker than the next frame.
    if (frame) look();
    const control = event.target instanceof Element && event.target.closest(CONTROLS);
    if (!control || !isHeldBack(event)) return;
    // Where two of them meet, the other one would take it.
    if (control.matches(HOURS)) event.stopImmediatePropagation();
    guard?.cancel();
    guard = ignoreTaps(control, guardedUntil - performance.now());
  }

  function onClick(event: MouseEvent) {
    const fromKeyboard = event.detail === 0;
    if (fromKeyboard) return;
    if (frame) look();
    if (isHeldBack(event)) {
      event.preventDefault();
      event.stopImmediatePropagation();
      return;
    }
    stopWatching();
    place = { x: event.clientX, y: event.clientY };
    acceptWhatLies();
    startWatching();
  }

  /** The hours of the calendar answer the touch itself, and lie under a control that lets it pass. */
  function onTouch(event: MouseEvent | TouchEvent) {
    const touch = 'changedTouches' in event ? event.changedTouches[0] : event;
    if (touch && isHeldBack(touch)) event.stopImmediatePropagation();
  }

  window.addEventListener('pointerdown', onPress, true);
  window.addEventListener('touchstart', onTouch, { capture: true, passive: true });
  window.addEventListener('mousedown', onTouch, true);
  window.addEventListener('click', onClick, true);
  // Whoever has scrolled, swiped or pressed elsewhere since means what he taps next.
  window.addEventListener('pointerup', (event) => isNear(event) || stopWatching(), true);
  window.addEventListener('pointercancel', stopWatching, true);
  window.addEventListener('wheel', stopWatching, { capture: true, passive: true });
}

/** Also when a panel takes taps again: while it ignored them, what lies beneath it seemed to have come. */
function acceptWhatLies(): void {
  guardedUntil = 0;
  guard?.cancel();
  lying = controlAtPlace();
}

/**
 * A button that says something else does something else. Its numbers may count, or tell the time. What a text field
 * holds is typed.
 */
function controlAtPlace(): { readonly control?: Element | undefined; readonly name?: string | undefined } {
  const control = document.elementFromPoint(place.x, place.y)?.closest(CONTROLS) ?? undefined;
  const text = control instanceof HTMLTextAreaElement ? undefined : control?.textContent;
  const name = (control?.getAttribute('aria-label') ?? text)?.replace(/\d+/g, '');
  return { control, name };
}

type TapPoint = Pick<MouseEvent | Touch, 'clientX' | 'clientY' | 'target'>;

function isHeldBack(event: TapPoint): boolean {
  return performance.now() < guardedUntil && isNear(event) && !isQuick(event.target);
}

function isNear({ clientX, clientY }: TapPoint): boolean {
  return Math.hypot(clientX - place.x, clientY - place.y) < SLIP_PX;
}

function isQuick(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest('[data-quick-taps]') !== null;
}
