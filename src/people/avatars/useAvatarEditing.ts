/*
 * Joins the stored photo, the saving state and the toasts into one object for a screen that edits
 * an avatar. Both saving and removing pass through `change`, so they share one `busy` and one
 * `error`.
 */
import { useAuthSessionRef } from '@/core/auth/authContext';
import { downscaleImage, type SquareCrop } from '@/core/images/downscaleImage';
import { isNetworkFailure } from '@/core/rest/failureKinds';
import { removeAvatar, uploadAvatar } from '@/persistence/files/avatarStorage';
import { useAvatarPhoto } from '@/persistence/files/useAvatarPhoto';
import { type FailureText, useSaving } from '@/ui/forms/useSaving';
import { useToast } from '@/ui/notices/ToastProvider';

/** The user's own photo, and the two things he can do with it. A failure leaves the photo that was there. */
export function useAvatarEditing(userId: string) {
  const auth = useAuthSessionRef();
  const { showToast } = useToast();
  const photo = useAvatarPhoto(userId);
  const { saving: busy, error, setError, save } = useSaving();

  // `work` gives the picture to show from now on, or null for none. It must finish before
  // `replace` runs: when it throws, the shown photo is not touched, and the toast waits for `save`
  // to report success.
  async function change(work: () => Promise<Blob | null>, done: string, failureText: FailureText) {
    if (await save(async () => photo.replace(await work()), failureText)) showToast(done);
  }

  // Returns the same JPEG that was uploaded, so the new photo is shown without downloading it.
  async function upload(file: File, crop: SquareCrop): Promise<Blob> {
    const jpeg = await downscaleImage(file, { longestSide: 512, quality: 0.82, background: '#ffffff', crop });
    await uploadAvatar(auth.current, userId, jpeg);
    return jpeg;
  }

  return {
    url: photo.url,
    busy,
    error,
    setError,
    save: (file: File, crop: SquareCrop) => change(() => upload(file, crop), 'Фотография сохранена', uploadFailureText),
    remove: () =>
      change(
        () => removeAvatar(auth.current, userId).then(() => null),
        'Фотография удалена',
        'Не удалось удалить фотографию. Попробуйте снова.',
      ),
  };
}

/** A lost connection comes with the browser's own words, in English. */
function uploadFailureText(failure: unknown): string {
  return failure instanceof Error && !isNetworkFailure(failure)
    ? failure.message
    : 'Не удалось сохранить фотографию. Попробуйте снова.';
}
