/*
 * Sends a recording to the server and returns the recognised text. Token and size are checked
 * first, so a recording that cannot be accepted costs no upload; then the form goes through
 * `callVoiceFunction` by the description in `TRANSCRIBE`. The answer is read leniently: only the
 * text and the request id are required.
 */
import { isFiniteNumber, isKeyOf, isText } from '@/core/narrow';
import {
  callVoiceFunction,
  type DeviceErrorCode,
  INVALID_RESPONSE_TEXT,
  SIGN_IN_TEXT,
  VoiceApiError,
  type VoiceFunction,
} from './voiceRequest';

const TRANSCRIBE_TIMEOUT_MS = 35_000;
/**
 * 25,165,824 bytes. A recording of exactly this size still passes, since only a larger one is
 * refused.
 */
const MAX_AUDIO_BYTES = 24 * 1024 * 1024;

/**
 * Server codes on the left, the codes callers see on the right. NOT_FOUND and
 * VOICE_LIMIT_UNAVAILABLE meet in VOICE_UNAVAILABLE, so a caller handles both alike. A new value
 * here widens `TranscriptionErrorCode` by itself.
 */
const CODES_BY_SERVER_CODE = {
  UNAUTHORIZED: 'UNAUTHORIZED',
  EMPTY_AUDIO: 'EMPTY_BLOB',
  FILE_TOO_LARGE: 'FILE_TOO_LARGE',
  TIMEOUT: 'TIMEOUT',
  INVALID_STT_RESPONSE: 'INVALID_RESPONSE',
  AUTH_UNAVAILABLE: 'AUTH_UNAVAILABLE',
  QUOTA_EXCEEDED: 'QUOTA_EXCEEDED',
  STT_FAILED: 'STT_FAILED',
  STT_NETWORK_ERROR: 'STT_FAILED',
  STT_AUTH_ERROR: 'STT_FAILED',
  SERVER_CONFIG_ERROR: 'STT_FAILED',
  VOICE_LIMIT: 'VOICE_LIMIT',
  VOICE_LIMIT_UNAVAILABLE: 'VOICE_UNAVAILABLE',
  NOT_FOUND: 'VOICE_UNAVAILABLE',
} as const;

export type TranscriptionErrorCode =
  DeviceErrorCode | (typeof CODES_BY_SERVER_CODE)[keyof typeof CODES_BY_SERVER_CODE] | 'SERVER_ERROR';

export class TranscriptionApiError extends VoiceApiError<TranscriptionErrorCode> {
  override readonly name = 'TranscriptionApiError';
}

export interface TranscriptionResult {
  readonly text: string;
  readonly language: string;
  /**
   * Null when the server gave no finite number.
   */
  readonly durationMs: number | null;
  readonly requestId: string;
}

const TRANSCRIBE: VoiceFunction<TranscriptionErrorCode> = {
  path: '/api/transcribe',
  timeoutMs: TRANSCRIBE_TIMEOUT_MS,
  networkText: 'Ошибка сети при отправке аудио',
  refusedText: 'Ошибка распознавания',
  codeOf: mapTranscriptionErrorCode,
  Failure: TranscriptionApiError,
};

export async function transcribeAudio(
  audio: Blob,
  mimeType: string,
  accessToken: string | undefined,
  signal?: AbortSignal,
  baseUrl = '',
): Promise<TranscriptionResult> {
  if (!accessToken) throw new TranscriptionApiError('UNAUTHORIZED', SIGN_IN_TEXT);
  if (audio.size === 0)
    throw new TranscriptionApiError('EMPTY_BLOB', 'Аудиофайл пустой — нет данных для распознавания');
  if (audio.size > MAX_AUDIO_BYTES) throw new TranscriptionApiError('FILE_TOO_LARGE', 'Аудиофайл слишком большой');

  const body = new FormData();
  // The extension follows the type: 'audio/webm;codecs=opus' gives audio.webm, and a type without
  // 'webm' gives audio.mp4. The file itself keeps the full type.
  body.append('audio', new File([audio], `audio.${mimeType.includes('webm') ? 'webm' : 'mp4'}`, { type: mimeType }));
  body.append('mime', mimeType);
  const answer = await callVoiceFunction(TRANSCRIBE, { body, accessToken, signal, baseUrl });

  const { text, requestId, language, durationMs } = answer;
  // Without these two the answer is refused; a missing language becomes 'ru' and a missing
  // duration null.
  if (!isText(text) || !isText(requestId)) throw new TranscriptionApiError('INVALID_RESPONSE', INVALID_RESPONSE_TEXT);
  return {
    text,
    language: isText(language) ? language : 'ru',
    durationMs: isFiniteNumber(durationMs) ? durationMs : null,
    requestId,
  };
}

function mapTranscriptionErrorCode(serverCode: unknown): TranscriptionErrorCode {
  // The lookup is guarded because the code comes from the server and may be of any type.
  return isKeyOf(CODES_BY_SERVER_CODE, serverCode) ? CODES_BY_SERVER_CODE[serverCode] : 'SERVER_ERROR';
}
