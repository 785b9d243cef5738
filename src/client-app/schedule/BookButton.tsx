import type { BookingDay } from '@/model/client-app/bookingDay';
import type { TimeOfDay } from '@/model/records/values';
import { Button } from '@/ui/controls/Button';
import type { Booking } from './useBooking';

interface BookButtonProps {
  readonly day: BookingDay;
  readonly time: TimeOfDay;
  /** Inside the lead time, where the coach decides whether to take it at all. */
  readonly late: boolean;
  readonly booking: Booking;
  readonly testId: string;
  /** After the attempt, successful or not. */
  readonly onDone?: () => void;
}

export function BookButton({ day, time, late, booking, testId, onDone }: BookButtonProps) {
  const inTime = booking.terms.moving ? 'Выбрать' : 'Записаться';
  const label = late ? 'Попросить' : inTime;
  return (
    <Button
      size="sm"
      variant={late ? 'secondary' : 'primary'}
      disabled={booking.busy || day.paidBlocked || day.atRequestLimit}
      data-testid={testId}
      onClick={() => booking.request(day, time).then(onDone)}
    >
      {booking.isSending(time) ? 'Отправляем…' : label}
    </Button>
  );
}
