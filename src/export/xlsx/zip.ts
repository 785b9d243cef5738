/** A classic single-disk ZIP archive. Nothing in it depends on the clock. */
import { sumOf } from '@/core/arithmetic';
import { littleEndian } from '@/export/littleEndian';

interface ZipEntry {
  readonly name: string;
  readonly bytes: Uint8Array<ArrayBuffer>;
}

/** 1 September 2025, as MS-DOS writes it. */
const DATE = 0x5b21;
/**
 * Version 2.0 of the format, the first with deflate.
 */
const VERSION = 20;
/**
 * The flag that tells a reader to take names as UTF-8.
 */
const NAME_IS_UTF8 = 0x0800;

/**
 * The CRC-32 of each possible byte, worked out once, so that `crc32` takes one step per byte
 * instead of eight.
 */
const CRC_TABLE = Uint32Array.from({ length: 256 }, (_, n) => {
  let crc = n;
  for (let bit = 0; bit < 8; bit++) crc = crc & 1 ? 0xedb88320 ^ (crc >>> 1) : crc >>> 1;
  return crc;
});

/**
 * Each file is a header and its data; after them come the directory, which repeats the headers,
 * and the end record. `offset` is where the next header will start, so after the loop it is where
 * the directory starts.
 */
export async function writeZip(entries: readonly ZipEntry[], compress: boolean): Promise<Uint8Array<ArrayBuffer>> {
  const files: Uint8Array[] = [];
  const directory: Uint8Array[] = [];
  let offset = 0;
  for (const { name: text, bytes } of entries) {
    const name = new TextEncoder().encode(text);
    const deflated = compress && !text.endsWith('.png') ? await deflateRaw(bytes) : bytes;
    // Deflating can make a small file longer. If 10 bytes become 12, the original is kept and the
    // method is 0, stored.
    const data = deflated.length < bytes.length ? deflated : bytes;
    const method = data === bytes ? 0 : 8;
    // The fields that the header and the directory entry share, in the same order. The checksum is
    // of the original bytes, even when the data is deflated.
    const described = [
      ...u16(VERSION, NAME_IS_UTF8, method, 0, DATE),
      ...u32(crc32(bytes), data.length, bytes.length),
      ...u16(name.length, 0),
    ];
    const header = Uint8Array.of(...u32(0x04034b50), ...described, ...name);
    directory.push(
      Uint8Array.of(...u32(0x02014b50), ...u16(VERSION), ...described, ...u16(0, 0, 0), ...u32(0, offset), ...name),
    );
    files.push(header, data);
    offset += header.length + data.length;
  }
  const end = Uint8Array.of(
    ...u32(0x06054b50),
    ...u16(0, 0, entries.length, entries.length),
    ...u32(lengthOf(directory), offset),
    ...u16(0),
  );
  return joined([...files, ...directory, end]);
}

/**
 * The last shift makes the result unsigned, as `^` gives a signed number. Empty input gives 0.
 */
function crc32(bytes: Uint8Array): number {
  let crc = 0xffffffff;
  for (let at = 0; at < bytes.length; at++) crc = (CRC_TABLE[(crc ^ (bytes[at] ?? 0)) & 0xff] ?? 0) ^ (crc >>> 8);
  return (crc ^ 0xffffffff) >>> 0;
}

/** Older browsers have the stream, but not this format. */
export function canDeflate(): boolean {
  // The constructor throws for an unknown format, and naming a missing class throws too; both mean
  // no.
  try {
    return Boolean(new CompressionStream('deflate-raw'));
  } catch {
    return false;
  }
}

async function deflateRaw(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array> {
  const { writable, readable } = new CompressionStream('deflate-raw');
  const writer = writable.getWriter();
  // Reading starts along with writing. Awaiting the write first could wait forever, since the
  // stream holds writes back until someone reads.
  const [deflated] = await Promise.all([new Response(readable).arrayBuffer(), writer.write(bytes), writer.close()]);
  return new Uint8Array(deflated);
}

const u16 = (...values: number[]) => values.flatMap((value) => littleEndian(value, 2));
const u32 = (...values: number[]) => values.flatMap((value) => littleEndian(value, 4));
const lengthOf = (pieces: readonly Uint8Array[]) => sumOf(pieces, ({ length }) => length);

/**
 * Measures first and allocates once, so each piece is copied a single time.
 */
function joined(pieces: readonly Uint8Array[]): Uint8Array<ArrayBuffer> {
  const whole = new Uint8Array(lengthOf(pieces));
  let at = 0;
  for (const piece of pieces) {
    whole.set(piece, at);
    at += piece.length;
  }
  return whole;
}
