/*
 * Shows the head of a session's details: an optional name, the date with its time range, any extra
 * lines, and a badge for the status. The text and the badge are exported by themselves too, so
 * that other views can word a session the same way.
 */
import type { ReactNode } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { formatSessionTimeRange } from '@/model/money/sessionUnits';
import type { Session, SessionStatus } from '@/model/records/session';
import { SESSION_STATUS_LABELS } from '@/model/sessions/statusLabels';
import { Badge } from '@/ui/controls/Badge';
import './SessionSummary.css';

/**
 * Just the fields needed here, so a record that isn't a full session fits too, as long as it has
 * these four.
 */
type Timed = Pick<Session, 'date' | 'time' | 'durationHours' | 'status'>;

/** «5 марта · 10:00–11:30» */
export function sessionWhenText(session: Timed): string {
  return `${formatDayMonth(session.date)} · ${formatSessionTimeRange(session)}`;
}

export function SessionStatusBadge({ status }: { readonly status: SessionStatus }) {
  const { label, variant } = SESSION_STATUS_LABELS[status];
  return <Badge variant={variant}>{label}</Badge>;
}

interface SessionSummaryProps {
  readonly session: Timed;
  readonly name?: string | undefined;
  /** Quiet lines under the time. */
  readonly children?: ReactNode;
}

/** The head of a details sheet: who, when, and how it stands. */
export function SessionSummary({ session, name, children }: SessionSummaryProps) {
  return (
    <div className="session-summary">
      {name && <p className="session-summary__name">{name}</p>}
      <p className="session-summary__when">{sessionWhenText(session)}</p>
      {children}
      <SessionStatusBadge status={session.status} />
    </div>
  );
}
