/*
 * Turns whatever a failed goal save threw into one Russian sentence with its reason, judged by the
 * fields of the error and not by its class or message.
 */
import { isFiniteNumber, isRecord } from '@/core/narrow';

/** The database's code for a row that its access rules refuse. */
const INSUFFICIENT_PRIVILEGE = '42501';

export function goalSaveErrorText(error: unknown, verb: 'сохранена' | 'убрана'): string {
  return `Цель не ${verb}: ${reasonOf(isRecord(error) ? error : {})}`;
}

function reasonOf({ status, pgCode }: Record<string, unknown>): string {
  if (status === 401 || status === 403 || pgCode === INSUFFICIENT_PRIVILEGE) {
    return 'сервер отклонил запись — нет доступа. Если карточка в архиве, цель можно только смотреть.';
  }
  // An error without a numeric status, such as the TypeError of a fetch that got no answer, counts
  // as a lost connection; so does a thrown string, which `isRecord` turns away.
  return isFiniteNumber(status)
    ? `сбой сервера (HTTP ${status}). Попробуйте ещё раз.`
    : 'нет связи с сервером. Проверьте интернет и попробуйте ещё раз.';
}
