/** The one request to the deployment's function behind the Telegram bot. */
import { getPublicAppOrigin } from '@/core/config/buildSettings';
import { isRecord, isText, textOrNull } from '@/core/narrow';
import { sendAuthorized } from '@/core/rest/restRequest';
import { fetchWithTimeout, readJsonBody } from '@/core/rest/transport';
import { joinApiUrl } from '@/core/text/joinApiUrl';

const CLIENT_TELEGRAM_API_PATH = '/api/client-telegram';
const CLIENT_TELEGRAM_TIMEOUT_MS = 20_000;
/** Browsers refuse to carry more than 64 KB past the end of a page. */
const CLIENT_TELEGRAM_KEEPALIVE_MAX_BYTES = 60_000;

export interface TelegramCallOptions {
  /** The application's public origin when not given. */
  readonly baseUrl?: string;
}

type Fields = Readonly<Record<string, unknown>>;

/** The message is meant for the person. */
export class ClientTelegramApiError extends Error {
  override readonly name = 'ClientTelegramApiError';
  /** Null when no answer came. */
  readonly status: number | null;
  readonly code: string;
  readonly requestId: string | null;

  constructor(message: string, status: number | null, code: string, requestId: string | null = null) {
    super(message);
    this.status = status;
    this.code = code;
    this.requestId = requestId;
  }
}

export async function callClientTelegramApi(
  request: Fields & { readonly action: string },
  accessToken: string,
  { baseUrl = getPublicAppOrigin() }: TelegramCallOptions = {},
): Promise<Fields> {
  const body = JSON.stringify(request);
  const init = (token: string) => ({
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
    body,
    // Notices are also sent while the coach is closing the application.
    keepalive: new Blob([body]).size < CLIENT_TELEGRAM_KEEPALIVE_MAX_BYTES,
  });
  const url = joinApiUrl(baseUrl, CLIENT_TELEGRAM_API_PATH);
  const send = (token: string) => fetchWithTimeout(url, init(token), CLIENT_TELEGRAM_TIMEOUT_MS);
  const response = await sendAuthorized({ accessToken }, send).catch(() => {
    throw new ClientTelegramApiError('Нет связи с сервером. Попробуйте ещё раз', null, 'NETWORK_ERROR');
  });
  const answer = fieldsOf(await readJsonBody(response).catch(() => null));
  if (response.ok) return answer;

  const { message, code, requestId } = fieldsOf(answer['error']);
  throw new ClientTelegramApiError(
    textOrNull(message) ?? 'Не удалось связаться с Telegram. Попробуйте ещё раз',
    response.status,
    matching(code, /^[A-Z_]{1,40}$/) ?? 'HTTP_ERROR',
    matching(requestId, /^[A-Za-z0-9-]{1,80}$/),
  );
}

function fieldsOf(value: unknown): Fields {
  return isRecord(value) ? value : {};
}

function matching(value: unknown, pattern: RegExp): string | null {
  return isText(value) && pattern.test(value) ? value : null;
}
