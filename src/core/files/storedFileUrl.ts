import { STORAGE_BASE_URL } from '@/core/config/backendSettings';

/** `object` uploads and deletes, `authenticated` downloads, `sign` asks for a signed address. */
type StorageRoute = 'object' | 'authenticated' | 'sign';

/**
 * The one way to the address of a stored file. Paths come from rows that other people write, and a request to this
 * address carries the user's token: a path that could lead elsewhere fails with `failureText` before anything is sent.
 */
export function storedFileUrl(route: StorageRoute, bucket: string, path: string, failureText: string): string {
  const segments = [bucket, ...path.split('/')];
  if (segments.some((segment) => segment === '' || segment === '.' || segment === '..')) throw new Error(failureText);
  const prefix = route === 'object' ? 'object' : `object/${route}`;
  return `${STORAGE_BASE_URL}/${prefix}/${segments.map(encodeURIComponent).join('/')}`;
}
