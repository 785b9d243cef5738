/*
 * Carries out one POST to a voice function and turns whatever goes wrong into that function's own
 * error class. `send` deals with time, cancelling and the network; `callVoiceFunction` then judges
 * the answer that came and either returns its fields or throws the refusal.
 */
import { isRecord, isText } from '@/core/narrow';
import { sendAuthorized } from '@/core/rest/restRequest';
import { readJsonBody } from '@/core/rest/transport';
import { joinApiUrl } from '@/core/text/joinApiUrl';

/** The failures that are found on the device, whichever voice function is called. */
export type DeviceErrorCode = 'UNAUTHORIZED' | 'ABORTED' | 'TIMEOUT' | 'NETWORK_ERROR' | 'INVALID_RESPONSE';

export class VoiceApiError<Code extends string = string> extends Error {
  readonly code: Code;
  /** Absent when no answer came. */
  readonly requestId: string | undefined;

  constructor(code: Code, message: string, requestId?: string) {
    super(message);
    this.code = code;
    this.requestId = requestId;
  }
}

export const SIGN_IN_TEXT = 'Требуется вход в аккаунт';
export const INVALID_RESPONSE_TEXT = 'Неверный формат ответа сервера';

/** What tells one voice function from the other. */
export interface VoiceFunction<Code extends string> {
  readonly path: string;
  readonly timeoutMs: number;
  readonly networkText: string;
  /** For a refusal that gives no reason. */
  readonly refusedText: string;
  readonly codeOf: (serverCode: unknown) => Code;
  /**
   * The class to throw, so that callers of each function can recognise its failures by
   * `instanceof`.
   */
  readonly Failure: new (code: Code | DeviceErrorCode, message: string, requestId?: string) => Error;
}

interface VoiceCall {
  readonly body: FormData | string;
  readonly accessToken: string;
  readonly signal: AbortSignal | undefined;
  readonly baseUrl: string;
}

/** The fields of a successful answer. */
export async function callVoiceFunction<Code extends string>(
  api: VoiceFunction<Code>,
  call: VoiceCall,
): Promise<Record<string, unknown>> {
  const { ok, answer } = await send(api, call);
  // Comes before `ok` is looked at: an HTML page with status 500 is INVALID_RESPONSE, not a
  // refusal.
  if (!isRecord(answer)) throw new api.Failure('INVALID_RESPONSE', INVALID_RESPONSE_TEXT);
  if (ok) return answer;
  // A refusal without an `error` object leaves all three undefined, so `codeOf` gets undefined and
  // the text is `refusedText`.
  const { code, message, requestId } = isRecord(answer['error']) ? answer['error'] : {};
  const text = isText(message) ? message : api.refusedText;
  throw new api.Failure(api.codeOf(code), text, isText(requestId) ? requestId : undefined);
}

async function send<Code extends string>(api: VoiceFunction<Code>, call: VoiceCall) {
  const { body, accessToken, signal, baseUrl } = call;
  // One controller for both ways to stop, since `fetch` takes a single signal: the timer aborts
  // it, and so does the caller's signal.
  const limit = new AbortController();
  const abort = () => limit.abort();
  const timer = setTimeout(abort, api.timeoutMs);
  signal?.addEventListener('abort', abort, { once: true });
  try {
    // A signal aborted earlier fires no event any more, so the listener above would miss it.
    signal?.throwIfAborted();
    const response = await sendAuthorized({ accessToken }, (token) =>
      fetch(joinApiUrl(baseUrl, api.path), {
        method: 'POST',
        // A form's content type names its boundary, so the platform writes it.
        headers: { Authorization: `Bearer ${token}`, ...(isText(body) && { 'Content-Type': 'application/json' }) },
        body,
        signal: limit.signal,
      }),
    );
    // The body is awaited inside the `try`, so the time limit and cancelling cover its reading
    // too.
    return { ok: response.ok, answer: await readJsonBody(response) };
  } catch {
    // The order matters: a caller's abort also aborts `limit`, and tested second it would pass for
    // a timeout.
    if (signal?.aborted) throw new api.Failure('ABORTED', 'Запрос отменён');
    if (limit.signal.aborted) throw new api.Failure('TIMEOUT', 'Превышено время ожидания ответа');
    throw new api.Failure('NETWORK_ERROR', api.networkText);
  } finally {
    clearTimeout(timer);
  }
}
