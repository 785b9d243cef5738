/*
 * Joins the clause codes with their texts into one catalogue and lays that catalogue out in a
 * requested order. The texts are a record keyed by code: `satisfies` makes the compiler demand an
 * entry for each code and refuse an unknown one, while `as const` keeps the literal types. The
 * catalogue's order comes from `CLAUSE_CODES`, so moving an entry within the record changes
 * nothing. `orderedClauseCatalogue` cleans the given codes first and sorts by them afterwards.
 */
import { CLAUSE_CODES, type ClauseCode, normalizeRegulationClauses } from './clauseCodes';

/** `icon` is a name of the icon set. */
const CLAUSE_TEXTS = {
  client_lateness: {
    icon: 'hourglass',
    short: 'Опоздал — тренировка короче',
    title: 'Опоздание клиента',
    description: 'Время тренировки сокращается на время опоздания.',
  },
  no_show: {
    icon: 'userX',
    short: 'Не пришёл — занятие списано',
    title: 'Неявка без предупреждения',
    description: 'Занятие списывается всегда, без исключений.',
  },
  trainer_unavailable: {
    icon: 'calendarMove',
    short: 'Перенос тренером — без потерь',
    title: 'Перенос по вине тренера',
    description:
      'Если тренер опаздывает, не может провести тренировку или сам её переносит — занятие не теряется. Это не считается отменой и не зависит от окна бесплатной отмены.',
  },
  client_pause: {
    icon: 'pause',
    short: 'Пауза пакета',
    title: 'Пауза пакета',
    description: 'Тренер может поставить пакет клиента на паузу — клиент сам не может.',
  },
  coach_leave_extends_expiry: {
    icon: 'plane',
    short: 'Отпуск тренера продлевает пакет',
    title: 'Отпуск или больничный тренера',
    description: 'Продлевает срок действия пакетов клиентов на время отсутствия тренера.',
  },
  package_expiry_grace: {
    icon: 'calendarClock',
    short: 'Отсрочка конца пакета',
    title: 'Истечение срока пакета',
    description: 'При истечении срока с неиспользованными занятиями — уведомление тренеру с возможностью продлить.',
  },
  refund_on_termination_client: {
    icon: 'refund',
    short: 'Возврат денег за остаток',
    title: 'Возврат при прекращении занятий',
    description:
      'Кто бы ни прекратил занятия — клиент или тренер, — неиспользованные занятия возвращаются деньгами. Проведённые занятия пакета считаются по цене разового занятия или по цене пакета — как выбрал тренер.',
  },
  overdue_payment_notify: {
    icon: 'cardAlert',
    short: 'Напомнить о долге',
    title: 'Просрочка оплаты',
    description: 'Тренировки продолжаются, приложение уведомляет тренера.',
  },
  booking_adjacency: {
    icon: 'slotsAdjacent',
    short: 'Запись встык, без окон',
    title: 'Запись без маленьких окон',
    description:
      'Клиент записывается встык к занятому времени или так, чтобы в оставшееся окно поместилось ещё занятие. Время, оставляющее окно короче занятия, помечается «не рекомендуется» или закрывается. Если тренер ограничил большие окна — так же и время дальше выбранного числа часов от ближайшей тренировки дня.',
  },
  prepaid_booking: {
    icon: 'cardCheck',
    short: 'Запись только с пакетом',
    title: 'Запись, пока в пакете есть занятия',
    description:
      'Клиент записывается сам, только если на новую тренировку хватает занятий в пакете — с учётом уже запланированных. Иначе списать за позднюю отмену или неявку будет не с чего.',
  },
  booking_lead_time: {
    icon: 'clock',
    short: 'Запись заранее',
    title: 'Запись заранее',
    description:
      'Записаться или перенести тренировку можно не позже чем за указанное время до её начала — тренер успевает узнать о записи заранее. Позже — запись закрыта или, если тренер так решил, уходит ему заявкой на решение.',
  },
} as const satisfies Record<ClauseCode, object>;

/**
 * Built once, when the module loads, and shared by its importers, so it must not be sorted or
 * changed in place.
 */
export const REGULATION_CLAUSES = CLAUSE_CODES.map((code) => ({ code, ...CLAUSE_TEXTS[code] }));

export type RegulationClause = (typeof REGULATION_CLAUSES)[number];

/** The whole catalogue: first the named clauses in the given order, then the others. */
export function orderedClauseCatalogue(codes: readonly unknown[]): RegulationClause[] {
  // Cleaning comes before the sort, so that places are counted among real clauses only:
  // ['booking_lead_time', 'gone', 'client_lateness'] leaves two codes, with the places 0 and 1.
  const named = normalizeRegulationClauses(codes);
  // Clauses that aren't named share the place after the last named one, 2 in that example. The
  // bare -1 of a failed `indexOf` would put them first.
  const place = ({ code }: RegulationClause) => (named.includes(code) ? named.indexOf(code) : named.length);
  // The sort is stable, so clauses with the same place keep the catalogue's order among
  // themselves. `toSorted` returns a new array, where `sort` would reorder the shared one.
  return REGULATION_CLAUSES.toSorted((a, b) => place(a) - place(b));
}
