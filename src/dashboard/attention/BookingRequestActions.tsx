/*
 * Lets the coach answer a client's booking requests from the attention card.
 * BookingRequestKindText puts the requests into words, and BookingRequestActions groups them into
 * series and draws a RequestRow for the first few groups. Each row asks reviewRequest what to warn
 * about and which answers are open, then confirms, declines or offers another time through
 * CounterOfferForm. The rows share one Saving object owned by the list, so an answer under way
 * disables the buttons of its neighbours, and a failure is told once, below the rows.
 */
import { useState } from 'react';
import { useMinute, useToday } from '@/core/dates/useClock';
import { formatDecimalComma } from '@/core/text/numbers';
import type { BookingRequest } from '@/model/records/schedule';
import { HOUR_PASSED_TEXT, SESSION_CHANGED_TEXT } from '@/model/schedule/booking/requestLabels';
import { awaitingRequestsOfClient, groupBookingSeries } from '@/model/schedule/booking/requestLists';
import {
  counterOfferWarning,
  REVIEW_SLICES,
  reviewRequest,
  suggestCounterOffer,
} from '@/model/schedule/booking/requestReview';
import { bookingRequestSummaryParts, bookingSeriesSummary } from '@/model/schedule/booking/requestSummary';
import type { Moment } from '@/model/sessions/sessionOrder';
import { byId } from '@/model/slices/sliceIndex';
import { answerFailure, useAnswering } from '@/money/decisions/useAnswering';
import { BookingRequestSummary } from '@/people/booking/BookingRequestSummary';
import { useAppActions, useAppSlices } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { PairTag } from '@/ui/controls/PairTag';
import { phrase } from '@/ui/controls/Phrase';
import { Form } from '@/ui/forms/Form';
import { FormField, FormProblem } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';
import { TimeSelect } from '@/ui/forms/TimeSelect';
import { type Saving, useSaving } from '@/ui/forms/useSaving';
import { Callout } from '@/ui/notices/Callout';
import { useToast } from '@/ui/notices/ToastProvider';
import './AttentionQueue.css';

/**
 * Counts groups, not requests: a series takes one place. With 5 groups, 3 rows are drawn and the
 * line below says that 2 more wait.
 */
const GROUPS_SHOWN = 3;
const OFFER_FAILED = 'Не удалось отправить предложение. Проверьте связь и попробуйте ещё раз.';

export function BookingRequestKindText({ clientId }: { readonly clientId: string }) {
  const { bookingRequests, sessions, clients } = useAppSlices(REVIEW_SLICES);
  // Undefined when the client is not in the store; the summary is built without it then.
  const gender = byId(clients).get(clientId)?.gender;
  const requests = awaitingRequestsOfClient(bookingRequests, clientId);
  const parts = bookingRequestSummaryParts(requests, sessions, useToday(), gender);
  // Keyed by position, since two parts may carry the same text and kind. The spans hold no state
  // of their own that a shift could mix up.
  return parts.map(({ text, kind }, index) => (
    <span key={index} data-kind={kind}>
      {phrase(text)}
    </span>
  ));
}

/** One answer at a time: while it is on its way, all buttons wait. */
export function BookingRequestActions({ clientId }: { readonly clientId: string }) {
  const { bookingRequests } = useAppSlices(REVIEW_SLICES);
  const requests = awaitingRequestsOfClient(bookingRequests, clientId);
  // Created here and not in the row, so that the error can outlive the row and the lock covers the
  // whole list.
  const answering = useSaving(answerFailure(), requests);
  // A single id, so at most one row has its form open. If that request leaves the list, the id
  // matches no row and the form goes with it.
  const [counteredId, setCounteredId] = useState<string | null>(null);
  // A group is keyed and recognised by its first request. The row below is built from first and
  // rest, which gives it a tuple that the type knows to be non-empty.
  const groups = groupBookingSeries(requests);
  if (groups.length === 0) return null;
  return (
    <div className="stack stack--tight" data-testid="booking-actions">
      {groups.slice(0, GROUPS_SHOWN).map(
        ([first, ...rest]) =>
          first && (
            <RequestRow
              key={first.id}
              request={first}
              group={[first, ...rest]}
              answering={answering}
              countering={counteredId === first.id}
              onCountering={(on) => {
                // Opening or closing a form drops the message of the previous attempt, which would
                // otherwise stand under the new one as if it belonged to it.
                answering.setError(null);
                setCounteredId(on ? first.id : null);
              }}
            />
          ),
      )}
      {groups.length > GROUPS_SHOWN && (
        <p className="small muted">И ещё {groups.length - GROUPS_SHOWN} — решите эти сначала.</p>
      )}
      {answering.error && <Callout tone="danger">{answering.error}</Callout>}
    </div>
  );
}

interface RequestRowProps {
  readonly request: BookingRequest;
  /** The request alone, or the series that it begins. */
  readonly group: readonly [BookingRequest, ...BookingRequest[]];
  /**
   * The list's own object, the same for each row. Its saving flag disables buttons here even when
   * another row is being answered.
   */
  readonly answering: Saving;
  readonly countering: boolean;
  readonly onCountering: (on: boolean) => void;
}

/**
 * Warnings do not block by themselves: whether confirming is offered comes from review.canConfirm,
 * while declining stays open in every case that is drawn.
 */
function RequestRow({ request, group, answering, countering, onCountering }: RequestRowProps) {
  const books = useAppSlices(REVIEW_SLICES);
  const { confirmBookingRequest, declineBookingRequest, counterBookingRequest } = useAppActions();
  const answer = useAnswering();
  const { showToast } = useToast();
  const isSeries = group.length > 1;
  // Passed to the review and to the warning about a counter-offer, so both are worked out anew
  // when the minute changes.
  const minute = useMinute();
  const today = useToday();
  const review = reviewRequest(group, books, minute);
  // lateHours and gapHours are later compared with null and not tested for truth, so a value of 0
  // would still print its line. The note about a passed hour gives way to the stale text when both
  // hold.
  const { stale, passed, overlap, ownSessions, pairNote, pairBonus, lateHours, gapHours } = review;
  // Another time can be offered for one pending request that asks for something other than a
  // cancellation. A series is left out because the form sends a single date and time for a single
  // request id.
  const canCounter = !stale && !isSeries && request.status === 'pending' && request.kind !== 'cancel';
  // Spread into the three answer buttons, so they are locked and released together.
  const button = { size: 'sm', disabled: answering.saving } as const;

  // Sends the ids of the whole group in one call: a series of 4 passes four arguments, a lone
  // request passes one. The promise gives a truthy value on success, which confirm relies on; the
  // decline button ignores it.
  const decideAll = (decide: (...requestIds: string[]) => Promise<void>) =>
    answering.save(() => answer(() => decide(...group.map(({ id }) => id))));

  // ownSessions comes from the render in which the button was pressed, so the toast can still name
  // the sessions after the store has changed. A failed answer shows no toast.
  async function confirm() {
    // The row is gone by then, and with it the note.
    if ((await decideAll(confirmBookingRequest)) && ownSessions)
      showToast(`Второй раз не записали: ${ownSessions}`, 'info');
  }

  // The form is drawn only while canCounter still holds, so it disappears if the request turns
  // stale while the coach is typing. Its save passes a failure text of its own in place of the
  // list's usual one.
  return (
    <div className="booking-request" data-testid="booking-request-row">
      {isSeries ? (
        <b data-testid="booking-request-series">Серия: {phrase(bookingSeriesSummary(group, today))}</b>
      ) : (
        <BookingRequestSummary request={request} sessions={books.sessions} />
      )}
      {pairNote && (
        <PairTag tone="violet" icon="clients" testId="booking-request-shared">
          {pairNote}
        </PairTag>
      )}
      {pairBonus && (
        <PairTag tone="green" icon="wallet" testId="booking-request-pair-bonus">
          {pairBonus}
        </PairTag>
      )}
      {passed && !stale && (
        <p className="booking-request__warning" data-testid="booking-request-passed">
          {HOUR_PASSED_TEXT}
        </p>
      )}
      {lateHours !== null && (
        <p className="booking-request__warning" data-testid="booking-request-late">
          поздняя заявка — до начала было меньше {lateHours} ч
        </p>
      )}
      {gapHours !== null && (
        <p className="booking-request__warning" data-testid="booking-request-window">
          оставит окно {formatDecimalComma(gapHours)} ч
        </p>
      )}
      {overlap && (
        <p className="booking-request__warning" data-testid="booking-request-overlap">
          {overlap}
        </p>
      )}
      {ownSessions && (
        <p className="booking-request__warning" data-testid="booking-request-own">
          Уже есть тренировка: {ownSessions}
          {review.canConfirm && ' — второй раз не запишем'}
        </p>
      )}
      {stale && <p className="small muted">{SESSION_CHANGED_TEXT}</p>}
      <div className="attention-card__buttons">
        {review.canConfirm && (
          <Button {...button} data-testid="booking-confirm-btn" onClick={confirm}>
            {isSeries ? `Подтвердить все ${group.length}` : 'Подтвердить'}
          </Button>
        )}
        {canCounter && (
          <Button
            {...button}
            variant="secondary"
            aria-expanded={countering}
            data-testid="booking-counter-btn"
            onClick={() => onCountering(!countering)}
          >
            Другое время
          </Button>
        )}
        <Button
          {...button}
          variant="ghost"
          data-testid="booking-decline-btn"
          onClick={() => decideAll(declineBookingRequest)}
        >
          Отклонить
        </Button>
      </div>
      {canCounter && countering && (
        <CounterOfferForm
          suggest={() => suggestCounterOffer(request, books, new Date())}
          warn={(offer) => counterOfferWarning(request, offer, books, minute)}
          disabled={answering.saving}
          onSend={({ date, time }) =>
            answering.save(
              () => answer(() => counterBookingRequest(request.id, date, time)),
              answerFailure(OFFER_FAILED),
            )
          }
        />
      )}
    </div>
  );
}

interface CounterOfferFormProps {
  /**
   * Null when there is no time to suggest.
   */
  readonly suggest: () => Moment | null;
  /**
   * Gives the text to show, or null when there is nothing to warn about.
   */
  readonly warn: (offer: Moment) => string | null;
  readonly disabled: boolean;
  /** False when it failed, which the list itself has told. */
  readonly onSend: (offer: Moment) => Promise<boolean>;
}

function CounterOfferForm({ suggest, warn, disabled, onSend }: CounterOfferFormProps) {
  // The suggestion is asked for once, when the form mounts. Later renders keep what the coach has
  // picked, even if the books change meanwhile; closing the form and opening it again asks anew.
  const [offer, setOffer] = useState(() => suggest() ?? { date: '', time: '' });
  // Worked out on each render from the current fields, but only when both are filled, so warn is
  // not called with half a moment.
  const warning = offer.date && offer.time ? warn(offer) : null;

  async function send() {
    // Turns the false of onSend into a rejection, so that Form does not take the sending for a
    // success. The message for the coach comes from the list, through answering.error, and this
    // text is not meant for the screen.
    if (!(await onSend(offer))) throw new Error('The offer was not sent');
  }

  return (
    <Form
      inline
      testId="booking-counter-form"
      submitLabel="Отправить"
      busyLabel="Отправляем…"
      submitTestId="booking-counter-send"
      submitDisabled={disabled}
      failureText=""
      onSubmit={send}
    >
      <div className="form-row">
        <FormField label="Дата">
          <TextInput
            type="date"
            value={offer.date}
            data-testid="booking-counter-date"
            onChange={({ target }) => setOffer({ ...offer, date: target.value })}
          />
        </FormField>
        <FormField label="Время">
          <TimeSelect
            value={offer.time}
            testId="booking-counter-time"
            onChange={(time) => setOffer({ ...offer, time })}
          />
        </FormField>
      </div>
      {warning && (
        <p className="booking-request__warning" data-testid="booking-counter-overlap">
          {warning}
        </p>
      )}
      <FormProblem problem={!(offer.date && offer.time) && 'Укажите дату и время предложения'} />
    </Form>
  );
}
