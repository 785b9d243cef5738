/*
 * Lets the client type in a start time of his own and tells at once whether it can be booked. The
 * field holds the chosen time, and the day object checks it during render, so the verdict follows
 * changes in the day as well. A refused time shows a reason; an accepted one shows its warnings
 * and a booking button.
 */
import { useState } from 'react';
import { addHoursToTime } from '@/core/dates/timeOfDay';
import type { BookingDay } from '@/model/client-app/bookingDay';
import type { TimeOfDay } from '@/model/records/values';
import { LATE_SLOT_LABEL } from '@/model/schedule/slots/leadTime';
import { slotCheckMessage } from '@/model/schedule/slots/requestedTime';
import { Badge } from '@/ui/controls/Badge';
import { TimeSelect } from '@/ui/forms/TimeSelect';
import { BookButton } from './BookButton';
import type { Booking } from './useBooking';
import './CustomTime.css';

interface CustomTimeProps {
  readonly day: BookingDay;
  readonly booking: Booking;
}

/** A start that is not on the coach's grid of slots. */
export function CustomTime({ day, booking }: CustomTimeProps) {
  // An empty string means that nothing is chosen, and then the check is not mounted. The field
  // returns to it after a booking attempt, whether it succeeded or not.
  const [time, setTime] = useState('');
  return (
    <div className="stack stack--tight">
      <div className="row">
        <span className="grow">Другое время:</span>
        <TimeSelect inline value={time} ariaLabel="Другое время" testId="cs-custom-time-input" onChange={setTime} />
      </div>
      {time && <CustomTimeCheck day={day} booking={booking} time={time} onDone={() => setTime('')} />}
    </div>
  );
}

function CustomTimeCheck(props: CustomTimeProps & { readonly time: TimeOfDay; readonly onDone: () => void }) {
  const { day, time } = props;
  // A time can pass the check and still be refused when its gap hint is "block". Any other hint
  // just adds a warning badge and leaves the button in place.
  const check = day.checkTime(time);
  if (!check.ok || check.gapHint === 'block') {
    return (
      <p className="error-text" role="status" data-testid="cs-custom-time-reason">
        {check.ok ? 'недоступно' : slotCheckMessage(check)}
      </p>
    );
  }
  // Worked out after the refusals, so obstacles to a weekly series appear just for a time that can
  // be booked. The end is shown once: an end past working hours takes precedence, otherwise a
  // session longer than one unit gets its own, so 18:00 with 2 units reads "до 20:00".
  const obstacles = day.seriesObstacles(time);
  return (
    <div className="row">
      <div className="grow row row--wrap" role="status">
        {obstacles && <span className="cs-custom-obstacles">{obstacles}</span>}
        {check.gapHint && <Badge variant="warning">не рекомендуется</Badge>}
        {check.late && (
          <Badge variant="warning" testId="cs-custom-time-late">
            {LATE_SLOT_LABEL}
          </Badge>
        )}
        {check.endsAfterHours && <Badge testId="cs-custom-time-ends">закончится в {check.endsAfterHours}</Badge>}
        {!check.endsAfterHours && day.units > 1 && (
          <Badge testId="cs-custom-time-until">до {addHoursToTime(time, day.units)}</Badge>
        )}
      </div>
      <BookButton {...props} late={check.late === true} testId="cs-custom-book-btn" />
    </div>
  );
}
