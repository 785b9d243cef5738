/*
 * Runs the client's schedule page: a month grid of free days, a sheet with the details of a chosen
 * day, and lists of requests. The grid and the sheet read the same busy times, loaded for the
 * shown month. Booking, answers, watches and joins share one write object and are bundled with the
 * data into tools, which the sheet passes on. Without any working hours the schedule is not
 * mounted, so none of its loading starts.
 */
import { useCallback, useMemo, useState } from 'react';
import { useClientWrite } from '@/client-app/data/useClientWrite';
import { useRefreshed } from '@/client-app/data/useRefreshed';
import { useRequestAnswers } from '@/client-app/requests/useRequestAnswers';
import type { ClientScreenProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { addDays, splitLocalDate, todayLocalDate } from '@/core/dates/localDate';
import { monthStartOf, shiftMonthStart } from '@/core/dates/weeksAndMonths';
import { clientMonthStates } from '@/model/client-app/bookingDay';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import type { LocalDate } from '@/model/records/values';
import { confirmedJoinDates } from '@/model/schedule/booking/joinRequests';
import { requestsInForce } from '@/model/schedule/booking/requestLists';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';
import { clientDayMarks } from '@/model/schedule/slots/clientDays';
import { listBusySlots } from '@/persistence/client/myBookings';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { EmptyState } from '@/ui/layout/EmptyState';
import { Page, PageHeader } from '@/ui/layout/Page';
import { Callout } from '@/ui/notices/Callout';
import { LoadFailure } from '@/ui/notices/LoadFailure';
import { DayDetails } from './DayDetails';
import { JoinRequestList } from './JoinRequests';
import { MonthGrid, MonthHead } from './MonthGrid';
import { MyRequests } from './MyRequests';
import { useBooking } from './useBooking';
import { usePairJoins } from './usePairJoins';
import { useSeriesBusy } from './useSeriesBusy';
import { useSlotWatches } from './useSlotWatches';

/** The coach's free time, month by month, and what the client has asked for. */
export function ClientSchedulePage(props: ClientScreenProps) {
  const { coachName, availabilityRules } = props.data;
  return (
    <Page data-testid="client-schedule">
      <PageHeader title="Расписание" subtitle={coachName && `Свободное время: ${coachName}`} />
      {availabilityRules.length > 0 ? (
        <Schedule {...props} />
      ) : (
        <Card>
          <EmptyState
            icon="calendar"
            title="Тренер ещё не настроил рабочие часы."
            description="Когда настроит — здесь появятся свободные слоты для записи. Чтобы отменить или перенести тренировку, напишите ему напрямую."
          />
        </Card>
      )}
    </Page>
  );
}

/** What can't be granted any more stands only in his list of requests. */
function withRequestsInForce(data: LinkedBundle): LinkedBundle {
  return { ...data, bookingRequests: requestsInForce(data.bookingRequests, data.sessions) };
}

function Schedule(props: ClientScreenProps) {
  const { liveTick } = props;
  // Memoized so that the filtered bundle keeps its identity until the incoming data changes. The
  // grid, marks and tools work on this copy, while the list of requests below gets the unfiltered
  // data.
  const data = useMemo(() => withRequestsInForce(props.data), [props.data]);
  const auth = useAuthSessionRef();
  // The function form reads today's date just on the first render; later renders keep the month
  // that the client has turned to.
  const [first, setFirst] = useState(() => monthStartOf(todayLocalDate()));
  // The last day of the shown month, found by stepping one day back from the start of the next.
  // For 1 February 2024 that is 1 March minus one day, 29 February, so leap years need no special
  // case.
  const last = addDays(shiftMonthStart(first, 1), -1);
  const busy = useRefreshed(
    useCallback(() => listBusySlots(first, last, auth.current), [first, last, auth]),
    liveTick,
  );
  const sheet = useRecordSheet<LocalDate>();

  // All actions of the page share one write, and so one line of failure.
  const write = useClientWrite();
  // One action in progress makes the others busy too, as they look at the same write.
  const booking = useBooking(props, write);
  const answers = useRequestAnswers(props, write, { silentWithdrawal: true });
  const watches = useSlotWatches(data, liveTick, write);
  const joins = usePairJoins(first, last, liveTick, write);
  // The date is passed just while the sheet is open and a weekly repeat is chosen. Otherwise the
  // hook gets undefined, as there is no series to check.
  const seriesBusy = useSeriesBusy(sheet.open && booking.choice.repeat ? sheet.record : undefined, liveTick);
  const tools = { data, booking, answers, watches, joins, seriesBusy };

  const { today, moving } = booking.terms;
  // Built from the filtered requests, so one that is no longer in force leaves no mark in the
  // grid. The dates of confirmed joint sessions are added separately, because they come from the
  // joins.
  const marks = clientDayMarks(data.sessions, data.clientWorkouts, data.bookingRequests, data.client.id);
  // Shown in one place at a time: inside the sheet while it is open, on the page otherwise. A
  // message under the open sheet would be hidden by it.
  const failure = write.error && (
    <Callout tone="danger" testId="cs-error">
      {write.error}
    </Callout>
  );
  const stopMoving = (
    <Button variant="link" onClick={() => booking.move(null)}>
      Отменить выбор
    </Button>
  );

  // The old failure is cleared first, since the sheet shows the shared error and would otherwise
  // open the new day with a message from an earlier action.
  function openDay(date: LocalDate) {
    write.clearError();
    sheet.show(date);
  }

  return (
    <>
      {moving && (
        <Callout icon="calendarMove" action={stopMoving} testId="cs-reschedule-banner">
          Новое время для тренировки <b>{formatSessionWhen(moving)}</b> — выберите свободный слот
        </Callout>
      )}
      <Card variant="section" padding="sm">
        <MonthHead first={first} onChange={setFirst} />
        {busy.failed ? (
          <LoadFailure onRetry={busy.reload}>Не удалось загрузить занятость. Проверьте связь.</LoadFailure>
        ) : (
          <MonthGrid
            first={first}
            today={today}
            selected={sheet.open ? sheet.record : undefined}
            states={busy.value && clientMonthStates(data, splitLocalDate(first), busy.value, booking.terms)}
            marks={{ ...marks, pair: confirmedJoinDates(joins.requests) }}
            onOpen={openDay}
          />
        )}
      </Card>
      {!sheet.open && failure}
      <JoinRequestList joins={joins} today={today} />
      <MyRequests data={props.data} answers={answers} />
      <BottomSheet open={sheet.open} title={sheet.record ? formatDayMonth(sheet.record) : ''} onClose={sheet.close}>
        {sheet.record && busy.value && (
          <DayDetails
            key={sheet.key}
            date={sheet.record}
            busy={busy.value}
            hasOwnWorkout={marks.own.has(sheet.record)}
            tools={tools}
            failure={failure}
            onMove={(session) => {
              // Moving starts in the sheet but goes on in the grid: the session is remembered,
              // then the sheet closes so that another day can be picked under the banner. Passing
              // null to the same function ends the choice.
              booking.move(session);
              sheet.close();
            }}
          />
        )}
      </BottomSheet>
    </>
  );
}
