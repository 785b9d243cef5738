/** Servers in front of the hosted backend refuse addresses from about 8 KB on; a uuid takes 37 characters. */
export const MAX_LIST_LENGTH = 100;

/** `column=eq.value` */
export function eqFilter(column: string, value: string): string {
  return `${column}=eq.${encodeURIComponent(value)}`;
}

/** `column=in.(a,b)`, of any length: reads, patches and deletions send a long list in groups by themselves. */
export function inFilter(column: string, values: readonly string[]): string {
  return `${column}=in.(${encodeList(values)})`;
}

export function notInFilter(column: string, values: readonly string[]): string {
  return `${column}=not.in.(${encodeList(values)})`;
}

export function joinQuery(...parameters: readonly string[]): string {
  return parameters.filter(Boolean).join('&');
}

/** Queries that together select the rows of this one, none with an `in.(…)` list above the limit. */
export function splitLongLists(query: string): string[] {
  return query
    .split('&')
    .map(splitParameter)
    .reduce((heads, tails) => heads.flatMap((head) => tails.map((tail) => joinQuery(head, tail))));
}

export function inGroupsOf<Item>(size: number, items: readonly Item[]): Item[][] {
  return Array.from({ length: Math.ceil(items.length / size) }, (_, i) => items.slice(i * size, (i + 1) * size));
}

function splitParameter(parameter: string): string[] {
  const [, column, list] = parameter.match(/^([^=]+)=in\.\((.*)\)$/) ?? [];
  const values = list?.split(',') ?? [];
  if (values.length <= MAX_LIST_LENGTH) return [parameter];
  // A value that stood in two groups would bring its rows twice.
  return inGroupsOf(MAX_LIST_LENGTH, [...new Set(values)]).map((group) => `${column}=in.(${group.join()})`);
}

/** The server decodes a list before it takes it apart, so a value with the list's own punctuation needs quotes. */
function encodeList(values: readonly string[]): string {
  return values
    .map((value) => encodeURIComponent(/[,()"\\]/.test(value) ? `"${value.replace(/["\\]/g, '\\$&')}"` : value))
    .join();
}
