/*
 * Shows what one date holds for the client inside the day sheet. A date before today gets a
 * read-only list of what took place; from today on, the sheet stacks the client's own sessions,
 * then the booking and join cards, then a failure if there is one. No state lives here: data and
 * actions come in through the tools, and moving a session is handed back to the parent. The join
 * times are worked out once and given to both cards, so the two agree on what can be shared.
 */
import type { ReactNode } from 'react';
import { ArchivedNote } from '@/client-app/shell/ArchivedNote';
import { bookingDay } from '@/model/client-app/bookingDay';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { timesOfDate } from '@/model/schedule/booking/joinRequests';
import type { BusyInterval } from '@/model/schedule/slots/busyIntervals';
import { clientDayItems } from '@/model/schedule/slots/clientDays';
import { upcomingClientSessions } from '@/model/sessions/nextSessions';
import { Card } from '@/ui/controls/Card';
import { phrase } from '@/ui/controls/Phrase';
import { Callout } from '@/ui/notices/Callout';
import { BookingCard } from './BookingCard';
import { JoinCard } from './JoinRequests';
import { MySessionRow } from './MySessionRow';
import type { ScheduleTools } from './scheduleTools';
import './DayDetails.css';

interface DayDetailsProps {
  readonly date: LocalDate;
  readonly busy: readonly BusyInterval[];
  readonly hasOwnWorkout: boolean;
  readonly tools: ScheduleTools;
  /**
   * Comes last in the sheet, below the cards, and its wrapper is left out when there is nothing to
   * show. The past-day view doesn't show it.
   */
  readonly failure: ReactNode;
  readonly onMove: (session: Session) => void;
}

/** The inside of the day's sheet. */
export function DayDetails({ date, busy, hasOwnWorkout, tools, failure, onMove }: DayDetailsProps) {
  const { data, booking, joins, seriesBusy } = tools;
  // Today itself counts as not past, since the comparison is strict. Leaving here also means that
  // nothing below has to handle a day that can no longer be booked.
  if (date < booking.terms.today) return <PastDay date={date} data={data} />;

  // The date given to the helper is only a starting point, so the filter then keeps the sessions
  // of exactly this day and drops later ones.
  const sessions = upcomingClientSessions(data.sessions, data.client.id, date).filter((one) => one.date === date);
  // While a session is being moved, a picked time means its new time, so no joining is offered.
  // The empty list hides the window form in JoinCard, yet a request already sent for the day still
  // shows there.
  const joinTimes = booking.terms.moving ? [] : timesOfDate(joins.slots, date);
  return (
    <div className="stack" data-testid="cs-day-sheet">
      {hasOwnWorkout && (
        <Callout icon="exercises" testId="cs-own-row">
          Своя тренировка · запланирована
        </Callout>
      )}
      {sessions.map((session) => (
        <MySessionRow key={session.id} session={session} tools={tools} onMove={onMove} />
      ))}
      {data.client.status === 'archived' ? (
        <ArchivedNote testId="cs-archived" />
      ) : (
        <>
          <BookingCard
            day={bookingDay(data, date, busy, booking.terms, booking.choice, seriesBusy.value)}
            joinTimes={joinTimes}
            tools={tools}
          />
          <JoinCard date={date} times={joinTimes} joins={joins} />
        </>
      )}
      {failure && <div className="cs-day-failure">{failure}</div>}
    </div>
  );
}

function PastDay({ date, data }: { readonly date: LocalDate; readonly data: LinkedBundle }) {
  // The items are used here by time and label alone, so the rows below take their position as key.
  // An item without a time shows just its label.
  const items = clientDayItems(date, data.sessions, data.clientWorkouts, data.client.id);
  return (
    <div className="stack" data-testid="cs-past-day-sheet">
      {items.map(({ time, label }, index) => (
        <Card key={index} variant="muted" data-testid="cs-past-row">
          {time && <b>{time} · </b>}
          {phrase(label)}
        </Card>
      ))}
      <p className="small muted">Подходы и веса — во вкладке «Тренировки» → «Прошедшие».</p>
    </div>
  );
}
