import type { Gender } from '@/model/records/client';

export function joinFullName(first: string | null, last: string | null): string {
  return [first?.trim(), last?.trim()].filter(Boolean).join(' ');
}

/** The first word is the first name, all the rest the last name. */
export function splitFullName(text: string | null): { readonly firstName: string; readonly lastName: string } {
  const [firstName = '', ...rest] = wordsOf(text ?? '');
  return { firstName, lastName: rest.join(' ') };
}

/** Empty for a blank name. */
export function firstNameOf(name: string | null | undefined): string {
  return wordsOf(name ?? '')[0] ?? '';
}

/** Takes whole characters: half an emoji would be refused by the database. */
export function initialsOf(name: string): string {
  const letters = wordsOf(name)
    .slice(0, 2)
    .map(([letter]) => letter);
  return letters.join('').toUpperCase() || '?';
}

function wordsOf(text: string): string[] {
  return text.split(/\s+/).filter(Boolean);
}

/** What somebody did, from the verb in its masculine form: «оплатила», and «оплатил(а)» while the gender isn't known. */
export function didVerb(verb: string, gender: Gender | null | undefined): string {
  return verb + { male: '', female: 'а', unknown: '(а)' }[gender ?? 'unknown'];
}
