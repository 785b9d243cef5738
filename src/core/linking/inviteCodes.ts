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

/** What may be a code in a typed text or a pasted link; `isInviteCode` tells whether it is one. */
export function extractInviteCode(text: string): string {
  const fromBotLink = text.match(/[?&]startapp=j-([^&#]*)/i)?.[1];
  const lastSegment = text.trim().split(/[?#]/)[0]?.split('/').findLast(Boolean);
  const readings = readingsOfCode(fromBotLink ?? lastSegment ?? '');
  return readings.find(isInviteCode) ?? readings[0];
}

const LATIN_LOOKALIKES = new Map(Array.from('АВЕКМНРСТУХ', (letter, i) => [letter, 'ABEKMHPCTYX'.charAt(i)]));

/** A code copied by hand may hold Cyrillic letters that look the same; in «Код: …» they are only words around it. */
export function readingsOfCode(typed: string): readonly [string, string] {
  const capitals = typed.toUpperCase();
  const asLatin = capitals.replace(/[А-Я]/g, (letter) => LATIN_LOOKALIKES.get(letter) ?? '');
  return [onlyCodeCharacters(asLatin), onlyCodeCharacters(capitals)];
}

function onlyCodeCharacters(text: string): string {
  return text.replace(/[^0-9A-Z]/g, '');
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
