/*
 * Draws a client's round picture, a photo or else initials on a colour, and a ring that can be put
 * around it. The two are separate, and the caller nests one in the other.
 */
import type { ReactNode } from 'react';
import { avatarColor } from '@/model/clients/avatarColor';
import { classNames } from '@/ui/classNames';
import { contrastRatio, MIN_TEXT_CONTRAST } from '@/ui/theme/colors';
import './ClientAvatar.css';

interface ClientAvatarProps {
  readonly client: { readonly initials: string; readonly color?: string | null | undefined };
  readonly size?: 'xs' | 'sm' | 'md' | 'lg' | 'xl' | undefined;
  readonly photoUrl?: string | null | undefined;
  readonly testId?: string | undefined;
}

export function ClientAvatar({ client, size = 'md', photoUrl, testId }: ClientAvatarProps) {
  const color = avatarColor(client.color, client.initials);
  // White initials would be hard to read on such a colour. The attribute is dropped by
  // `undefined`, because React would write false out as text and a style that looks for the
  // attribute would still match.
  const tooLightForWhite = contrastRatio(color, '#ffffff') < MIN_TEXT_CONTRAST;
  return (
    <span
      className={`client-avatar client-avatar--${size}`}
      style={{ '--avatar-color': color }}
      data-light={tooLightForWhite || undefined}
      aria-hidden="true"
      data-testid={testId}
    >
      {photoUrl ? <img src={photoUrl} alt="" draggable={false} /> : client.initials}
    </span>
  );
}

interface AvatarRingProps {
  readonly gender?: 'male' | 'female' | null | undefined;
  /** Around the user's own photo, whose colour he may choose. */
  readonly own?: boolean | undefined;
  readonly children: ReactNode;
}

/**
 * A gender that is null or left out gives the `none` style of ring.
 */
export function AvatarRing({ gender, own, children }: AvatarRingProps) {
  return (
    <span className={classNames('avatar-ring', `avatar-ring--${gender ?? 'none'}`, own && 'avatar-ring--own')}>
      {children}
    </span>
  );
}
