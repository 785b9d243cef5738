const MOST_NAMES = 3;

/** For one sentence, which dozens of names would burst: past the first few they are only counted. */
export function listOfNames(names: readonly string[]): string {
  const last = names.length > MOST_NAMES ? `ещё ${names.length - MOST_NAMES}` : names.at(-1);
  return [names.slice(0, Math.min(MOST_NAMES, names.length - 1)).join(', '), last].filter(Boolean).join(' и ');
}
