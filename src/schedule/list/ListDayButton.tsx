/*
 * Adapts the calendar's shared day button to the list views: it turns a day's sessions into dots
 * and marks days with an own workout of the coach.
 */
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { COACH_SELF_CLIENT_ID } from '@/model/workouts/coach/coachWorkoutView';
import { DayButton } from '@/schedule/calendar/DayButton';
import { DayDot } from '@/schedule/calendar/DayDots';

/**
 * Upper limit for the month table. A day with five sessions gets three dots there and one dot in
 * the week, where the sessions themselves are listed beside the button.
 */
const MOST_DOTS_IN_MONTH = 3;

interface ListDayButtonProps {
  readonly date: LocalDate;
  readonly today: LocalDate;
  readonly selected: boolean;
  readonly inMonth: boolean;
  readonly sessions: readonly Session[];
  readonly onClick: () => void;
}

export function ListDayButton({ inMonth, sessions, ...day }: ListDayButtonProps) {
  // A cancelled own workout does not mark the day. The mark is passed on in the month only.
  const personal = sessions.some(({ clientId, status }) => clientId === COACH_SELF_CLIENT_ID && status !== 'cancelled');
  return (
    <DayButton {...day} withWeekday={!inMonth} personal={inMonth && personal} aria-pressed={day.selected}>
      {sessions.slice(0, inMonth ? MOST_DOTS_IN_MONTH : 1).map(({ id }) => (
        <DayDot key={id} tone="ahead" />
      ))}
    </DayButton>
  );
}
