import { type ComponentProps, useEffect, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import type { Client } from '@/model/records/client';
import { AvatarRing, ClientAvatar } from '@/ui/layout/ClientAvatar';
import { clientPhotoCacheFor } from './clientPhotoCache';

interface ClientPhotoAvatarProps extends Pick<ComponentProps<typeof ClientAvatar>, 'size' | 'testId'> {
  readonly client: Pick<Client, 'id' | 'initials' | 'color' | 'gender'>;
  readonly ring?: boolean | undefined;
}

/** The photo that the client has set in his own account, else the initials of his card. */
export function ClientPhotoAvatar({ client, ring, ...rest }: ClientPhotoAvatarProps) {
  const avatar = <ClientAvatar client={client} photoUrl={useClientPhoto(client.id)} {...rest} />;
  return ring ? <AvatarRing gender={client.gender}>{avatar}</AvatarRing> : avatar;
}

function useClientPhoto(clientId: string | null | undefined): string | null {
  const cache = clientPhotoCacheFor(useAuthSessionRef());
  // Only a photo redraws its row: most clients of a long list have none.
  const [, setArrived] = useState<string | null>(null);
  useEffect(() => {
    if (!clientId) return;
    cache.load(clientId).then(setArrived, () => {
      // The initials stay, and the next avatar of this client asks again.
    });
  }, [cache, clientId]);
  return clientId ? cache.peek(clientId) : null;
}
