/*
 * Turns what the client picks into booking requests and sends them to the coach. The hook keeps
 * the choices for a series and the id of a session being moved, and derives the terms from these,
 * the data and the clock. Booking, moving and cancelling all end in one send function, which
 * stores the requests, then tells the coach and then updates the local data. The write object is
 * passed in and supplies the busy state and the key of what is being sent.
 */
import { useState } from 'react';
import { closedFailure } from '@/client-app/data/closedFailure';
import { type ClientWrite, useTellCoach } from '@/client-app/data/useClientWrite';
import type { BundleProps } from '@/client-app/shell/places';
import { nowInstant } from '@/core/dates/instant';
import { useMinute } from '@/core/dates/useClock';
import { createId } from '@/core/ids/createId';
import { sendOnce } from '@/core/rest/sendOnce';
import {
  type BookingChoice,
  type BookingDay,
  type BookingTerms,
  bookingTerms,
  FIRST_BOOKING_CHOICE,
} from '@/model/client-app/bookingDay';
import { durationHoursPatch } from '@/model/money/sessionUnits';
import { bookingRequestNoticeLine, seriesRequestNoticeLine } from '@/model/notices/requestNotices';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { TimeOfDay } from '@/model/records/values';
import {
  bookingSeriesRequests,
  lateRequestHours,
  type NewRequestFields,
  newBookingRequest,
} from '@/model/schedule/booking/newRequests';
import { putFirst } from '@/model/slices/listEdits';
import { insertBookingRequests } from '@/persistence/client/myBookings';

/** Asking the coach for a time. Nothing here writes a session: he decides. */
export interface Booking {
  readonly terms: BookingTerms;
  readonly choice: BookingChoice;
  readonly busy: boolean;
  choose(change: Partial<BookingChoice>): void;
  /** While a session is being moved, a time that he picks is its new time. Null ends that. */
  move(session: Session | null): void;
  /**
   * Lets one button out of many show progress, as requests for a time are sent under that time as
   * their key.
   */
  isSending(time: TimeOfDay): boolean;
  request(day: BookingDay, time: TimeOfDay): Promise<unknown>;
  cancel(session: Session): void;
}

export function useBooking({ data, updateData }: BundleProps, write: ClientWrite): Booking {
  const tellCoach = useTellCoach(data.coachUserId);
  const [choice, setChoice] = useState(FIRST_BOOKING_CHOICE);
  // Only the id is kept. The session is looked up again on each render, so the terms see its
  // current date and time, and the move ends by itself once it is no longer planned.
  const [movingId, setMovingId] = useState<string | null>(null);
  // The coach may cancel the session while its new time is being chosen.
  const moving = data.sessions.find(({ id, status }) => id === movingId && status === 'planned') ?? null;
  const terms = bookingTerms(data, useMinute(), moving);
  // Merges into the latest state, so two changes made in a row don't overwrite each other.
  const choose = (change: Partial<BookingChoice>) => setChoice((now) => ({ ...now, ...change }));

  function send(key: string, drafts: readonly BookingRequest[], noticeLine: string) {
    // Picks the wording of the failure and, after success, whether the repeat is switched off.
    const isSeries = drafts.length > 1;
    return write.run({
      key,
      failureText: closedFailure(
        `Не удалось отправить ${isSeries ? 'серию' : 'заявку'}. Проверьте связь и попробуйте ещё раз.`,
        `${isSeries ? 'Серия' : 'Заявка'} не отправлена: тренер закрыл запись или изменил расписание.`,
      ),
      // The order matters: the insert is awaited first, so if it fails the coach gets no notice
      // and no request appears in the list. The move and the repeat end only after that, which
      // leaves the client's choices in place for another try.
      async send(session) {
        await sendOnce(drafts, data.bookingRequests, async (requests) => {
          await insertBookingRequests(requests, data.coachUserId, session);
          tellCoach(noticeLine);
          updateData((now) => ({ ...now, bookingRequests: putFirst(now.bookingRequests, requests) }));
        });
        setMovingId(null);
        // Weekdays and weeks stay in the choice; only the repeat is switched off, so the next time
        // he picks is a single booking.
        if (isSeries) choose({ repeat: false });
      },
    });
  }

  // The shared path for one request, be it a booking, a move or a cancellation. The notice line is
  // given the hours for a late request, worked out from the cutoff in the terms.
  function sendOne(key: string, fields: NewRequestFields) {
    const request = newBookingRequest(data.client.id, fields, createId('br'), nowInstant());
    return send(
      key,
      [request],
      bookingRequestNoticeLine(request, data.sessions, lateRequestHours(request, terms.cutoff)),
    );
  }

  return {
    terms,
    choice,
    busy: write.busy,
    choose,
    // Null clears the id, which ends the move without sending anything.
    move: (session) => setMovingId(session?.id ?? null),
    isSending: (time) => write.busyKey === time,
    request({ date, units, seriesDates }, time) {
      const asked = { time, ...durationHoursPatch(units) };
      // A series with just one date goes out as an ordinary request. Only that path looks at the
      // session being moved.
      if (seriesDates.length > 1) {
        // The id comes from a callback, so every request of the series can get its own, while all
        // share one creation time.
        const series = bookingSeriesRequests(data.client.id, asked, seriesDates, () => createId('br'), nowInstant());
        return send(time, series, seriesRequestNoticeLine(series));
      }
      return sendOne(time, {
        ...asked,
        date,
        kind: moving ? 'reschedule' : 'book',
        targetSessionId: moving?.id ?? null,
      });
    },
    // The session id in the key keeps it apart from the times, so no slot button shows progress
    // during a cancellation. Date and time are null, as the target session says it all.
    cancel: ({ id }) => sendOne(`cancel-${id}`, { kind: 'cancel', date: null, time: null, targetSessionId: id }),
  };
}
