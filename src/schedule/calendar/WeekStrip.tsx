/*
 * Renders one week as a row of day buttons and turns a sideways touch on that row into a change of
 * week. The week itself belongs to the caller: a tap reports a date through onSelect, a swipe
 * reports +1 or -1 through onShiftWeek, and the new days arrive as a prop. While a finger is down,
 * the row's offset is written straight to the element's style, so following it causes no render.
 * The touch handlers share one ref that holds the starting point, and letting go clears it before
 * the slide begins.
 */
import { type TouchEvent, useRef } from 'react';
import { flushSync } from 'react-dom';
import { weekDates } from '@/core/dates/weeksAndMonths';
import type { LocalDate } from '@/model/records/values';
import { shortDayLabel } from '@/model/schedule/calendar/calendarDays';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { useAppSelector } from '@/state/store/storeHooks';
import { prefersReducedMotion } from '@/ui/styles/motion';
import { DayButton } from './DayButton';
import { DayDot } from './DayDots';
import './WeekStrip.css';

const FOLLOW_FROM_PX = 8;
const STRIP_SWIPE_MIN_PX = 40;
const STRIP_SLIDE_MS = 180;

interface WeekStripProps {
  /** Any day of the week to show. */
  readonly week: LocalDate;
  readonly selected: LocalDate;
  readonly today: LocalDate;
  readonly clientWorkoutDates: ReadonlySet<LocalDate>;
  readonly onSelect: (date: LocalDate) => void;
  readonly onShiftWeek: (weeks: number) => void;
}

export function WeekStrip({ week, selected, today, clientWorkoutDates, onSelect, onShiftWeek }: WeekStripProps) {
  const sessions = useAppSelector((state) => state.sessions);
  const { days, handlers } = useStripSwipe(onShiftWeek);
  return (
    <nav className="week-strip" aria-label="Навигация по датам" data-testid="cal2-date-strip" {...handlers}>
      <div ref={days} className="week-strip__days">
        {weekDates(week).map((date) => {
          const clientTrained = clientWorkoutDates.has(date);
          // False entries stay in the list until the label is joined, where filter(Boolean) drops
          // them.
          const notes = [date === today && 'сегодня', clientTrained && 'самостоятельная тренировка'];
          return (
            <DayButton
              key={date}
              date={date}
              today={today}
              selected={date === selected}
              withWeekday
              aria-label={[shortDayLabel(date), ...notes].filter(Boolean).join(', ')}
              aria-current={date === selected ? 'date' : undefined}
              onClick={() => onSelect(date)}
            >
              {sessionsOnDate(sessions, date).length > 0 && <DayDot tone={date < today ? 'past' : 'ahead'} />}
              {clientTrained && <DayDot tone="client" />}
            </DayButton>
          );
        })}
      </div>
    </nav>
  );
}

/** The days follow the finger; let go far enough, they slide out and the next week slides in. */
function useStripSwipe(onShiftWeek: (weeks: number) => void) {
  const days = useRef<HTMLDivElement>(null);
  // Once followed turns true it stays so for the whole touch, and the row keeps to the finger even
  // if that later turns downwards.
  const touched = useRef<{ x: number; y: number; followed: boolean } | null>(null);

  // Sideways is zero unless the finger went further across than down. From (200, 300) to (150,
  // 310) gives across -50 and sideways 50; from (200, 300) to (150, 360) gives sideways 0.
  function travelOf({ changedTouches }: TouchEvent) {
    const [from, finger] = [touched.current, changedTouches[0]];
    const across = from && finger ? finger.clientX - from.x : 0;
    const down = from && finger ? finger.clientY - from.y : 0;
    return { across, sideways: Math.abs(across) > Math.abs(down) ? Math.abs(across) : 0 };
  }

  async function release(weeks: number) {
    const strip = days.current;
    touched.current = null;
    if (!strip) return;
    // Read before the next line clears it, since the slide has to start where the finger left the
    // row.
    const heldAt = strip.style.translate || '0px';
    // An animation without a fill hands the element back to its own style when it ends, so an
    // offset left here would make the row jump.
    strip.style.removeProperty('translate');
    if (prefersReducedMotion()) return weeks === 0 ? undefined : onShiftWeek(weeks);

    const slide = (from: string, to: string) =>
      strip.animate({ translate: [from, to] }, { duration: STRIP_SLIDE_MS, easing: 'ease-out' }).finished;
    // For weeks = 1 the row leaves to -100% and the new one enters from 100%; for 0 it only
    // returns to its place.
    await slide(heldAt, `${-weeks * 100}%`);
    if (weeks === 0) return;
    // The new days must be in the DOM before the second slide, or the old week would come in
    // again.
    flushSync(() => onShiftWeek(weeks));
    await slide(`${weeks * 100}%`, '0%');
  }

  const handlers = {
    onTouchStart({ touches }: TouchEvent) {
      touched.current = touches[0] ? { x: touches[0].clientX, y: touches[0].clientY, followed: false } : null;
    },
    onTouchMove(event: TouchEvent) {
      const { across, sideways } = travelOf(event);
      if (!touched.current || !days.current) return;
      touched.current.followed ||= sideways > FOLLOW_FROM_PX;
      if (touched.current.followed) days.current.style.translate = `${across}px`;
    },
    onTouchEnd(event: TouchEvent) {
      const { across, sideways } = travelOf(event);
      if (sideways >= STRIP_SWIPE_MIN_PX) void release(across < 0 ? 1 : -1);
      else if (touched.current?.followed) void release(0);
    },
    onTouchCancel: () => void release(0),
  };
  return { days, handlers };
}
