/*
 * Lists the client's booking requests in a foldable card, with filters by status and month, and
 * lets him answer an offer or withdraw a request. Outdated requests are dropped first, and the
 * count, the month choices and the rows all start from what is left. The card keeps three pieces
 * of state: whether it is open, the status and the month. Each row then works out for itself
 * whether its request still has something to wait for, which decides between a reason, a status
 * and an offer with buttons.
 */
import { useState } from 'react';
import { OfferButtons, WithdrawButton } from '@/client-app/requests/RequestButtons';
import type { RequestAnswers } from '@/client-app/requests/useRequestAnswers';
import { useMinute } from '@/core/dates/useClock';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import { counterOfferText } from '@/model/schedule/booking/clientRequestTexts';
import { bookingStatusText, HOUR_PASSED_TEXT, SESSION_CHANGED_TEXT } from '@/model/schedule/booking/requestLabels';
import {
  BOOKING_REQUEST_FILTERS,
  type BookingRequestFilter,
  filterBookingRequests,
  isRequestOutdated,
  lacksPlannedSession,
  requestMonthsNewestFirst,
  requestsAhead,
  requestsInForce,
  sortRequestsNewestFirst,
} from '@/model/schedule/booking/requestLists';
import { canWithdrawBookingRequest, isBookingRequestOpen } from '@/model/schedule/booking/requestStatus';
import { monthTitle } from '@/model/schedule/calendar/calendarDays';
import { BookingRequestSummary } from '@/people/booking/BookingRequestSummary';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowChevron } from '@/ui/controls/ListRow';
import { Select } from '@/ui/forms/Select';
import './MyRequests.css';

/**
 * Holds only while neither filter is set. Open requests further down are shown as well, so more
 * rows than this can appear.
 */
const SHOWN_WITHOUT_FILTER = 10;

interface MyRequestsProps {
  readonly data: LinkedBundle;
  readonly answers: RequestAnswers;
}

/** The client's requests with their outcomes. It opens by itself while the coach waits for his answer. */
export function MyRequests({ data, answers }: MyRequestsProps) {
  const { sessions } = data;
  // Null means that nobody has opened or folded the list yet, and only then may an offer open it.
  // Once he folds it himself the value is false, and a later offer leaves it folded.
  const [chosenOpen, setChosenOpen] = useState<boolean | null>(null);
  // The select turns its selected index back into a value through BOOKING_REQUEST_FILTERS, so the
  // options must keep the order of that array with nothing put before them.
  const [status, setStatus] = useState<BookingRequestFilter>('all');
  // An empty string stands for all months, and otherwise this is a year and month to which "-01"
  // is added to form a date for the title.
  const [month, setMonth] = useState('');
  // The order matters further down: the cut for the unfiltered view goes by place in this list, so
  // newest first is what makes it keep the latest requests.
  const listed = sortRequestsNewestFirst(data.bookingRequests.filter((one) => !isRequestOutdated(one, sessions)));
  // Once open it stays so: the answer to an offer must not fold the list away under his finger.
  if (chosenOpen === null && requestsInForce(listed, sessions).some(({ status }) => status === 'countered')) {
    // Setting state while rendering makes React render this component again at once, before its
    // children. The null check above ends it there, as the value is true on the second pass.
    setChosenOpen(true);
  }
  // Stands below all the hooks, so their order is the same with and without requests. It looks at
  // the unfiltered list: a filter that matches nothing keeps the card, or he couldn't change the
  // filter back.
  if (listed.length === 0) return null;

  // An untouched list counts as folded.
  const open = chosenOpen === true;
  // The empty month becomes null, which asks the filter for every month.
  const matching = filterBookingRequests(listed, sessions, { status, month: month || null });
  // An offer waits for his answer, however many requests have followed it.
  const shown =
    status === 'all' && !month
      ? matching.filter((request, place) => place < SHOWN_WITHOUT_FILTER || isBookingRequestOpen(request))
      : matching;
  // With 14 requests, no filter and only the twelfth still open, the first ten and the twelfth
  // show, which makes 11 rows. As 11 is less than 14, the line about the remaining ones appears
  // too. With a filter set the two lengths are equal, and that line stays away.
  return (
    <Card variant="flat-list">
      <ListRow
        aria-expanded={open}
        trailing={<RowChevron open={open} />}
        data-testid="cs-requests-toggle"
        onClick={() => setChosenOpen(!open)}
      >
        <b>
          Мои заявки{' '}
          <span className="muted" data-testid="cs-requests-count">
            · {listed.length}
          </span>
        </b>
      </ListRow>
      {open && (
        <div className="cs-requests">
          <div className="cs-request-filters" data-testid="cs-request-filters">
            <Select
              aria-label="Статус заявок"
              value={status}
              data-testid="cs-filter-status"
              onChange={({ target }) => setStatus(BOOKING_REQUEST_FILTERS[target.selectedIndex]?.value ?? 'all')}
            >
              {BOOKING_REQUEST_FILTERS.map(({ value, label }) => (
                <option key={value} value={value}>
                  {label}
                </option>
              ))}
            </Select>
            <Select
              aria-label="Месяц заявок"
              value={month}
              data-testid="cs-filter-month"
              onChange={({ target }) => setMonth(target.value)}
            >
              <option value="">Все месяцы</option>
              {requestMonthsNewestFirst(listed, sessions).map((key) => (
                <option key={key} value={key}>
                  {monthTitle(`${key}-01`)}
                </option>
              ))}
            </Select>
          </div>
          {shown.length === 0 && <p className="muted">Таких заявок нет.</p>}
          {shown.map((request) => (
            <RequestRow key={request.id} request={request} data={data} answers={answers} />
          ))}
          {shown.length < matching.length && (
            <p className="small muted" data-testid="cs-requests-more">
              Показаны {SHOWN_WITHOUT_FILTER} последних — остальные найдутся по месяцу или статусу.
            </p>
          )}
        </div>
      )}
    </Card>
  );
}

function RequestRow({ request, data, answers }: MyRequestsProps & { readonly request: BookingRequest }) {
  // The current minute is read here, so a request is judged against the clock and not just against
  // the data.
  const inVain = vainReason(request, data.sessions, useMinute());
  // False or a text. A request that is in vain makes no offer, even when its status is still
  // 'countered'. While an offer shows, its own buttons replace the plain withdraw button, so the
  // row has one set of actions.
  const offer = !inVain && request.status === 'countered' && counterOfferText(request);
  return (
    <div className="cs-request" data-testid="cs-request-row">
      <div className="row">
        <div className="grow">
          <BookingRequestSummary request={request} sessions={data.sessions} />
          <p className="cs-request__status" data-status={request.status}>
            {inVain ?? bookingStatusText(request.status)}
          </p>
        </div>
        {!offer && canWithdrawBookingRequest(request) && (
          <WithdrawButton request={request} answers={answers} testId="cs-withdraw-btn" />
        )}
      </div>
      {offer && (
        <Card variant="section" padding="sm" className="card--muted" data-testid="cs-counter-offer">
          <b>{offer}</b>
          <OfferButtons request={request} answers={answers} testIdPrefix="cs" />
        </Card>
      )}
    </div>
  );
}

/** Why an open request has nothing to wait for any more. */
function vainReason(request: BookingRequest, sessions: readonly Session[], now: Date): string | null {
  // A closed request has its outcome, and null lets the row show the ordinary status text.
  if (!isBookingRequestOpen(request)) return null;
  // Comes before the check of the hour: when the session has changed and the hour has passed as
  // well, he is told about the session.
  if (lacksPlannedSession(request, sessions)) return SESSION_CHANGED_TEXT;
  // The list helper is used on a single request: an empty result means that it no longer lies
  // ahead of now.
  return requestsAhead([request], sessions, now).length === 0 ? HOUR_PASSED_TEXT : null;
}
