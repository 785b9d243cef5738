import { isRecord, isText } from '@/core/narrow';

export interface Contacts {
  /** Without the "@". */
  readonly telegram: string | null;
  /** Digits only, the country code first. */
  readonly phone: string | null;
}

export interface ContactLink {
  readonly id: 'telegram' | 'call' | 'whatsapp';
  readonly label: string;
  readonly detail?: string;
  readonly url: string;
}

const TELEGRAM_USERNAME_PATTERN = /^[A-Za-z][A-Za-z0-9_]{4,31}$/;
const PHONE_DIGITS_PATTERN = /^\d{10,15}$/;
export const emptyContacts: Contacts = { telegram: null, phone: null };

/** The user name in what was typed or pasted; null when nothing was, "invalid" when it is no user name. */
export function normalizeTelegramUsername(text: string): string | null {
  const name = text
    .trim()
    .replace(/^(https?:\/\/)?(www\.)?(t|telegram)\.me\//i, '')
    .replace(/^@/, '');
  if (!name) return null;
  return TELEGRAM_USERNAME_PATTERN.test(name) ? name : 'invalid';
}

/** The digits of a number; null when nothing was typed, "invalid" when it is no number. Without a "+" it is Russian. */
export function normalizePhone(text: string): string | null {
  const typed = text.trim();
  if (!typed) return null;
  const digits = typed.replace(/\D/g, '');
  const full = typed.startsWith('+') ? digits : digits.replace(/^8?(\d{10})$/, '7$1');
  return PHONE_DIGITS_PATTERN.test(full) ? full : 'invalid';
}

/** The digits to call or write to; null when nothing was typed, or no number. */
export function reachablePhone(text: string): string | null {
  return matching(PHONE_DIGITS_PATTERN, normalizePhone(text));
}

export function formatPhone(digits: string): string {
  return `+${digits.replace(/^7(\d{3})(\d{3})(\d{2})(\d{2})$/, '7 $1 $2-$3-$4')}`;
}

export function parseContacts(value: unknown): Contacts {
  if (!isRecord(value)) return emptyContacts;
  return {
    telegram: matching(TELEGRAM_USERNAME_PATTERN, value['telegram']),
    phone: matching(PHONE_DIGITS_PATTERN, value['phone']),
  };
}

export function contactLinks({ telegram, phone }: Contacts): ContactLink[] {
  const inTelegram = { id: 'telegram', label: 'Написать в Telegram' } as const;
  const links: ContactLink[] = [];
  if (telegram) links.push({ ...inTelegram, detail: `@${telegram}`, url: `https://t.me/${telegram}` });
  if (!phone) return links;
  links.push(
    { id: 'call', label: 'Позвонить', detail: formatPhone(phone), url: `tel:+${phone}` },
    { id: 'whatsapp', label: 'Написать в WhatsApp', url: `https://wa.me/${phone}` },
  );
  if (!telegram) links.push({ ...inTelegram, url: `https://t.me/+${phone}` });
  return links;
}

function matching(pattern: RegExp, value: unknown): string | null {
  return isText(value) && pattern.test(value) ? value : null;
}
