/*
 * Sends a photo to the server as a JPEG data URL and turns the answer into text lines with
 * optional values. One time limit spans the request and the reading of its answer.
 */
import { getPublicAppOrigin } from '@/core/config/buildSettings';
import { photoToJpegDataUrl } from '@/core/images/downscaleImage';
import { isRecord, isText } from '@/core/narrow';
import { sendAuthorized } from '@/core/rest/restRequest';
import { readJsonBody } from '@/core/rest/transport';
import { joinApiUrl } from '@/core/text/joinApiUrl';

interface PhotoText {
  readonly lines: readonly string[];
  /** What the server has recognised by itself. */
  readonly values: Readonly<Record<string, unknown>> | null;
}

const TIME_LIMIT_MS = 40_000;

/** The photo goes to the server to be read, and is kept nowhere. */
export async function readAnalysisPhoto(
  file: Blob,
  accessToken: string | null | undefined,
  origin = getPublicAppOrigin(),
): Promise<PhotoText> {
  // Checked first, so that no photo is converted in vain.
  if (!accessToken) throw new Error('фото читается только после входа в аккаунт');
  const body = JSON.stringify({ image: await photoToJpegDataUrl(file) });
  // The clock starts after the conversion. Body and signal are made outside the callback, so a
  // repeated request would share what is left of the 40 seconds.
  const signal = AbortSignal.timeout(TIME_LIMIT_MS);
  try {
    const response = await sendAuthorized({ accessToken }, (token) =>
      fetch(joinApiUrl(origin, '/api/body-composition-photo'), {
        method: 'POST',
        headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
        body,
        signal,
      }),
    );
    return photoTextOf(response, await readJsonBody(response));
  } catch (error) {
    // Once the signal has fired, whatever error came out is told as a timeout.
    throw signal.aborted ? new Error('распознавание не уложилось во время') : error;
  }
}

function photoTextOf({ ok, status }: Response, answer: unknown): PhotoText {
  // An answer that is no record leaves all three undefined, and the checks below turn that into an
  // error.
  const { error, lines, values } = isRecord(answer) ? answer : {};
  if (!ok) {
    const message = isRecord(error) && error['message'];
    throw new Error(isText(message) && message ? message : `сервер ответил ${status}`);
  }
  if (!Array.isArray(lines)) throw new Error('неожиданный ответ сервера');
  // Entries that are not text are dropped without failing the whole answer.
  return { lines: lines.filter(isText), values: isRecord(values) ? values : null };
}
