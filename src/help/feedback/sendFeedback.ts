/*
 * Checks a message, sends it with its files and throws a FeedbackApiError for whatever goes wrong
 * on the way. The checks run first and spare a request that would be refused; after them the
 * outcome of postToHelpApi is mapped to a code for the program and a text for the person. Server
 * codes pass through errorCodeOf, so callers meet only the codes of FeedbackErrorCode.
 */
import { isOneOf, textOrNull } from '@/core/narrow';
import { validateFeedbackFiles } from './attachmentLimits';
import { type HelpCallOptions, type HelpRole, NO_CONNECTION, postToHelpApi, SIGN_IN_REQUIRED } from './helpRequest';

export const FEEDBACK_MAX_LENGTH = 2000;
export const MESSAGE_TOO_LONG = `Сообщение длиннее ${FEEDBACK_MAX_LENGTH} символов`;
export const FEEDBACK_FAILED = 'Не удалось отправить сообщение. Попробуйте позже';
const TIMEOUT_MS = 15_000;
const TIMEOUT_WITH_FILES_MS = 60_000;
const PAYLOAD_TOO_LARGE = 413;

/**
 * These codes mean the same on the server and here and pass through unchanged. A code missing from
 * both lists ends up as SERVER_ERROR, unless errorCodeOf handles it itself.
 */
const SHARED_CODES = [
  'UNAUTHORIZED',
  'AUTH_UNAVAILABLE',
  'EMPTY_MESSAGE',
  'MESSAGE_TOO_LONG',
  'TOO_MANY_FILES',
  'EMPTY_FILE',
  'FILES_TOO_LARGE',
  'FILE_TYPE',
  'RATE_LIMITED',
] as const;
/**
 * The person can't act on the difference between these, so they all become SEND_FAILED.
 */
const DELIVERY_CODES = ['TELEGRAM_SEND_FAILED', 'TELEGRAM_TIMEOUT', 'TELEGRAM_NETWORK_ERROR', 'SERVER_CONFIG_ERROR'];

type FeedbackErrorCode =
  (typeof SHARED_CODES)[number] | 'ATTACHMENTS_FAILED' | 'SEND_FAILED' | 'SERVER_ERROR' | 'TIMEOUT' | 'NETWORK_ERROR';

/** The message is meant for the person. */
export class FeedbackApiError extends Error {
  override readonly name = 'FeedbackApiError';
  readonly code: FeedbackErrorCode;
  readonly requestId: string | null;

  constructor(code: FeedbackErrorCode, message: string, requestId: string | null = null) {
    super(message);
    this.code = code;
    this.requestId = requestId;
  }
}

export interface FeedbackRequest {
  readonly message: string;
  readonly name?: string;
  readonly role: HelpRole;
  readonly build?: string;
  readonly files?: readonly File[];
}

/** Resolves once the server has accepted the message. The sender's address is not sent: the server knows it by the token. */
export async function sendFeedback(
  { message: typed, name = '', role, build = '', files = [] }: FeedbackRequest,
  accessToken: string | null | undefined,
  options: HelpCallOptions = {},
): Promise<void> {
  // The limit applies to the trimmed text, so surrounding spaces don't count; exactly 2000 UTF-16
  // units still pass.
  const message = typed.trim();
  if (!message) throw new FeedbackApiError('EMPTY_MESSAGE', 'Напишите сообщение');
  if (message.length > FEEDBACK_MAX_LENGTH) throw new FeedbackApiError('MESSAGE_TOO_LONG', MESSAGE_TOO_LONG);
  const problem = validateFeedbackFiles(files);
  if (problem) throw new FeedbackApiError(problem.code, problem.message);
  // Checked last, so a signed-out user first hears about faults in the message itself.
  if (!accessToken) throw new FeedbackApiError('UNAUTHORIZED', SIGN_IN_REQUIRED);

  // The defaults make each field a string, as multipartForm requires.
  const fields = { message, name: name.trim(), role, build };
  // Without files the body goes as JSON with the short limit; with files it becomes a form and
  // gets 60 seconds for the upload.
  const outcome = await postToHelpApi({
    ...options,
    path: '/api/feedback',
    accessToken,
    body: files.length > 0 ? multipartForm(fields, files) : fields,
    timeoutMs: files.length > 0 ? TIMEOUT_WITH_FILES_MS : TIMEOUT_MS,
  });
  switch (outcome.kind) {
    case 'accepted':
      // Nothing in it is needed, but unread it would keep the request open.
      void outcome.readAnswer();
      return;
    case 'timeout':
      throw new FeedbackApiError('TIMEOUT', 'Превышено время ожидания ответа');
    case 'unreachable':
      throw new FeedbackApiError('NETWORK_ERROR', NO_CONNECTION);
    case 'refused':
      throw refusal(outcome.status, outcome.error);
  }
}

/**
 * The files share one field name, repeated once per file, so the server receives them as a list in
 * their attached order.
 */
function multipartForm(fields: Readonly<Record<string, string>>, files: readonly File[]): FormData {
  const form = new FormData();
  for (const [field, value] of Object.entries(fields)) form.append(field, value);
  for (const file of files) form.append('files', file, file.name);
  return form;
}

/**
 * Turns a refused request into an error, keeping the server's own text and request id where it
 * gave them. An empty text also falls back to the general one, since the error is shown to a
 * person.
 */
function refusal(status: number, { code, message, requestId }: Readonly<Record<string, unknown>>): FeedbackApiError {
  // This refusal may come from a gateway in front of the function, with a body of its own.
  if (status === PAYLOAD_TOO_LARGE) {
    return new FeedbackApiError('FILES_TOO_LARGE', 'Файлы слишком большие — уберите часть и отправьте ещё раз');
  }
  return new FeedbackApiError(errorCodeOf(code), textOrNull(message) || FEEDBACK_FAILED, textOrNull(requestId));
}

/**
 * Accepts any value, because the code comes from an unchecked body.
 */
function errorCodeOf(serverCode: unknown): FeedbackErrorCode {
  if (isOneOf(SHARED_CODES, serverCode)) return serverCode;
  if (serverCode === 'ATTACHMENTS_SEND_FAILED') return 'ATTACHMENTS_FAILED';
  return isOneOf(DELIVERY_CODES, serverCode) ? 'SEND_FAILED' : 'SERVER_ERROR';
}
