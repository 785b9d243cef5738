/** A client asks to train together with the client who has booked a time. That one answers, then the coach decides. */
import { compareText } from '@/core/text/compareText';
import type { LocalDate, TimeOfDay } from '@/model/records/values';

export const JOIN_STATUS_LABELS = {
  waiting: 'ждём ответа',
  agreed: 'согласились, ждёт тренера',
  confirmed: 'тренер подтвердил',
  declined: 'тренер отклонил',
  failed: 'не получилось',
  withdrawn: 'отозвана',
} as const;

export interface JoinRequest {
  readonly id: string;
  readonly date: LocalDate;
  readonly from: TimeOfDay;
  readonly to: TimeOfDay;
  readonly status: keyof typeof JOIN_STATUS_LABELS;
  readonly agreedTime: TimeOfDay | null;
}

/** A busy time that he may ask to share. */
export interface JoinableSlot {
  readonly date: LocalDate;
  readonly time: TimeOfDay;
}

/** The same question as the booked client sees it. */
export interface JoinInvite extends JoinableSlot {
  readonly id: string;
  readonly requesterName: string | null;
  readonly hours: number;
}

/** The server tells its limits only by the words of its refusal. */
const REFUSAL_TEXTS = [
  ['уже ждём ответа', 'На этот день просьба уже отправлена.'],
  ['нет подходящего времени', 'Подходящего времени уже нет: его заняли или до начала меньше 2 часов.'],
  ['уже просились', 'На это время вы уже просились — выберите другое.'],
  ['слишком много', 'Сразу можно ждать не больше 10 просьб.'],
  ['Нет доступа', 'Просьба не отправлена: тренер закрыл запись.'],
] as const;

/** Only such a request can be withdrawn. */
export function isJoinRequestActive({ status }: JoinRequest): boolean {
  return status === 'waiting' || status === 'agreed';
}

export function joinRequestForDate(requests: readonly JoinRequest[], date: LocalDate): JoinRequest | undefined {
  return requests.find(
    (request) => request.date === date && (isJoinRequestActive(request) || request.status === 'confirmed'),
  );
}

export function confirmedJoinDates(requests: readonly JoinRequest[]): ReadonlySet<LocalDate> {
  return new Set(requests.filter(({ status }) => status === 'confirmed').map(({ date }) => date));
}

export function timesOfDate(slots: readonly JoinableSlot[], date: LocalDate): TimeOfDay[] {
  return slots.flatMap((slot) => (slot.date === date ? [slot.time] : [])).sort(compareText);
}

export function firstTimeInRange(times: readonly TimeOfDay[], from: TimeOfDay, to: TimeOfDay): TimeOfDay | undefined {
  return times.find((time) => from <= time && time < to);
}

/** «в 10:00» or «10:00–12:00» */
export function joinSlotTimeText({ from, to, agreedTime }: JoinRequest): string {
  return agreedTime || from === to ? `в ${agreedTime ?? from}` : `${from}–${to}`;
}

export function joinRequestErrorText(error: unknown): string {
  const message = error instanceof Error ? error.message : '';
  const [, text] = REFUSAL_TEXTS.find(([fragment]) => message.includes(fragment)) ?? [];
  return text ?? 'Не удалось отправить просьбу — проверьте связь и попробуйте ещё раз.';
}
