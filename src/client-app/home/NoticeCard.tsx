/*
 * Draws the common frame of the home tab's notices: a head row with icon, title and optional
 * badge, and the caller's content below. It keeps no state and does not decide when to appear, so
 * callers render it conditionally.
 */
import type { ReactNode } from 'react';
import { Card } from '@/ui/controls/Card';
import type { IconName } from '@/ui/icons/iconSet';
import { ProfileRowIcon, type RowIconTone } from '@/ui/layout/ProfileRowIcon';
import './NoticeCard.css';

interface NoticeCardProps {
  readonly icon: IconName;
  readonly tone: RowIconTone;
  readonly title: ReactNode;
  readonly badge?: ReactNode;
  readonly testId: string;
  /**
   * Left out, the card is only its head row.
   */
  readonly children?: ReactNode;
}

/** A card that tells the client one thing. */
export function NoticeCard({ icon, tone, title, badge, testId, children }: NoticeCardProps) {
  return (
    <Card variant="section" className="notice-card" data-testid={testId}>
      <div className="notice-card__head">
        <ProfileRowIcon name={icon} tone={tone} size={18} />
        <h2 className="notice-card__title">{title}</h2>
        {badge}
      </div>
      {children}
    </Card>
  );
}
