/*
 * Builds the body of a day's booking sheet: length and weekly repeat, hints about why booking is
 * closed, the list of slots and a field for another time. The day object brings the slots and
 * limits, and the shared tools bring the actions and their state. Slots taken by someone else get
 * a different row, which can offer to share the time. While a session is being moved, the length
 * and repeat controls are hidden.
 */
import { useState } from 'react';
import type { BookingDay } from '@/model/client-app/bookingDay';
import { getPairBonusSettings, pairBonusForSession } from '@/model/money/bonus/pairBonusTerms';
import type { TimeOfDay } from '@/model/records/values';
import { noPrepaidUnitsText, REQUEST_LIMIT_TEXT } from '@/model/schedule/booking/clientRequestTexts';
import { firstTimeInRange, joinRequestForDate } from '@/model/schedule/booking/joinRequests';
import type { DaySlot } from '@/model/schedule/slots/daySlots';
import { LATE_SLOT_LABEL, leadClosedText } from '@/model/schedule/slots/leadTime';
import { phrase } from '@/ui/controls/Phrase';
import { SessionDurationChips } from '@/ui/forms/SessionDurationChips';
import { Callout } from '@/ui/notices/Callout';
import { CustomTime } from './CustomTime';
import { SlotRow, TakenSlotRow } from './SlotRow';
import type { ScheduleTools } from './scheduleTools';
import { WeeklyRepeat } from './WeeklyRepeat';

interface BookingCardProps {
  readonly day: BookingDay;
  /** The times of this day that he may ask to share. */
  readonly joinTimes: readonly TimeOfDay[];
  readonly tools: ScheduleTools;
}

/** The times of a day, and how long and how often he wants to train. */
export function BookingCard({ day, joinTimes, tools }: BookingCardProps) {
  const { data, booking, watches, joins } = tools;
  const { moving, cutoff } = booking.terms;
  // Holds the start time of the row whose confirmation is open, so at most one start time is
  // confirming. Opening 12:00 while 10:00 is open replaces the value and closes 10:00; closing a
  // row sets null.
  const [confirming, setConfirming] = useState<TimeOfDay | null>(null);
  // An active contract is needed here, but a pair package counts whatever its state, since just
  // the length of the list is checked.
  const deducts = data.pairPackages.length > 0 || data.contracts.some(({ status }) => status === 'active');
  const pairBonus = pairBonusForSession(data.client, data.contracts, getPairBonusSettings(data.regulation));
  // While one that he has bought waits for the coach, «Баланс» sells no other.
  const purchaseWaits = data.packagePurchases.some(({ status }) => status === 'pending');
  // A request to share that already exists for this date takes away the offer for the whole day,
  // not for its own slot alone. The legend below then drops its part about training together as
  // well.
  const offeredTimes = joinRequestForDate(joins.requests, day.date) ? [] : joinTimes;

  // The key includes whether the slot is his own, so a slot that becomes his, or stops being his,
  // is mounted as a new row even when its times stay the same.
  function rowOf(slot: DaySlot) {
    const key = `${slot.startTime}-${slot.endTime}-${slot.mine}`;
    if (!isTakenByOther(slot)) return <SlotRow key={key} slot={slot} day={day} tools={tools} />;
    return (
      <TakenSlotRow
        key={key}
        slot={slot}
        day={day}
        tools={tools}
        joinTime={firstTimeInRange(offeredTimes, slot.startTime, slot.endTime)}
        pairBonus={pairBonus}
        confirming={confirming === slot.startTime}
        onConfirming={(open) => setConfirming(open ? slot.startTime : null)}
      />
    );
  }

  // The hint about prepaid sessions mentions buying just when the shop has a variant and no
  // purchase is pending. The lead-time legend needs both a cutoff and at least one slot closed by
  // it, and its wording depends on whether late requests are accepted.
  return (
    <>
      {!moving && (
        <>
          <SessionDurationChips
            value={booking.choice.duration}
            deducts={deducts}
            testId="cs-duration"
            onChange={(duration) => booking.choose({ duration })}
          />
          <WeeklyRepeat day={day} booking={booking} seriesBusy={tools.seriesBusy} />
        </>
      )}
      {day.paidBlocked && (
        <Callout tone="warning" testId="cs-unpaid-hint">
          {noPrepaidUnitsText(data.shop.variants.length > 0 && !purchaseWaits)}
        </Callout>
      )}
      {day.atRequestLimit && (
        <Callout tone="warning" testId="cs-limit-hint">
          {REQUEST_LIMIT_TEXT}
        </Callout>
      )}
      {day.slots.some(isTakenByOther) && (
        <p className="small muted" data-testid="cs-slot-legend">
          {phrase(
            `🔔 — сообщим, если время освободится${offeredTimes.length > 0 ? ' · 👥 — попроситься вдвоём к тому, кто записан' : ''}`,
          )}
        </p>
      )}
      {cutoff && day.slots.some(({ leadClosed }) => leadClosed) && (
        <p className="small muted" data-testid="cs-lead-legend">
          {cutoff.lateRequests
            ? `${LATE_SLOT_LABEL} — меньше ${cutoff.hours} ч до начала, решит тренер`
            : leadClosedText(cutoff.hours)}
        </p>
      )}
      {day.slots.length === 0 ? (
        <p className="muted">В этот день свободного времени нет.</p>
      ) : (
        <ul className="cs-slots">{day.slots.map(rowOf)}</ul>
      )}
      {watches.needsTelegram && (
        <Callout icon="bell" testId="cs-watch-telegram-hint">
          Сообщение об освободившемся времени приходит в Telegram — включите уведомления в «Профиле» → «Настройки».
        </Callout>
      )}
      <CustomTime day={day} booking={booking} />
    </>
  );
}

/**
 * Busy alone is not enough: his own sessions and events are busy too, but there is no other client
 * to wait for or join, so they get the ordinary row.
 */
function isTakenByOther({ status, mine, event }: DaySlot): boolean {
  return status === 'busy' && !mine && !event;
}
