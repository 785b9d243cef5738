import type { RestSession } from '@/core/rest/restRequest';
import { AVATARS_BUCKET } from './buckets';
import { pathSegment } from './pathSegment';
import { listStorageLevel } from './storageFolders';
import { deleteFile, downloadFile, type FileCall, uploadFile } from './storedFiles';

/** The listing that is under way: all the avatars of a screen wait for the same one. */
let listing: { readonly accessToken: string; readonly owners: Promise<ReadonlySet<string>> } | null = null;

export function avatarObjectPath(accountId: string): string {
  const folder = pathSegment(accountId, {
    empty: 'avatarObjectPath: пустой идентификатор учётной записи',
    withSlash: 'avatarObjectPath: идентификатор не может содержать «/»',
  });
  return `${folder}/avatar.jpg`;
}

/** Null when the account has no photo. Most have none, and one listing spares a refused download for each of them. */
export async function downloadAvatar(session: RestSession, accountId: string): Promise<Blob | null> {
  const call = avatarCall(accountId, 'Не удалось загрузить фотографию');
  return (await photoOwners(session)).has(accountId.trim()) ? downloadFile(session, call) : null;
}

export async function uploadAvatar(session: RestSession, accountId: string, jpeg: Blob): Promise<void> {
  const call = avatarCall(accountId, 'Не удалось сохранить фотографию');
  await uploadFile(session, jpeg, { ...call, contentType: 'image/jpeg', overwrite: true });
  // It may have been answered before this photo was there.
  listing = null;
}

export async function removeAvatar(session: RestSession, accountId: string): Promise<void> {
  await deleteFile(session, avatarCall(accountId, 'Не удалось удалить фотографию'));
}

/** A folder is listed only with a file in it that this user may read: his own, his coach's, his clients'. */
function photoOwners(session: RestSession): Promise<ReadonlySet<string>> {
  if (listing?.accessToken === session.accessToken) return listing.owners;
  const owners: Promise<ReadonlySet<string>> = listStorageLevel({ current: session }, AVATARS_BUCKET, '')
    .then((folders) => new Set(folders.map(({ name }) => name)))
    .finally(() => {
      if (listing?.owners === owners) listing = null;
    });
  listing = { accessToken: session.accessToken, owners };
  return owners;
}

function avatarCall(accountId: string, failureText: string): FileCall {
  return { bucket: AVATARS_BUCKET, path: avatarObjectPath(accountId), failureText };
}
