import { INVITE_ALPHABET } from '@/core/linking/inviteCodes';

const CODE_LENGTHS = [6, 10];

/** A typed code as the server knows it; null when it can't be one. */
export function normalizePartnerCode(typed: string): string | null {
  const code = typed.toUpperCase().replace(/[^0-9A-Z]/g, '');
  return CODE_LENGTHS.includes(code.length) && [...code].every((char) => INVITE_ALPHABET.includes(char)) ? code : null;
}

export function partnerShareText(code: string): string {
  return `Мой код партнёра в Kestrova: ${code}. Введите его в «Профиль» → «Партнёр по работе» — будем видеть расписание друг друга.`;
}
