import { INVITE_ALPHABET } from '@/core/linking/inviteCodes';
import { readingsOfCode } from '@/core/linking/typedCodes';

const CODE_LENGTHS = [6, 10];

/** A typed code as the server knows it; null when it can't be one. */
export function normalizePartnerCode(typed: string): string | null {
  return readingsOfCode(typed).find(isPartnerCode) ?? null;
}

function isPartnerCode(code: string): boolean {
  return CODE_LENGTHS.includes(code.length) && [...code].every((char) => INVITE_ALPHABET.includes(char));
}

export function partnerShareText(code: string): string {
  return `Мой код партнёра в Kestrova: ${code}. Введите его в «Профиль» → «Партнёр по работе» — будем видеть расписание друг друга.`;
}
