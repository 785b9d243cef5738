import { withUuidHyphens } from './uuid';

/** A new local id: the prefix tells the kind of the record, the uuid is its key in the backend. */
export function createId(prefix: string): string {
  return `${prefix}-${randomUuid()}`;
}

export function randomUuid(): string {
  // The platform's generator exists only in secure contexts; a phone on the office network has none.
  if (typeof crypto.randomUUID === 'function') return crypto.randomUUID();
  const hex = Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte, index) => {
    const marked = index === 6 ? (byte & 0x0f) | 0x40 : index === 8 ? (byte & 0x3f) | 0x80 : byte;
    return marked.toString(16).padStart(2, '0');
  }).join('');
  return withUuidHyphens(hex);
}
