/*
 * Shows a person's picture in a cell of a given size. `AvatarCell` looks the photo up by user and
 * passes the rest on, while `Portrait` only draws, for callers that already have the address.
 */
import { useAvatarPhoto } from '@/persistence/files/useAvatarPhoto';
import { Icon } from '@/ui/icons/Icon';
import './AvatarCell.css';

interface PortraitProps {
  readonly alt: string;
  readonly size?: number | undefined;
  readonly illustration?: string | null | undefined;
  readonly testId?: string | undefined;
}

/** A user's stored photo in a round cell. */
export function AvatarCell({ userId, ...portrait }: PortraitProps & { readonly userId: string | null | undefined }) {
  // The hook has to run on every render, so it is called even when there is no user id.
  return <Portrait photoUrl={useAvatarPhoto(userId).url} {...portrait} />;
}

/** Without a photo the drawing, and without that an icon. */
export function Portrait(props: PortraitProps & { readonly photoUrl: string | null }) {
  // The default applies to undefined only. The fallback icon is half the cell, 20 px in a cell of
  // 40. `alt` describes the photo alone; the drawing is decorative and keeps an empty one.
  const { photoUrl, alt, size = 40, illustration, testId } = props;
  return (
    <span className="avatar-cell" style={{ width: size, height: size }} data-testid={testId}>
      {photoUrl ? (
        <img src={photoUrl} alt={alt} draggable={false} />
      ) : illustration ? (
        <img className="avatar-cell__drawing" src={illustration} alt="" data-testid="avatar-illustration" />
      ) : (
        <Icon name="profile" size={size / 2} />
      )}
    </span>
  );
}
