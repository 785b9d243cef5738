/*
 * Draws one time of a day as a list row, with a text, a tone and the actions that fit. One
 * component handles times that are free, the client's own or closed, and goes through the cases in
 * order, so the first match wins. The other handles times taken by somebody else, where he can ask
 * to be told when it frees up or, if a start to share is given, ask to join. Both hand their
 * result to the same small layout component. No state is kept here: even the open question about
 * joining belongs to the parent.
 */
import type { ReactNode } from 'react';
import { WithdrawButton } from '@/client-app/requests/RequestButtons';
import type { BookingDay } from '@/model/client-app/bookingDay';
import { formatRubles } from '@/model/money/amounts';
import type { Money, TimeOfDay } from '@/model/records/values';
import { findOpenRequestAt } from '@/model/schedule/booking/requestLists';
import { canWithdrawBookingRequest } from '@/model/schedule/booking/requestStatus';
import type { DaySlot } from '@/model/schedule/slots/daySlots';
import { LATE_SLOT_LABEL } from '@/model/schedule/slots/leadTime';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { PairTag } from '@/ui/controls/PairTag';
import { phrase } from '@/ui/controls/Phrase';
import { BookButton } from './BookButton';
import type { ScheduleTools } from './scheduleTools';
import './SlotRow.css';

interface SlotRowProps {
  readonly slot: DaySlot;
  readonly day: BookingDay;
  readonly tools: ScheduleTools;
}

/** A time that is free, his own, or closed to everybody. */
export function SlotRow({ slot, day, tools: { data, booking, answers } }: SlotRowProps) {
  // For times with nothing to do: the row gets a text but no button.
  const closed = (text: string, testId: string) => <Slot slot={slot} tone="closed" text={text} textTestId={testId} />;
  // Stands first, so his own session is named as such even when the slot would also count as
  // closed by one of the checks below.
  if (slot.mine) return <Slot slot={slot} tone="mine" text="Ваша тренировка" textTestId="cs-slot-mine" />;
  if (slot.event) return closed('недоступно', 'cs-slot-event');
  // A slot inside the lead time is closed unless late requests are allowed; having no cutoff at
  // all counts as not allowed. When they are allowed, the slot falls through and gets its own row
  // further down.
  if (slot.leadClosed && !booking.terms.cutoff?.lateRequests) return closed('закрыто', 'cs-slot-lead-closed');
  // Only 'block' closes the time. Any other hint leaves it bookable and turns into a warning at
  // the end.
  if (slot.gapHint === 'block') return closed('недоступно', 'cs-slot-blocked');

  // Looked up before any book button is made, so a time that he has already asked for can't be
  // asked for again from this row.
  const request = findOpenRequestAt(data.bookingRequests, day.date, slot.startTime);
  if (request) {
    // Inside the lead time the row says just "отправлена", whichever kind the request is.
    const sent = request.kind === 'reschedule' ? 'заявка на перенос' : 'заявка отправлена';
    return (
      <Slot slot={slot} tone="notice" text={slot.leadClosed ? 'отправлена' : sent} textTestId="cs-slot-requested">
        {canWithdrawBookingRequest(request) && (
          <WithdrawButton request={request} answers={answers} testId="cs-day-withdraw-btn" />
        )}
      </Slot>
    );
  }

  const book = { day, time: slot.startTime, booking };
  // Concerns the further dates of a weekly series. The result is simply dropped from the joined
  // text when it is empty, and it doesn't stop him from booking.
  const obstacles = day.seriesObstacles(slot.startTime);
  // What gets this far is a late time for which requests are allowed, so the button is told that
  // it is late.
  if (slot.leadClosed) {
    return (
      <Slot
        slot={slot}
        tone="notice"
        text={[LATE_SLOT_LABEL, obstacles].filter(Boolean).join(' · ')}
        textTestId="cs-slot-late"
      >
        <BookButton {...book} late testId="cs-late-book-btn" />
      </Slot>
    );
  }
  // Hint and obstacles are joined when both exist and stand alone when only one does. With
  // neither, the join gives an empty string, so the text becomes "свободно" and the tone 'free'.
  const hint = slot.gapHint && 'не рекомендуется';
  return (
    <Slot
      slot={slot}
      tone={hint || obstacles ? 'notice' : 'free'}
      text={[hint, obstacles].filter(Boolean).join(' · ') || 'свободно'}
    >
      <BookButton {...book} late={false} testId="cs-book-btn" />
    </Slot>
  );
}

interface TakenSlotRowProps extends SlotRowProps {
  /** The start of the session in this slot that he may ask to share. */
  readonly joinTime: TimeOfDay | undefined;
  /**
   * Shown as a tag beside the offer to share; at zero the row says only that the time is taken.
   */
  readonly pairBonus: Money;
  /**
   * Held by the parent, so this row only reports that the question should open or close.
   */
  readonly confirming: boolean;
  readonly onConfirming: (open: boolean) => void;
}

/** A time that another client has: he can wait for it, or ask to share it. */
export function TakenSlotRow({ slot, day, tools, joinTime, pairBonus, confirming, onConfirming }: TakenSlotRowProps) {
  const { watches, joins } = tools;
  // Both are needed: if the time to share disappears while the question is open, the row returns
  // to its plain form.
  if (joinTime && confirming) {
    const ask = () => {
      onConfirming(false);
      // The same time is passed as both ends, which makes a window of one start. JoinCard uses the
      // same call for a wider one.
      joins.ask(day.date, joinTime, joinTime);
    };
    const question = (
      <div className="cs-slot__question stack stack--tight" data-testid="cs-join-confirm-note">
        <p className="small muted">
          Записанный увидит ваше имя и ответит, потом решает тренер. Отозвать можно, но на это время попроситься снова
          уже не получится.
        </p>
        <div className="form-row">
          <Button variant="secondary" size="sm" data-testid="cs-join-cancel" onClick={() => onConfirming(false)}>
            Нет
          </Button>
          <Button size="sm" disabled={joins.busy} data-testid="cs-join-confirm" onClick={ask}>
            Попроситься
          </Button>
        </div>
      </div>
    );
    return (
      <Slot slot={slot} tone="notice" text="попроситься вдвоём?">
        {question}
      </Slot>
    );
  }

  const watched = watches.isWatched(day.date, slot);
  // Without a time to share or a bonus this is falsy, and the text falls back to "занято". A
  // watched time shows its own text before the offer, yet the button for joining stays.
  const offer = joinTime && pairBonus > 0 && (
    <>
      занято · можно вдвоём{' '}
      <PairTag tone="green" icon="wallet" testId="cs-join-bonus">
        +{formatRubles(pairBonus)}
      </PairTag>
    </>
  );
  return (
    <Slot slot={slot} tone="closed" text={watched ? 'занято · сообщим' : offer || 'занято'}>
      {joinTime && (
        <IconButton
          className="cs-slot__toggle"
          aria-label="Попроситься вдвоём"
          disabled={joins.busy}
          data-testid="cs-join-btn"
          onClick={() => onConfirming(true)}
        >
          👥
        </IconButton>
      )}
      <IconButton
        className="cs-slot__toggle"
        aria-label={watched ? 'Не уведомлять' : 'Уведомить, если освободится'}
        aria-pressed={watched}
        disabled={joins.busy}
        data-testid={watched ? 'cs-unwatch-btn' : 'cs-watch-btn'}
        onClick={() => watches.toggle(day.date, slot)}
      >
        {watched ? '🔕' : '🔔'}
      </IconButton>
    </Slot>
  );
}

interface SlotProps {
  readonly slot: DaySlot;
  /**
   * Becomes part of the CSS class, so a new tone needs its style.
   */
  readonly tone: 'free' | 'mine' | 'notice' | 'closed';
  readonly text: ReactNode;
  readonly textTestId?: string;
  readonly children?: ReactNode;
}

/**
 * The actions come as children beside the text, which lets each case bring its own buttons or
 * none.
 */
function Slot({ slot, tone, text, textTestId, children }: SlotProps) {
  return (
    <li className={`cs-slot cs-slot--${tone}`} data-testid="cs-slot-row">
      <div className="grow">
        <p className="cs-slot__time">
          {slot.startTime}–{slot.endTime}
        </p>
        <p className="cs-slot__text" data-testid={textTestId}>
          {phrase(text)}
        </p>
      </div>
      {children}
    </li>
  );
}
