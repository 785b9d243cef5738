/*
 * Answers two photo functions with fixed data when the picture has the size of the sample, and
 * with a 503 otherwise. Both read the request through `readSample`, which checks format, size and
 * allowance in that order. Nothing but the frame header of the picture is looked at.
 */
import { isText, listOf } from '@/core/narrow';
import { MEGABYTE } from '../http/call';
import {
  ApiError,
  type ApiRequest,
  badRequest,
  type Fields,
  readFields,
  requireCoach,
  takeDailyUse,
} from './apiRequest';

/** The application re-encodes a picture before it sends it, so a sample can only be marked by its size. */
const SAMPLE = { width: 1111, height: 777 };
/**
 * Counted under each function's own name, so the two allowances are separate.
 */
const PICTURES_A_DAY = 100;
const DATA_URL = 'data:image/jpeg;base64,';

export async function bodyCompositionPhoto(request: ApiRequest): Promise<object> {
  await readSample(request, 'body-composition-photo');
  return {
    lines: ['Вес 72.5 кг', 'Процент жира 18.4 %'],
    values: { weightKg: 72.5, fatPercent: 18.4, muscleMassKg: 33.1, measuredOn: '2026-02-03' },
  };
}

export async function notebookPhoto(request: ApiRequest): Promise<object> {
  // Asked before the body is read, so a client gets his 403 without spending a use.
  await requireCoach(request);
  const { exercises } = await readSample(request, 'notebook-photo');
  // The match is the caller's own spelling of the exercise, so `Приседания со штангой` comes back
  // unchanged; it is empty when no name fits.
  const match = listOf(exercises).find((name) => isText(name) && /присед/i.test(name)) ?? '';
  const squat = { name: 'присед', full: 'Приседания', sets: '60/8×3', match };
  return { client: '', workouts: [{ date: '12.03', title: 'Ноги', solo: false, exercises: [squat] }] };
}

async function readSample(request: ApiRequest, name: string): Promise<Fields> {
  const fields = await readFields(request.call, 8 * MEGABYTE);
  const { image } = fields;
  if (!isText(image) || !image.startsWith(DATA_URL)) throw badRequest('Нужна фотография в формате JPEG');
  const size = jpegSize(Buffer.from(image.slice(DATA_URL.length), 'base64'));
  // An unreadable picture has a null `size`; its missing width already differs, so `size.height`
  // is not reached and the answer is the same 503.
  if (size?.width !== SAMPLE.width || size.height !== SAMPLE.height) {
    throw new ApiError(503, 'SERVER_CONFIG_ERROR', 'Распознавание фото на этом сервере не подключено');
  }
  if (!(await takeDailyUse(request, name, PICTURES_A_DAY))) {
    throw new ApiError(429, 'RATE_LIMITED', 'На сегодня распознавание фото закончилось. Попробуйте завтра');
  }
  return fields;
}

/** Walks the segments up to the frame header: baseline, extended or progressive. */
function jpegSize(bytes: Buffer): typeof SAMPLE | null {
  // Starts after the two-byte start marker. A segment's length counts its own two bytes but not
  // the marker, hence the 2 added: from byte 2 a length of 4 leads to byte 8. The bound of 9 keeps
  // the width readable, and a byte other than 0xff ends the walk.
  for (let at = 2; at + 9 <= bytes.length && bytes[at] === 0xff; at += 2 + bytes.readUInt16BE(at + 2)) {
    if ([0xc0, 0xc1, 0xc2].includes(bytes.readUInt8(at + 1))) {
      return { height: bytes.readUInt16BE(at + 5), width: bytes.readUInt16BE(at + 7) };
    }
  }
  return null;
}
