import type { RestSession } from '@/core/rest/restRequest';
import { AVATARS_BUCKET } from './buckets';
import { pathSegment } from './pathSegment';
import { deleteFile, downloadFile, type FileCall, uploadFile } from './storedFiles';

export function avatarObjectPath(accountId: string): string {
  const folder = pathSegment(accountId, {
    empty: 'avatarObjectPath: пустой идентификатор учётной записи',
    withSlash: 'avatarObjectPath: идентификатор не может содержать «/»',
  });
  return `${folder}/avatar.jpg`;
}

/** Null when the account has no photo. */
export async function downloadAvatar(session: RestSession, accountId: string): Promise<Blob | null> {
  return downloadFile(session, avatarCall(accountId, 'Не удалось загрузить фотографию'));
}

export async function uploadAvatar(session: RestSession, accountId: string, jpeg: Blob): Promise<void> {
  const call = avatarCall(accountId, 'Не удалось сохранить фотографию');
  await uploadFile(session, jpeg, { ...call, contentType: 'image/jpeg', overwrite: true });
}

export async function removeAvatar(session: RestSession, accountId: string): Promise<void> {
  await deleteFile(session, avatarCall(accountId, 'Не удалось удалить фотографию'));
}

function avatarCall(accountId: string, failureText: string): FileCall {
  return { bucket: AVATARS_BUCKET, path: avatarObjectPath(accountId), failureText };
}
