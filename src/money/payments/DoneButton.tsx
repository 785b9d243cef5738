import { type TouchEvent, useRef } from 'react';
import { Button } from '@/ui/controls/Button';

/** A finger that has moved further than this was scrolling. */
const TAP_SLOP_PX = 10;

/**
 * Submits its form from beside a number field, because a phone's number pad has no enter key. It is there only while
 * the field has the focus, so a press must not take the focus away.
 */
export function DoneButton() {
  const tapStart = useRef<{ readonly x: number; readonly y: number } | null>(null);

  function dropIfSlid({ changedTouches }: TouchEvent) {
    const [start, touch] = [tapStart.current, changedTouches[0]];
    if (start && touch && Math.hypot(touch.clientX - start.x, touch.clientY - start.y) > TAP_SLOP_PX) {
      tapStart.current = null;
    }
  }

  return (
    <Button
      size="lg"
      tabIndex={-1}
      data-testid="payment-done-btn"
      onMouseDown={(event) => event.preventDefault()}
      onClick={({ currentTarget }) => currentTarget.form?.requestSubmit()}
      onTouchStart={({ changedTouches }) => {
        const touch = changedTouches[0];
        tapStart.current = touch ? { x: touch.clientX, y: touch.clientY } : null;
      }}
      onTouchMove={dropIfSlid}
      onTouchEnd={(event) => {
        // No click is made of this touch.
        if (event.cancelable) event.preventDefault();
        // The browser reports no move of less than about 15 px.
        dropIfSlid(event);
        if (tapStart.current) event.currentTarget.form?.requestSubmit();
      }}
    >
      Готово
    </Button>
  );
}
