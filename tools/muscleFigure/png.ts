/*
 * Encodes samples as a PNG: each row is stored as its difference from the row above, then all are
 * compressed together and wrapped in chunks.
 */
import { crc32, deflateSync } from 'node:zlib';

const SIGNATURE = Buffer.from([137, 80, 78, 71, 13, 10, 26, 10]);
const FORMATS = { greyAlpha: { colourType: 4, channels: 2 }, rgb: { colourType: 2, channels: 3 } };
const FILTER_UP = 2;

/** Without a colour profile, so that a browser reads back exactly these values. */
export function encodePng(format: keyof typeof FORMATS, width: number, samples: Uint8Array): Buffer {
  const { colourType, channels } = FORMATS[format];
  const stride = width * channels;
  // The samples must fill whole rows.
  const height = samples.length / stride;
  const header = Buffer.concat([uint32(width), uint32(height), Buffer.from([8, colourType, 0, 0, 0])]);
  // The first row has nothing above it and counts from 0. Differences wrap at 256: 10 under 250 is
  // stored as 16, and 250 + 16 wraps back to 10.
  const differences = samples.map((sample, at) => sample - (samples[at - stride] ?? 0));
  const rows = Array.from({ length: height }, (_, y) => [
    Uint8Array.of(FILTER_UP),
    differences.subarray(y * stride, (y + 1) * stride),
  ]);
  const data = deflateSync(Buffer.concat(rows.flat()), { level: 9 });
  return Buffer.concat([SIGNATURE, chunk('IHDR', header), chunk('IDAT', data), chunk('IEND', Buffer.alloc(0))]);
}

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type), data]);
  // The length counts the data alone, but the checksum covers the type too.
  return Buffer.concat([uint32(data.length), body, uint32(crc32(body))]);
}

function uint32(value: number): Buffer {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32BE(value);
  return bytes;
}
