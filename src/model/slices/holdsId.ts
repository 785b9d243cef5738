import { remembered } from './remembered';

type Slice = readonly { readonly id: string }[];

/**
 * Whether a long slice has a record of this id, for an id that is nearly always new.
 * Reading a quarter of a million ids takes most of a frame and a set of them several; their fingerprints are
 * taken once per version of the slice and searched in no time.
 */
export function holdsId(slice: Slice, id: string): boolean {
  const prints = fingerprints(slice);
  const print = fingerprint(id);
  for (let at = prints.indexOf(print); at >= 0; at = prints.indexOf(print, at + 1)) {
    if (slice[at]?.id === id) return true;
  }
  return false;
}

const fingerprints = remembered((slice: Slice) => {
  const prints = new Uint16Array(slice.length);
  slice.forEach(({ id }, index) => {
    prints[index] = fingerprint(id);
  });
  return prints;
});

/** An id ends in random digits. */
function fingerprint(id: string): number {
  return ((id.charCodeAt(id.length - 2) << 8) ^ id.charCodeAt(id.length - 1)) & 0xffff;
}
