/*
 * Lists the booking requests chosen by the parent and lets the client answer those that the coach
 * has countered. One write object is shared with the answers hook, so its error appears once below
 * the list and not beside each request. A countered request gets a summary, its text line and the
 * offer buttons; one in another status gets the line alone.
 */
import { useClientWrite } from '@/client-app/data/useClientWrite';
import { NoticeCard } from '@/client-app/home/NoticeCard';
import { OfferButtons } from '@/client-app/requests/RequestButtons';
import { useRequestAnswers } from '@/client-app/requests/useRequestAnswers';
import type { BundleProps } from '@/client-app/shell/places';
import type { BookingRequest } from '@/model/records/schedule';
import { clientRequestLine } from '@/model/schedule/booking/clientRequestTexts';
import { BookingRequestSummary } from '@/people/booking/BookingRequestSummary';
import { Callout } from '@/ui/notices/Callout';

interface OfferedTimesNoticeProps extends BundleProps {
  readonly requests: readonly BookingRequest[];
}

/** The coach has offered another time: until the client has answered, nothing comes of his request. */
export function OfferedTimesNotice({ requests, ...bundle }: OfferedTimesNoticeProps) {
  const write = useClientWrite();
  // Gets the same write whose error is rendered below; with a write of its own, a failed answer
  // would not show here.
  const answers = useRequestAnswers(bundle, write);
  // Comes after the hooks, which must run in the same order on each render, also when the list is
  // empty.
  if (requests.length === 0) return null;
  return (
    <NoticeCard icon="calendar" tone="warning" title="Ответ на вашу заявку" testId="client-offers">
      {requests.map((request) => (
        <div key={request.id} className="stack stack--tight" data-testid="client-offer">
          {request.status === 'countered' ? (
            <>
              <BookingRequestSummary request={request} sessions={bundle.data.sessions} />
              <b>{clientRequestLine(request)}</b>
              <OfferButtons request={request} answers={answers} testIdPrefix="client-home" />
            </>
          ) : (
            <p>{clientRequestLine(request)}</p>
          )}
        </div>
      ))}
      {write.error && <Callout tone="danger">{write.error}</Callout>}
    </NoticeCard>
  );
}
