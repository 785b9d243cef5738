/*
 * Draws a count as a small badge with a spoken label.
 */
import './UnreadCount.css';

interface UnreadCountProps {
  readonly count: number;
  /** What is counted, for a screen reader. */
  readonly label: string;
  readonly testId: string;
}

export function UnreadCount({ count, label, testId }: UnreadCountProps) {
  // Zero draws nothing at all, so callers need not test for it.
  if (count === 0) return null;
  return (
    <span className="unread-count" role="img" aria-label={`${label}: ${count}`} data-testid={testId}>
      {count}
    </span>
  );
}
