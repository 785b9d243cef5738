import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import './ProfileRowIcon.css';

export type RowIconTone = 'primary' | 'success' | 'info' | 'warning' | 'danger' | 'neutral';

interface ProfileRowIconProps {
  readonly name: IconName;
  readonly tone: RowIconTone;
  /** Of the icon; the circle grows with it. The client's rows use 18. */
  readonly size?: number | undefined;
}

export function ProfileRowIcon({ name, tone, size = 20 }: ProfileRowIconProps) {
  return (
    <span className={`profile-row-icon profile-row-icon--${tone}`}>
      <Icon name={name} size={size} />
    </span>
  );
}
