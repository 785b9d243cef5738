import { isInviteCode } from './inviteCodes';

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
