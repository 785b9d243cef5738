/** The container of a FIT file: a header, definition and data records, and two checksums. */
import { littleEndian } from '@/export/littleEndian';

const BASE_TYPES = {
  enum: { code: 0x00, size: 1 },
  uint8: { code: 0x02, size: 1 },
  uint16: { code: 0x84, size: 2 },
  uint32: { code: 0x86, size: 4 },
  uint32z: { code: 0x8c, size: 4 },
} as const;

const HEADER_SIZE = 14;
const PROTOCOL_VERSION = 0x20;
const PROFILE_VERSION = 2132;
const DEFINITION = 0x40;
/** 31 December 1989, in seconds. */
const FIT_EPOCH = 631_065_600;

export type FitField = readonly [number: number, type: keyof typeof BASE_TYPES, value: number | undefined];

export class FitWriter {
  private readonly records: number[] = [];
  private readonly definitions = new Map<number, string>();

  message(globalNumber: number, localType: number, fields: readonly FitField[]): void {
    const layout = fields.flatMap(([number, type]) => [number, BASE_TYPES[type].size, BASE_TYPES[type].code]);
    const definition = [DEFINITION | localType, 0, 0, ...littleEndian(globalNumber, 2), fields.length, ...layout];
    if (this.definitions.get(localType) !== definition.join()) this.records.push(...definition);
    this.definitions.set(localType, definition.join());
    this.records.push(localType, ...fields.flatMap(valueBytes));
  }

  bytes(): Uint8Array<ArrayBuffer> {
    const head = [
      HEADER_SIZE,
      PROTOCOL_VERSION,
      ...littleEndian(PROFILE_VERSION, 2),
      ...littleEndian(this.records.length, 4),
      ...new TextEncoder().encode('.FIT'),
    ];
    const content = [...head, ...littleEndian(fitCrc(head), 2), ...this.records];
    return Uint8Array.from([...content, ...littleEndian(fitCrc(content), 2)]);
  }
}

export const fitTimestamp = (ms: number) => Math.round(ms / 1000) - FIT_EPOCH;

/** CRC-16/ARC. */
function fitCrc(bytes: readonly number[]): number {
  let crc = 0;
  for (const byte of bytes) {
    crc ^= byte;
    for (let bit = 0; bit < 8; bit++) crc = crc & 1 ? 0xa001 ^ (crc >>> 1) : crc >>> 1;
  }
  return crc;
}

/** All bits set means "no value", which is also better than one that does not fit and would wrap around. */
function valueBytes([, type, value]: FitField): number[] {
  const { size } = BASE_TYPES[type];
  const none = 2 ** (8 * size) - 1;
  return littleEndian(value !== undefined && value >= 0 && value < none ? Math.floor(value) : none, size);
}
