/*
 * Answers an uploaded recording with text taken from a marker inside the file or, without one,
 * from the settings. The daily use is taken last, so a recording refused earlier does not count
 * against the day.
 */
import { MEGABYTE } from '../http/call';
import { ApiError, type ApiRequest, readFields, takeDailyUse } from './apiRequest';

const MOST_AUDIO = 24 * MEGABYTE;
const PHRASES_A_DAY = 300;

export async function transcribe(request: ApiRequest): Promise<{ text: string; requestId: string }> {
  const tooLarge = new ApiError(413, 'FILE_TOO_LARGE', 'Запись слишком длинная');
  // The body may be 2 MB larger than the audio, so a 25 MB file can pass here and is refused by
  // its own size below.
  const { audio } = await readFields(request.call, MOST_AUDIO + 2 * MEGABYTE, tooLarge);
  if (!(audio instanceof File) || audio.size === 0) throw new ApiError(400, 'EMPTY_AUDIO', 'Запись пустая');
  if (audio.size > MOST_AUDIO) throw tooLarge;
  // A marker with nothing after it gives an empty string, which ?? keeps; the settings step in
  // just when the marker is absent.
  const text = /KESTROVA-SAMPLE:(.*)/.exec(await audio.text())?.[1] ?? request.backend.settings.transcript;
  if (text === undefined) throw new ApiError(404, 'NOT_FOUND', 'Распознавание речи на этом сервере не подключено');
  if (!(await takeDailyUse(request, 'transcribe', PHRASES_A_DAY))) {
    throw new ApiError(429, 'VOICE_LIMIT', 'На сегодня голосовые команды закончились. Попробуйте завтра');
  }
  return { text: text.trim(), requestId: request.requestId };
}
