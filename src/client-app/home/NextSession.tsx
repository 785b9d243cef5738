/*
 * Shows the client's next session as a card that opens its plan, and under it the state of his
 * request to change that session. The card draws on the session and the clock, while the status
 * looks up its request in the bundle by session id. An open request comes before a declined one,
 * and with neither nothing is drawn under the card. Answers and withdrawals run through one write
 * object, whose error appears beside the buttons.
 */
import { useClientWrite } from '@/client-app/data/useClientWrite';
import { OfferButtons, PAIR_SESSION_NOTE, WithdrawButton } from '@/client-app/requests/RequestButtons';
import { useRequestAnswers } from '@/client-app/requests/useRequestAnswers';
import type { BundleProps, ClientScreenProps } from '@/client-app/shell/places';
import { formatTimeUntil, relativeDayLabel } from '@/core/dates/dateTexts';
import { useMinute } from '@/core/dates/useClock';
import { formatSessionTimeRange } from '@/model/money/sessionUnits';
import { isPairContractSession } from '@/model/money/sharing/pairSessions';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import {
  bookingDeclinedText,
  clientRequestStatusLine,
  counterOfferText,
} from '@/model/schedule/booking/clientRequestTexts';
import { findOpenChangeRequest, lastDeclinedChangeRequest } from '@/model/schedule/booking/requestLists';
import { BookingKindBadge } from '@/people/booking/BookingRequestSummary';
import { Badge } from '@/ui/controls/Badge';
import { Card } from '@/ui/controls/Card';
import { Icon } from '@/ui/icons/Icon';
import { Callout } from '@/ui/notices/Callout';
import './NextSession.css';

interface NextSessionProps extends ClientScreenProps {
  readonly session: Session;
  readonly today: LocalDate;
}

/** The way into the next session, and what has become of his wish to move or cancel it. */
export function NextSession({ session, today, navigation, data, updateData }: NextSessionProps) {
  // Counted from the current minute, not from today, which only serves the day label. An empty
  // result drops the badge.
  const until = formatTimeUntil(session.date, session.time, useMinute());
  // The session id goes along so that the plan screen is told which session to open.
  const open = () => navigation.go('plan', { sessionId: session.id });
  return (
    <>
      <Card className="next-session--hero client-next" data-testid="client-next-session" onClick={open}>
        <span className="client-next__text">
          <span className="small muted">Следующая тренировка</span>
          <span className="client-next__when">
            {relativeDayLabel(session.date, today)},{' '}
            <span className="client-next__time">{formatSessionTimeRange(session)}</span>
          </span>
          {until && <Badge testId="client-next-until">{until}</Badge>}
        </span>
        <Icon name="chevron" />
      </Card>
      <ChangeRequestStatus session={session} data={data} updateData={updateData} />
    </>
  );
}

/**
 * The remaining props are gathered back into a bundle, because useRequestAnswers takes the data
 * and its updater together. The hooks stand above the early returns: React needs them called in
 * the same order whether or not a request exists.
 */
function ChangeRequestStatus({ session, ...bundle }: BundleProps & { readonly session: Session }) {
  const { bookingRequests, contracts, pairPackages } = bundle.data;
  const write = useClientWrite();
  // Handed the same write object that is read for its error below, so a failed answer shows up in
  // this card. A separate useClientWrite would keep its own state and the callout would miss it.
  const answers = useRequestAnswers(bundle, write);
  const request = findOpenChangeRequest(bookingRequests, session.id);

  if (!request) {
    // Looked up only when no request is open, so a new request takes the place of an earlier
    // refusal.
    const declined = lastDeclinedChangeRequest(bookingRequests, session.id);
    if (!declined) return null;
    return (
      <p className="small muted" data-testid="client-next-declined">
        <BookingKindBadge kind={declined.kind} /> {bookingDeclinedText(declined, session)}
      </p>
    );
  }

  // The status decides what he can do. A countered request shows the offer with its answer
  // buttons, a pending one shows its status line and can be withdrawn, and an open request in
  // another status would show the line alone. The pair note does not depend on the status.
  const countered = request.status === 'countered';
  return (
    <Card variant="section" padding="sm" className="card--muted">
      <p data-testid="client-change-status">
        {countered ? (
          <b>{counterOfferText(request)}</b>
        ) : (
          <>
            <BookingKindBadge kind={request.kind} /> {clientRequestStatusLine(request)}
          </>
        )}
      </p>
      {countered && <OfferButtons request={request} answers={answers} testIdPrefix="client" />}
      {request.status === 'pending' && (
        <WithdrawButton request={request} answers={answers} label="Отозвать заявку" testId="client-withdraw-btn" />
      )}
      {isPairContractSession(session, contracts, pairPackages) && (
        <p className="small muted" data-testid="client-pair-note">
          {PAIR_SESSION_NOTE}
        </p>
      )}
      {write.error && <Callout tone="danger">{write.error}</Callout>}
    </Card>
  );
}
