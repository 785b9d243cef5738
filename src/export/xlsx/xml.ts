type Attributes = Readonly<Record<string, string | number | false | undefined>>;
type Child = string | false | undefined | readonly string[];

export const OFFICE = 'http://schemas.openxmlformats.org';
export const NAMESPACES = {
  sheet: `${OFFICE}/spreadsheetml/2006/main`,
  relationships: `${OFFICE}/officeDocument/2006/relationships`,
  drawing: `${OFFICE}/drawingml/2006/main`,
  chart: `${OFFICE}/drawingml/2006/chart`,
} as const;

/** What XML can't carry even escaped. One of these, pasted from a word processor, makes the whole file unreadable. */
const FORBIDDEN = /[^\t\n\r\u0020-\ud7ff\ue000-\ufffd\u{10000}-\u{10ffff}]/gu;

export function xmlEscape(text: string): string {
  return text
    .replace(FORBIDDEN, '')
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;');
}

/** Attributes are escaped here; children are XML already. An attribute that is undefined or false is left out. */
export function element(name: string, attributes: Attributes = {}, ...children: readonly Child[]): string {
  let head = name;
  for (const [key, value] of Object.entries(attributes)) {
    if (value !== undefined && value !== false) head += ` ${key}="${xmlEscape(String(value))}"`;
  }
  // Added up, not joined: a join copies its text, and a sheet of megabytes would be copied at every level.
  let content = '';
  for (const child of children) if (child) content += typeof child === 'string' ? child : child.join('');
  return content ? `<${head}>${content}</${name}>` : `<${head}/>`;
}

export const group = (name: string, ...children: readonly Child[]) => element(name, {}, ...children);

export const valueElement = (name: string, val: string | number) => element(name, { val });

export const textElement = (name: string, text: string | number) => group(name, xmlEscape(String(text)));

export const countedElement = (name: string, items: readonly string[]) => element(name, { count: items.length }, items);

export const xmlPart = (root: string) => `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n${root}`;
