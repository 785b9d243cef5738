import { STORAGE_BASE_URL } from '@/core/build/backendSettings';
import { inGroupsOf } from '@/core/rest/filters';
import type { Row } from '@/core/rest/selectAll';
import { readJsonBody } from '@/core/rest/transport';
import { asRows, asText } from '@/persistence/rows/columns';
import { type StorageAuth, StorageRefusal, storageRequest, withJsonBody } from './storageRequest';

export const STORAGE_PAGE_SIZE = 1000;

const LISTING_FAILED = 'Не удалось прочитать список файлов';

/** The folder ends with a slash. An empty one is refused: it would name the whole bucket. */
export async function deleteStorageFolder(auth: StorageAuth, bucket: string, folder: string): Promise<void> {
  if (!/^([^/]+\/)+$/.test(folder)) throw new Error(`deleteStorageFolder: недопустимая папка «${folder}»`);
  await deleteStorageObjects(auth, bucket, await listStorageFolder(auth, bucket, folder));
}

export async function deleteStorageObjects(auth: StorageAuth, bucket: string, paths: readonly string[]): Promise<void> {
  for (const prefixes of inGroupsOf(STORAGE_PAGE_SIZE, paths)) {
    const request = withJsonBody('DELETE', { prefixes });
    const response = await storageRequest(auth.current, `${STORAGE_BASE_URL}/object/${bucket}`, request);
    if (!response.ok) throw new StorageRefusal('Не удалось удалить файлы', response.status);
  }
}

/** The full paths of all files below the folder, however deep. */
export async function listStorageFolder(auth: StorageAuth, bucket: string, folder: string): Promise<string[]> {
  const paths: string[] = [];
  for (let offset = 0; ; offset += STORAGE_PAGE_SIZE) {
    const entries = await listPage(auth, bucket, folder, offset);
    for (const entry of entries) {
      const path = folder + asText(entry['name']);
      // Only files have an id.
      if (entry['id']) paths.push(path);
      else paths.push(...(await listStorageFolder(auth, bucket, `${path}/`)));
    }
    if (entries.length < STORAGE_PAGE_SIZE) return paths;
  }
}

/** For a clean-up that nobody can do anything about: a file left behind must not fail what it follows. */
export function logFailure(label: string): (error: unknown) => void {
  return (error) => console.error(label, error);
}

async function listPage(auth: StorageAuth, bucket: string, prefix: string, offset: number): Promise<Row[]> {
  const query = { prefix, limit: STORAGE_PAGE_SIZE, offset, sortBy: { column: 'name', order: 'asc' } };
  const url = `${STORAGE_BASE_URL}/object/list/${bucket}`;
  const response = await storageRequest(auth.current, url, withJsonBody('POST', query));
  if (!response.ok) throw new StorageRefusal(LISTING_FAILED, response.status);
  const entries = await readJsonBody(response);
  if (!Array.isArray(entries)) throw new Error(`${LISTING_FAILED}: неожиданный ответ`);
  return asRows(entries);
}
