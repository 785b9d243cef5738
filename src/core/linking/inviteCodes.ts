/** The codes by which a person comes to a coach: a coach's invite ("j") and a client's link for friends ("f"). */
import { TELEGRAM_BOT_LINK } from '@/core/telegram/telegramLinks';

/** No I, L, O or U: nothing that is misread when a code is dictated or copied by hand. */
export const INVITE_ALPHABET = '0123456789ABCDEFGHJKMNPQRSTVWXYZ';
const INVITE_CODE_LENGTH = 10;

type CodeLetter = 'j' | 'f';

export function isInviteCode(text: string): boolean {
  return text.length === INVITE_CODE_LENGTH && [...text].every((char) => INVITE_ALPHABET.includes(char));
}

export function generateInviteCode(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(INVITE_CODE_LENGTH));
  return Array.from(bytes, (byte) => INVITE_ALPHABET.charAt(byte % INVITE_ALPHABET.length)).join('');
}

export function parseClientInviteStart(startParam: string | null, path: string): string | null {
  return codeOfStart('j', startParam, path);
}

export function parseFriendInviteStart(startParam: string | null, path: string): string | null {
  return codeOfStart('f', startParam, path);
}

export function clientInviteLink(code: string): string {
  return botLink('j', code);
}

export function friendInviteLink(code: string): string {
  return botLink('f', code);
}

function codeOfStart(letter: CodeLetter, startParam: string | null, path: string): string | null {
  const candidate = startParam?.startsWith(`${letter}-`)
    ? startParam.slice(2)
    : path.match(new RegExp(`^/${letter}/([^/]+)/?$`))?.[1];
  const code = candidate?.toUpperCase() ?? '';
  return isInviteCode(code) ? code : null;
}

function botLink(letter: CodeLetter, code: string): string {
  return `${TELEGRAM_BOT_LINK}?startapp=${letter}-${code}&mode=fullscreen`;
}
