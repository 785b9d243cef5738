import { textOrNull } from '@/core/narrow';

type UserMetadata = Readonly<Record<string, unknown>> | null;

export function readPdConsentVersion(metadata: UserMetadata): string | null {
  return textOrNull(metadata?.['pd_consent']) || null;
}

/** Versions are dates. A later one counts too: it was accepted in a newer build. */
export function hasPdConsent(metadata: UserMetadata, version: string): boolean {
  const accepted = readPdConsentVersion(metadata);
  return accepted !== null && accepted >= version;
}

export const CONSENT_NOT_SAVED = 'Не удалось сохранить согласие. Проверьте связь и попробуйте снова.';
