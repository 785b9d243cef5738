/** What can be done with one file of any bucket. `failureText` says what failed; the status is added to it. */
import { STORAGE_BASE_URL } from '@/core/config/backendSettings';
import { storedFileUrl } from '@/core/files/storedFileUrl';
import { isRecord, isText } from '@/core/narrow';
import type { RestSession } from '@/core/rest/restRequest';
import { discardBody } from '@/core/rest/transport';
import { DOCUMENT_TIMEOUT_MS, StorageRefusal, storageRequest, withJsonBody } from './storageRequest';

const SIGNED_LINK_SECONDS = 600;

export interface FileCall {
  readonly bucket: string;
  readonly path: string;
  readonly failureText: string;
  readonly timeoutMs?: number;
}

interface Upload extends FileCall {
  readonly contentType: string;
  readonly overwrite?: boolean;
}

export async function uploadFile(session: RestSession, data: Blob, upload: Upload): Promise<void> {
  const { bucket, path, failureText, timeoutMs, contentType, overwrite = false } = upload;
  const url = storedFileUrl('object', bucket, path, failureText);
  const headers = { 'Content-Type': contentType, 'x-upsert': String(overwrite) };
  const response = await storageRequest(session, url, { method: 'POST', headers, body: data }, timeoutMs);
  discardBody(response);
  if (!response.ok) throw new StorageRefusal(failureText, response.status);
}

/** Null when there is no such file, or none that this user may see: the storage tells no difference. */
export async function downloadFile(session: RestSession, call: FileCall): Promise<Blob | null> {
  const url = storedFileUrl('authenticated', call.bucket, call.path, call.failureText);
  const response = await storageRequest(session, url, { method: 'GET' }, call.timeoutMs);
  if (response.ok) return response.blob();
  if (response.status === 404) return null;
  throw new StorageRefusal(call.failureText, response.status);
}

/** A file that is already gone counts as deleted. */
export async function deleteFile(session: RestSession, call: FileCall): Promise<void> {
  const url = storedFileUrl('object', call.bucket, call.path, call.failureText);
  const response = await storageRequest(session, url, { method: 'DELETE' }, call.timeoutMs);
  discardBody(response);
  if (!response.ok && response.status !== 404) throw new StorageRefusal(call.failureText, response.status);
}

/** An address that opens the file without a token for ten minutes. Null when the answer holds none. */
export async function signFileLink(session: RestSession, call: FileCall): Promise<string | null> {
  const url = storedFileUrl('sign', call.bucket, call.path, call.failureText);
  const request = withJsonBody('POST', { expiresIn: SIGNED_LINK_SECONDS });
  const response = await storageRequest(session, url, request, DOCUMENT_TIMEOUT_MS);
  if (!response.ok) throw new StorageRefusal(call.failureText, response.status);
  const answer: unknown = await response.json();
  const link = isRecord(answer) ? answer['signedURL'] : null;
  if (!isText(link) || link === '') return null;
  return /^https?:/i.test(link) ? link : `${STORAGE_BASE_URL}${link}`;
}

/** For the name of a new file: it sorts by time, and a replacement never takes the old file's name. */
export function fileStamp(): string {
  return Date.now().toString(36);
}
