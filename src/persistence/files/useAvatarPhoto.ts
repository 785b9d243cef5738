/*
 * Gives a component one account's avatar as an object URL. Pictures reach the state only through
 * the callback passed to `watchAvatar`; `replace` hands its picture to the avatar source and sets
 * nothing here.
 */
import { useCallback, useEffect, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { useObjectUrl } from '@/core/loading/useObjectUrl';
import { replaceAvatar, watchAvatar } from './avatarSource';

interface AvatarPhoto {
  readonly url: string | null;
  /** Shows a picture that has just been uploaded; null after a removal. */
  replace(picture: Blob | null): void;
}

export function useAvatarPhoto(accountId: string | null | undefined): AvatarPhoto {
  const auth = useAuthSessionRef();
  const [shown, setShown] = useState<{ accountId: string; picture: Blob | null } | null>(null);

  useEffect(() => {
    if (!accountId) return;
    return watchAvatar(auth, accountId, (picture) => setShown({ accountId, picture }));
  }, [auth, accountId]);

  const replace = useCallback(
    (picture: Blob | null) => {
      if (accountId) replaceAvatar(accountId, picture);
    },
    [accountId],
  );
  // After a change of account the state still holds the previous picture until the watch reports,
  // so one of another account counts as none.
  return { url: useObjectUrl(shown && shown.accountId === accountId ? shown.picture : null), replace };
}
