/*
 * Turns a photo into a JPEG data URL, posts it with the coach's exercise names and parses the
 * answer into a notebook page. A time limit, a lost connection and a refusal by the server each
 * end in an error with its own text for the coach.
 */
import { getPublicAppOrigin } from '@/core/config/buildSettings';
import { photoToJpegDataUrl } from '@/core/images/downscaleImage';
import { isRecord, textOrNull } from '@/core/narrow';
import { type RestSession, sendAuthorized } from '@/core/rest/restRequest';
import { readJsonBody } from '@/core/rest/transport';
import { joinApiUrl } from '@/core/text/joinApiUrl';
import { type NotebookPage, parseNotebookAnswer } from '@/model/notebook/notebookAnswer';

/**
 * 200 seconds.
 */
const NOTEBOOK_TIMEOUT_MS = 200_000;

interface NotebookReading {
  readonly session: RestSession;
  /** Dates without a year are read against it. */
  readonly now: Date;
  /** Of the coach's exercises, for the server to suggest from. */
  readonly exerciseNames: readonly string[];
  readonly baseUrl?: string;
  readonly timeoutMs?: number;
}

/** Has the server read a photographed page. A failure's message is meant for the coach. */
export async function readNotebookPhoto(photo: Blob, reading: NotebookReading): Promise<NotebookPage> {
  const { session, now, exerciseNames, baseUrl = getPublicAppOrigin(), timeoutMs = NOTEBOOK_TIMEOUT_MS } = reading;
  if (!session.accessToken) throw new Error('фото читается только после входа в аккаунт');
  const body = JSON.stringify({ image: await photoToJpegDataUrl(photo), exercises: exerciseNames });

  // The clock starts after the photo is converted, so a slow phone doesn't use up the server's
  // time. The same signal covers the request and the reading of its body.
  const signal = AbortSignal.timeout(timeoutMs);
  // Asks the signal, not the error, whether time ran out, so it works the same for the request and
  // for a body that breaks off. The original error stays as the cause.
  function explain(cause: unknown): never {
    throw new Error(signal.aborted ? 'распознавание не уложилось во время' : 'нет связи с сервером', { cause });
  }
  const response = await sendAuthorized(session, (token) =>
    fetch(joinApiUrl(baseUrl, '/api/notebook-photo'), {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
      body,
      signal,
    }),
  ).catch(explain);

  // `explain` is tied to the reading of the text: an error thrown by the parser passes through
  // unchanged.
  if (response.ok) return parseNotebookAnswer(await response.text().catch(explain), now);
  const refusal = await readJsonBody(response).catch(explain);
  const error = isRecord(refusal) ? refusal['error'] : null;
  // The server's own message wins. Without one, or with an empty one, the status is shown: 502
  // gives "сервер ответил 502".
  throw new Error((isRecord(error) && textOrNull(error['message'])) || `сервер ответил ${response.status}`);
}
