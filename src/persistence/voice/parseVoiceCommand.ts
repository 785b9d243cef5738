/*
 * Turns the text of a voice command into a structured command by asking the server. A missing
 * token or blank text is refused before any request; otherwise `callVoiceFunction` does the
 * exchange by the description in `PARSE_COMMAND`, and the fields it returns are checked here
 * before the caller gets them.
 */
import { isFiniteNumber, isKeyOf, isText } from '@/core/narrow';
import { isBlank } from '@/core/text/isBlank';
import { readVoiceCommand, type VoiceCommand } from '@/model/workouts/voice/voiceCommand';
import {
  callVoiceFunction,
  type DeviceErrorCode,
  INVALID_RESPONSE_TEXT,
  SIGN_IN_TEXT,
  VoiceApiError,
  type VoiceFunction,
} from './voiceRequest';

export const VOICE_PARSE_TIMEOUT_MS = 20_000;

/**
 * Several server codes may share one outcome: COMPLETION_NETWORK_ERROR and SERVER_CONFIG_ERROR
 * both become COMPLETION_FAILED. `as const` keeps the values literal, and `CommandErrorCode` is
 * derived from them.
 */
const CODES_BY_SERVER_CODE = {
  UNAUTHORIZED: 'UNAUTHORIZED',
  EMPTY_TEXT: 'EMPTY_TEXT',
  TIMEOUT: 'TIMEOUT',
  INVALID_COMPLETION_RESPONSE: 'INVALID_RESPONSE',
  AUTH_UNAVAILABLE: 'AUTH_UNAVAILABLE',
  QUOTA_EXCEEDED: 'QUOTA_EXCEEDED',
  COMPLETION_FAILED: 'COMPLETION_FAILED',
  COMPLETION_NETWORK_ERROR: 'COMPLETION_FAILED',
  SERVER_CONFIG_ERROR: 'COMPLETION_FAILED',
} as const;

type CommandErrorCode =
  DeviceErrorCode | (typeof CODES_BY_SERVER_CODE)[keyof typeof CODES_BY_SERVER_CODE] | 'SERVER_ERROR';

class CommandApiError extends VoiceApiError<CommandErrorCode> {
  override readonly name = 'CommandApiError';
}

export interface VoiceCommandAnswer {
  readonly command: VoiceCommand;
  readonly requestId: string;
  readonly processingMs: number;
}

/**
 * Built while the module loads, so `CommandApiError` must be declared above it; the mapping
 * function is hoisted and may stand below.
 */
const PARSE_COMMAND: VoiceFunction<CommandErrorCode> = {
  path: '/api/parse-voice-command',
  timeoutMs: VOICE_PARSE_TIMEOUT_MS,
  networkText: 'Ошибка сети при разборе команды',
  refusedText: 'Ошибка разбора команды',
  codeOf: mapCommandErrorCode,
  Failure: CommandApiError,
};

export async function parseVoiceCommand(
  text: string,
  accessToken: string | undefined,
  signal?: AbortSignal,
  baseUrl = '',
): Promise<VoiceCommandAnswer> {
  if (!accessToken) throw new CommandApiError('UNAUTHORIZED', SIGN_IN_TEXT);
  if (isBlank(text)) throw new CommandApiError('EMPTY_TEXT', 'Текст команды пустой');
  const answer = await callVoiceFunction(PARSE_COMMAND, {
    body: JSON.stringify({ text }),
    accessToken,
    signal,
    baseUrl,
  });
  const { requestId, processingMs } = answer;
  const command = readVoiceCommand(answer['command']);
  // All three must hold. A command that `readVoiceCommand` does not recognise is reported like a
  // malformed answer.
  if (command && isText(requestId) && isFiniteNumber(processingMs)) return { command, requestId, processingMs };
  throw new CommandApiError('INVALID_RESPONSE', INVALID_RESPONSE_TEXT);
}

function mapCommandErrorCode(serverCode: unknown): CommandErrorCode {
  // Anything outside the table, a missing code included, becomes SERVER_ERROR.
  return isKeyOf(CODES_BY_SERVER_CODE, serverCode) ? CODES_BY_SERVER_CODE[serverCode] : 'SERVER_ERROR';
}
