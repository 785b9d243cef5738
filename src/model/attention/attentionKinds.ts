/** In the order of the rows in the settings. */
export const ATTENTION_KIND_LABELS = {
  booking_request: 'Заявки на запись',
  client_joined: 'Новый клиент подключился',
  client_left: 'Клиент перешёл к другому тренеру',
  payment_claim: 'Клиент сообщил об оплате',
  package_purchase: 'Клиент покупает пакет',
  program_purchase: 'Клиент купил программу',
  client_workout_question: 'Вопросы в чате тренировки',
  package_expired: 'Пакет закончился',
  package_expiring: 'Пакет заканчивается',
  package_expiry_date: 'Срок пакета',
  session_without_package: 'Тренировка без пакета',
  client_debt: 'Долг клиента',
  session_today: 'Тренировка сегодня',
  client_no_show: 'Клиент не пришёл',
  client_inactive: 'Клиент неактивен',
  low_attendance: 'Низкая посещаемость',
  client_health_updated: 'Здоровье: правка клиента',
  client_body_composition_uploaded: 'Состав тела: новый анализ',
  client_body_measurement_added: 'Замеры: новый замер',
  body_composition_due: 'Состав тела: пора анализ',
} as const;

/**
 * Derived from the labels, so a kind can't exist without one, and the queue's table of detectors
 * must name it as well.
 */
export type AttentionKind = keyof typeof ATTENTION_KIND_LABELS;

export function isAttentionKind(value: unknown): value is AttentionKind {
  // Own keys only: with the operator "in", a stored "toString" would pass as a kind.
  return typeof value === 'string' && Object.hasOwn(ATTENTION_KIND_LABELS, value);
}

/**
 * Text keys keep the order they are written in. The filter removes nothing here; it only narrows
 * string to the kind type.
 */
export const ATTENTION_KINDS: readonly AttentionKind[] = Object.keys(ATTENTION_KIND_LABELS).filter(isAttentionKind);
