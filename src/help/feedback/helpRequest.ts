/*
 * Posts one request to the help API and reduces what happens to four kinds of outcome, so callers
 * switch on a kind instead of catching network errors. A refused body is read here, while an
 * accepted one waits for the caller to run readAnswer.
 */
import { getPublicAppOrigin } from '@/core/config/buildSettings';
import { isRecord } from '@/core/narrow';
import { sendAuthorized } from '@/core/rest/restRequest';
import { discardBody, isForeignPage, readJsonBody } from '@/core/rest/transport';
import { joinApiUrl } from '@/core/text/joinApiUrl';

export type HelpRole = 'coach' | 'client';

export interface HelpCallOptions {
  /** The application's public origin when not given. */
  readonly baseUrl?: string;
  readonly fetch?: typeof fetch;
}

export const SIGN_IN_REQUIRED = 'Требуется вход в аккаунт';
export const NO_CONNECTION = 'Нет связи с сервером. Попробуйте ещё раз';

type Fields = Readonly<Record<string, unknown>>;

interface HelpCall extends HelpCallOptions {
  readonly path: string;
  readonly body: FormData | Fields;
  readonly accessToken: string;
  readonly timeoutMs: number;
}

type HelpOutcome =
  | { readonly kind: 'accepted'; readonly readAnswer: () => Promise<Fields> }
  | { readonly kind: 'refused'; readonly status: number; readonly error: Fields }
  | { readonly kind: 'timeout' | 'unreachable' };

/** One request to a server function of the help. The time limit also covers the body: a stalled one must not hang the sheet. */
export async function postToHelpApi(call: HelpCall): Promise<HelpOutcome> {
  const { body, baseUrl = getPublicAppOrigin(), fetch: request = fetch } = call;
  // The clock starts once, before sending, and the signal is shared by however many requests send
  // makes.
  const signal = AbortSignal.timeout(call.timeoutMs);
  const isForm = body instanceof FormData;
  // The token is a parameter so that sendAuthorized decides which one goes into the header.
  const send = (token: string) =>
    request(joinApiUrl(baseUrl, call.path), {
      method: 'POST',
      // A form's content type names its boundary, so the platform writes it.
      headers: { Authorization: `Bearer ${token}`, ...(!isForm && { 'Content-Type': 'application/json' }) },
      body: isForm ? body : JSON.stringify(body),
      signal,
    });
  const response = await sendAuthorized({ accessToken: call.accessToken }, send).catch(() => null);
  // The rejection itself was dropped, so the signal tells the two causes apart: aborted means the
  // time ran out.
  if (!response) return { kind: signal.aborted ? 'timeout' : 'unreachable' };
  // A page in place of the API's answer means the function wasn't reached, whatever the status
  // says.
  if (isForeignPage(response)) {
    discardBody(response);
    return { kind: 'unreachable' };
  }

  // A body that can't be read gives empty fields instead of an error, so callers must check the
  // fields they use.
  const readAnswer = async () => fieldsOf(await readJsonBody(response).catch(() => null));
  if (response.ok) return { kind: 'accepted', readAnswer };
  return { kind: 'refused', status: response.status, error: fieldsOf((await readAnswer())['error']) };
}

/**
 * Lets callers take fields from any value: null, a string or a missing error becomes an empty
 * object.
 */
function fieldsOf(value: unknown): Fields {
  return isRecord(value) ? value : {};
}
