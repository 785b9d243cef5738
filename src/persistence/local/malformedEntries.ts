import { isRecord } from '@/core/narrow';

/** Takes out of every list of a document whatever is no record. */
export function dropMalformedEntries(value: unknown): { value: unknown; dropped: number } {
  if (!isRecord(value)) return { value, dropped: 0 };
  let dropped = 0;
  const fields = Object.entries(value).map(([name, field]) => {
    if (!Array.isArray(field)) return [name, field];
    const records = field.filter(isRecord);
    dropped += field.length - records.length;
    return [name, records];
  });
  return { value: Object.fromEntries(fields), dropped };
}
