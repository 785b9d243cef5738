/*
 * Shows a session report with its place among the held sessions, and pages to a neighbour by arrow
 * or by touch. Both ways end in go, which only asks the caller for another sessionId; the new id
 * then moves the position and mounts a fresh page. While a finger moves, its start and travel are
 * kept in a ref and the page is shifted by inline style, so following it renders nothing again.
 */
import { type TouchEvent, useRef, useState } from 'react';
import { clientHeldSessionsInOrder } from '@/model/sessions/historyOrder';
import { useAppSelector } from '@/state/store/storeHooks';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { SessionAnalysisReport } from './SessionAnalysisReport';
import './SessionReportSwiper.css';

/**
 * Travel across and down is added up, and the direction stays open until the sum exceeds this: 5
 * px across and 3 px down still wait.
 */
const DECIDING_TRAVEL_PX = 8;
/**
 * Measured on the finger, not on the page: 59 px lets the page go back, 60 px turns it.
 */
const PAGING_TRAVEL_PX = 60;
/** How far the page follows the finger where there is no other one to come. */
const DRAG_AT_END = 0.3;

type Side = 'previous' | 'next';

interface SessionReportSwiperProps {
  readonly sessionId: string;
  /** The caller shows that session instead. */
  readonly onNavigate: (sessionId: string) => void;
}

/** A report among the client's other held workouts, paged by arrows or by swiping. */
export function SessionReportSwiper({ sessionId, onNavigate }: SessionReportSwiperProps) {
  const sessions = useAppSelector((state) => state.sessions);
  const [enteredFrom, setEnteredFrom] = useState<Side | undefined>();
  const page = useRef<HTMLDivElement>(null);
  // Null while no touch is followed. Once horizontal is true it stays so until the touch ends, so
  // a swipe that later bends downwards goes on as a swipe.
  const touch = useRef<{ x: number; y: number; dx: number; horizontal: boolean } | null>(null);

  const held = clientHeldSessionsInOrder(sessions, sessionId);
  const position = held.findIndex(({ id }) => id === sessionId);
  // Without the test, a position of -1 would make held[0] the next session. At either end of the
  // list the index finds nothing, which disables that arrow and stops go.
  const neighbours = position < 0 ? {} : { previous: held[position - 1], next: held[position + 1] };
  const sideOf = (dx: number): Side => (dx < 0 ? 'next' : 'previous');

  function go(side: Side) {
    const neighbour = neighbours[side];
    if (!neighbour) return;
    setEnteredFrom(side);
    onNavigate(neighbour.id);
  }

  function onTouchStart({ target, currentTarget, touches }: TouchEvent) {
    // React also passes on the touches of a sheet that the report has opened.
    const finger = target instanceof Node && currentTarget.contains(target) ? touches[0] : undefined;
    touch.current = finger ? { x: finger.clientX, y: finger.clientY, dx: 0, horizontal: false } : null;
  }

  function onTouchMove({ touches }: TouchEvent) {
    const start = touch.current;
    const finger = touches[0];
    if (!start || !finger || !page.current) return;
    const dx = finger.clientX - start.x;
    const dy = finger.clientY - start.y;
    if (!start.horizontal && Math.abs(dx) + Math.abs(dy) <= DECIDING_TRAVEL_PX) return;
    // A tie counts as vertical: 10 px both ways drops the touch. With the ref at null, the later
    // moves of the same finger are ignored and the page can scroll.
    if (!start.horizontal && Math.abs(dx) <= Math.abs(dy)) {
      touch.current = null;
      return;
    }
    touch.current = { ...start, dx, horizontal: true };
    // A 50 px pull moves the page 50 px towards a neighbour, but 15 px where there is none.
    const followed = neighbours[sideOf(dx)] ? dx : dx * DRAG_AT_END;
    Object.assign(page.current.style, { transition: 'none', translate: `${followed}px` });
  }

  function onTouchEnd() {
    // Only a horizontal move stores dx, so a tap or a dropped touch arrives here as 0 and turns no
    // page.
    const dx = touch.current?.dx ?? 0;
    touch.current = null;
    // Takes off both the shift and the 'none' transition, which hands the page back to the style
    // sheet.
    page.current?.removeAttribute('style');
    if (Math.abs(dx) >= PAGING_TRAVEL_PX) go(sideOf(dx));
  }

  return (
    <div
      className="report-swiper"
      onTouchStart={onTouchStart}
      onTouchMove={onTouchMove}
      onTouchEnd={onTouchEnd}
      onTouchCancel={onTouchEnd}
    >
      {position >= 0 && held.length > 1 && (
        <div className="report-swiper__nav">
          <IconButton
            aria-label="Прошлая тренировка"
            data-testid="report-prev"
            disabled={!neighbours.previous}
            onClick={() => go('previous')}
          >
            <Icon name="back" />
          </IconButton>
          <span className="small muted" data-testid="report-position">
            {position + 1} из {held.length}
          </span>
          <IconButton
            aria-label="Следующая тренировка"
            data-testid="report-next"
            disabled={!neighbours.next}
            onClick={() => go('next')}
          >
            <Icon name="chevron" />
          </IconButton>
        </div>
      )}
      <div key={sessionId} ref={page} className="report-swiper__page" data-from={enteredFrom}>
        <SessionAnalysisReport sessionId={sessionId} />
      </div>
    </div>
  );
}
