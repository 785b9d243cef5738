// Sheets are searched with patterns in a short notation: a blank stands for any whitespace, «…» for the rest of a word.

export const NO_LETTER_BEFORE = String.raw`(?<!\p{L})`;
export const NO_LETTER_AFTER = String.raw`(?!\p{L})`;

/** Of alternatives that begin at one place, the first listed wins. */
export function anyOf(...phrases: readonly string[]): string {
  const sources = phrases.map((phrase) => phrase.replaceAll(' ', String.raw`\s+`).replaceAll('…', String.raw`\p{L}*`));
  return `(?:${sources.join('|')})`;
}

/** Not as a part of a longer word. */
export function standalone(...phrases: readonly string[]): string {
  return NO_LETTER_BEFORE + anyOf(...phrases) + NO_LETTER_AFTER;
}

export function pattern(source: string, flags = ''): RegExp {
  return new RegExp(source, `iu${flags}`);
}

export function blanks(text: string): string {
  return ' '.repeat(text.length);
}

export function printedNumber(text: string): number {
  return Number(text.replace(',', '.'));
}
