/** A call takes only so many arguments. */
const PIECE_BYTES = 32_768;

export async function blobToBase64(blob: Blob): Promise<string> {
  const bytes = new Uint8Array(await blob.arrayBuffer());
  let text = '';
  for (let start = 0; start < bytes.length; start += PIECE_BYTES) {
    // btoa takes one character per byte, so each byte becomes the character with that code, 0 to
    // 255.
    text += String.fromCharCode(...bytes.subarray(start, start + PIECE_BYTES));
  }
  return btoa(text);
}
