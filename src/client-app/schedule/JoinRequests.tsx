/*
 * Shows the client's requests to share somebody's session, in the day sheet and as a list under
 * the month. Requests and actions come from the joins object, and asking or withdrawing goes back
 * through it. The one piece of state here is the time window that the client edits before asking.
 * Both places use the same status text and the same withdraw button, so a request reads alike in
 * each.
 */
import { useState } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import {
  isJoinRequestActive,
  JOIN_STATUS_LABELS,
  type JoinRequest,
  joinRequestForDate,
  joinSlotTimeText,
} from '@/model/schedule/booking/joinRequests';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ListRow } from '@/ui/controls/ListRow';
import { TimeSelect } from '@/ui/forms/TimeSelect';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import type { PairJoins } from './usePairJoins';
import './JoinRequests.css';

interface JoinCardProps {
  readonly date: LocalDate;
  /** Those that he may ask to share, in order. */
  readonly times: readonly TimeOfDay[];
  readonly joins: PairJoins;
}

/** In the day's sheet: his request for this day, or the way to ask everybody who is booked within some hours. */
export function JoinCard({ date, times, joins }: JoinCardProps) {
  // An empty string means that this end is untouched, and the card then falls back to the offered
  // times.
  const [edited, setEdited] = useState({ from: '', to: '' });
  // A request for the day takes the place of the form, so the client can't ask a second time from
  // this card while one is found for the date.
  const request = joinRequestForDate(joins.requests, date);
  if (request) {
    return (
      <Card variant="muted" data-testid="cs-join-card">
        <div className="row" data-testid="cs-join-status">
          <p className="grow">Вдвоём {joinRequestText(request)}</p>
          <WithdrawJoin request={request} joins={joins} testId="cs-join-withdraw" />
        </div>
      </Card>
    );
  }

  // Untouched ends span the whole offer: with times 10:00, 11:00 and 14:00 the window starts as
  // 10:00 to 14:00. Changing one end stores both, so picking 11:00 as the start saves 11:00 to
  // 14:00, and from then on neither end follows a change in the offered times.
  const from = edited.from || times[0];
  const to = edited.to || times.at(-1);
  // The length is checked apart from the ends, because an edited window would still be filled
  // after the last offered time has gone. The other two checks narrow the types for the selects
  // and the call.
  if (times.length === 0 || !from || !to) return null;
  // Equal ends are allowed and ask about a single time; the button is off only while a join action
  // runs or when the end lies before the start.
  return (
    <Card variant="section" className="card--muted" data-testid="cs-join-card">
      <p className="small muted">
        Время занято? Попроситесь вдвоём к тому, кто уже записан. Он увидит ваше имя и ответит, потом решает тренер.
      </p>
      <div className="cs-join-window" data-testid="cs-join-window">
        <span>с</span>
        <TimeSelect
          value={from}
          ariaLabel="Вдвоём с"
          testId="cs-join-from"
          onChange={(time) => setEdited({ from: time, to })}
        />
        <span>до</span>
        <TimeSelect
          value={to}
          ariaLabel="Вдвоём до"
          testId="cs-join-to"
          onChange={(time) => setEdited({ from, to: time })}
        />
        <Button
          className="cs-join-window__ask"
          disabled={joins.busy || to < from}
          data-testid="cs-join-window-btn"
          onClick={() => joins.ask(date, from, to)}
        >
          Попроситься
        </Button>
      </div>
    </Card>
  );
}

/** Under the month: his requests for the days to come. */
export function JoinRequestList({ joins, today }: { readonly joins: PairJoins; readonly today: LocalDate }) {
  // Today's requests still count as ahead. Only withdrawn ones are hidden, so a request with any
  // other status stays in the list, with its outcome, until its date has passed.
  const requests = joins.requests.filter(({ date, status }) => date >= today && status !== 'withdrawn');
  if (requests.length === 0) return null;
  return (
    <Card variant="flat-list" data-testid="cs-join-list">
      {requests.map((request) => (
        <ListRow
          key={request.id}
          leading={<ProfileRowIcon name="clients" tone="info" size={18} />}
          trailing={<WithdrawJoin request={request} joins={joins} testId="cs-join-list-withdraw" />}
          data-testid="cs-join-list-row"
        >
          Вдвоём · {formatDayMonth(request.date)} {joinRequestText(request)}
        </ListRow>
      ))}
    </Card>
  );
}

function WithdrawJoin(props: { readonly request: JoinRequest; readonly joins: PairJoins; readonly testId: string }) {
  const { request, joins, testId } = props;
  // Callers place this button without checking the status themselves: a request that is no longer
  // active leaves just its text.
  if (!isJoinRequestActive(request)) return null;
  return (
    <Button
      variant="secondary"
      size="sm"
      disabled={joins.busy}
      data-testid={testId}
      onClick={() => joins.withdraw(request)}
    >
      Отозвать
    </Button>
  );
}

function joinRequestText(request: JoinRequest): string {
  // The label is looked up by status, so a new status needs its entry in JOIN_STATUS_LABELS.
  return `${joinSlotTimeText(request)} · ${JOIN_STATUS_LABELS[request.status]}`;
}
