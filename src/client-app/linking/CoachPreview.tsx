/*
 * Draws a card saying whose invite was found, with the coach's initials, or a link icon when the
 * name is null or empty. The text has the status role, so screen readers can announce it when it
 * changes.
 */
import { initialsOf } from '@/model/profile/personName';
import { Card } from '@/ui/controls/Card';
import { ClientAvatar } from '@/ui/layout/ClientAvatar';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import './CoachPreview.css';

interface CoachPreviewProps {
  readonly coachName: string | null;
  readonly title: string;
  /**
   * Null or an empty text leaves the paragraph out.
   */
  readonly note: string | null;
  readonly testId: string;
}

/** To whom the link leads. */
export function CoachPreview({ coachName, title, note, testId }: CoachPreviewProps) {
  return (
    <Card className="coach-preview next-session--hero" data-testid={testId}>
      {coachName ? (
        <ClientAvatar client={{ initials: initialsOf(coachName) }} size="lg" />
      ) : (
        <ProfileRowIcon name="link" tone="primary" size={28} />
      )}
      <div className="grow" role="status">
        <h2>{title}</h2>
        {note && <p className="small muted">{note}</p>}
      </div>
    </Card>
  );
}
