/*
 * Turns errors from saving and removing into Russian sentences for the user. Both texts rest on
 * ownMessageOf, which drops a closing full stop so that the message can be built into a longer
 * sentence, and gives null when a general text has to stand in.
 */
import { isForbidden } from '@/core/rest/failureKinds';
import { UpdateNotConfirmedError } from '@/core/rest/restErrors';

/** The words of an error, unless they are the browser's own about the network, which are English. */
export function ownMessageOf(error: unknown): string | null {
  // Browsers report a failed fetch as a TypeError, hence its exclusion.
  return error instanceof Error && !(error instanceof TypeError) ? error.message.replace(/\.$/, '') || null : null;
}

export function saveFailureText(error: unknown, what: 'анализ' | 'замер'): string {
  if (error instanceof UpdateNotConfirmedError)
    return `Клиент только что удалил этот ${what}: изменить его уже нельзя.`;
  // Returns before the advice to try again, which wouldn't help here.
  if (isForbidden(error)) return `Сохранить ${what} нельзя: карточка в архиве, или доступ к ней закрыт.`;
  const reason = ownMessageOf(error) ?? `Не удалось сохранить ${what}`;
  return `${reason}. Проверьте интернет и нажмите «Сохранить ${what}» ещё раз — введённое на месте.`;
}

export function removalFailureText(error: unknown, what: 'Анализ' | 'Замер'): string {
  const reason = ownMessageOf(error);
  return reason ? `${what} не удалён: ${reason}` : `${what} не удалён. Проверьте интернет и попробуйте ещё раз.`;
}
