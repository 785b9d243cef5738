import type { BookingKind, BookingStatus } from '@/model/records/schedule';

type ByKind<T> = Readonly<Record<BookingKind, T>>;

export const BOOKING_KIND_LABELS: ByKind<string> = { book: 'Запись', reschedule: 'Перенос', cancel: 'Отмена' };

export const BOOKING_KIND_ASK_TEXTS: ByKind<string> = {
  book: 'Просит записаться',
  reschedule: 'Просит перенести',
  cancel: 'Просит отменить',
};

export const BOOKING_KIND_VARIANTS: ByKind<'success' | 'warning' | 'danger'> = {
  book: 'success',
  reschedule: 'warning',
  cancel: 'danger',
};

export const BOOKING_KIND_EMOJI: ByKind<string> = { book: '🟢', reschedule: '🟡', cancel: '🔴' };

const BOOKING_STATUS_TEXTS: Readonly<Record<BookingStatus, string>> = {
  pending: 'ждёт подтверждения',
  countered: 'предложено другое время',
  accepted: 'тренер внесёт в расписание',
  confirmed: 'подтверждена',
  declined: 'отклонена',
  withdrawn: 'отозвана',
};

/** In the place of the status, when there is nothing left to move or cancel. */
export const SESSION_CHANGED_TEXT = 'тренировка изменена или удалена';

/** Of an open request whose hour came before an answer, and of an offer that comes too late. */
export const HOUR_PASSED_TEXT = 'это время уже прошло';

export function bookingStatusText(status: BookingStatus): string {
  return BOOKING_STATUS_TEXTS[status];
}
