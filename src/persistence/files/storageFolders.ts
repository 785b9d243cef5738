import { STORAGE_BASE_URL } from '@/core/config/backendSettings';
import { inGroupsOf } from '@/core/rest/filters';
import type { Row } from '@/core/rest/selectAll';
import { discardBody, readJsonBody } from '@/core/rest/transport';
import { asRows, asText } from '@/persistence/rows/columns';
import { type StorageAuth, StorageRefusal, storageRequest, withJsonBody } from './storageRequest';

const STORAGE_PAGE_SIZE = 1000;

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
    discardBody(response);
    if (!response.ok) throw new StorageRefusal('Не удалось удалить файлы', response.status);
  }
}

/** The full paths of all files below the folder, however deep. */
export async function listStorageFolder(auth: StorageAuth, bucket: string, folder: string): Promise<string[]> {
  const paths: string[] = [];
  for (const { name, isFile } of await listStorageLevel(auth, bucket, folder)) {
    if (isFile) paths.push(folder + name);
    else paths.push(...(await listStorageFolder(auth, bucket, `${folder}${name}/`)));
  }
  return paths;
}

interface StorageEntry {
  readonly name: string;
  readonly isFile: boolean;
}

/** What stands directly in the folder (the empty one is the bucket), as far as this user may read it. */
export async function listStorageLevel(auth: StorageAuth, bucket: string, folder: string): Promise<StorageEntry[]> {
  const entries: StorageEntry[] = [];
  for (let offset = 0; ; offset += STORAGE_PAGE_SIZE) {
    const page = await listPage(auth, bucket, folder, offset);
    // Only files have an id.
    entries.push(...page.map((entry) => ({ name: asText(entry['name']), isFile: Boolean(entry['id']) })));
    if (page.length < STORAGE_PAGE_SIZE) return entries;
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
