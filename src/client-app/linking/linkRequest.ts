/*
 * Builds the request for joining a coach and words its failures for the screen.
 */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { LinkingError, type LinkRequest } from '@/core/linking/linkingCalls';
import { paletteColorFor } from '@/model/clients/avatarColor';
import { initialsOf } from '@/model/profile/personName';

export const SHARING_CONSENT_TEXT = 'Разрешаю тренеру видеть мои тренировки, оплаты и заметки о занятиях.';

/** Made only after the person has ticked his consent. */
export function linkRequest(code: string, typedName: string, sessionRef: AuthSessionRef): LinkRequest {
  // Trimmed first, so name, initials and colour all come from the same text: " Анна " counts as
  // "Анна".
  const name = typedName.trim();
  // Read from the ref at the moment of sending, not when the form was drawn.
  const { accessToken } = sessionRef.current;
  return { code, name, initials: initialsOf(name), color: paletteColorFor(name), consent: true, accessToken };
}

export function linkFailureText(error: unknown, fallback: string): string {
  return error instanceof LinkingError ? error.message : fallback;
}
