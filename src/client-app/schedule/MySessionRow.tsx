/*
 * Shows one planned session of the client in the day sheet, with the actions that its state still
 * allows. An open change request comes first and takes the place of the buttons; without one, the
 * time left before the start decides between the buttons and the text of the rule. Moving only
 * hands the session to the parent, so that a new time can be picked, while cancelling sends a
 * request at once. Neither changes the session itself.
 */
import { PAIR_SESSION_NOTE, WithdrawButton } from '@/client-app/requests/RequestButtons';
import { sessionPolicy } from '@/model/client-app/clientPolicy';
import { formatSessionTimeRange } from '@/model/money/sessionUnits';
import { isPairContractSession } from '@/model/money/sharing/pairSessions';
import type { Session } from '@/model/records/session';
import { cancellationRuleText } from '@/model/schedule/booking/clientRequestTexts';
import { canChangeBeforeStart } from '@/model/schedule/booking/newRequests';
import { findOpenChangeRequest } from '@/model/schedule/booking/requestLists';
import { canWithdrawBookingRequest } from '@/model/schedule/booking/requestStatus';
import { hasStartPassed } from '@/model/schedule/slots/leadTime';
import { BookingKindBadge } from '@/people/booking/BookingRequestSummary';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import type { ScheduleTools } from './scheduleTools';

interface MySessionRowProps {
  readonly session: Session;
  readonly tools: ScheduleTools;
  readonly onMove: (session: Session) => void;
}

/** A planned session of the client, with what he may still ask about it. */
export function MySessionRow({ session, tools: { data, booking, answers }, onMove }: MySessionRowProps) {
  const { now, today, nowTime } = booking.terms;
  // The window is looked up for this very session, so two sessions of the same client may follow
  // different rules.
  const { cancellationWindowHours } = sessionPolicy(session, data);
  // Found by the session's id, so a request about another session of the same day doesn't block
  // this one.
  const request = findOpenChangeRequest(data.bookingRequests, session.id);
  const canChange = canChangeBeforeStart(cancellationWindowHours, session.date, session.time, now);
  // Shared by both buttons, which are thus switched off together while a request is being sent.
  // The const assertion keeps the literal types that the button's props expect.
  const action = { variant: 'secondary', size: 'sm', disabled: booking.busy } as const;
  // With a request open, only its badge and perhaps a withdraw button show. Without one, a session
  // that can still change gets the two buttons, unless the client is archived. One that is too
  // close gets the rule, and once its start has passed the rule goes too, as there is nothing left
  // to explain.
  return (
    <Card variant="section" className="next-session--hero" data-testid="cs-my-session-row">
      <h3>Ваша тренировка · {formatSessionTimeRange(session)}</h3>
      {request && (
        <div className="row">
          <p className="grow small">
            <BookingKindBadge kind={request.kind} /> заявка отправлена
          </p>
          {canWithdrawBookingRequest(request) && (
            <WithdrawButton request={request} answers={answers} testId="cs-day-withdraw-btn" />
          )}
        </div>
      )}
      {!request && canChange && data.client.status !== 'archived' && (
        <div className="form-row">
          <Button {...action} data-testid="cs-reschedule-btn" onClick={() => onMove(session)}>
            Перенести
          </Button>
          <Button {...action} data-testid="cs-cancel-btn" onClick={() => booking.cancel(session)}>
            Отменить
          </Button>
        </div>
      )}
      {isPairContractSession(session, data.contracts, data.pairPackages) && (
        <p className="small muted" data-testid="cs-pair-note">
          {PAIR_SESSION_NOTE}
        </p>
      )}
      {!request && !canChange && !hasStartPassed(session.date, session.time, today, nowTime) && (
        <p className="small muted" data-testid="cs-window-rule">
          {cancellationRuleText(cancellationWindowHours)}
        </p>
      )}
    </Card>
  );
}
